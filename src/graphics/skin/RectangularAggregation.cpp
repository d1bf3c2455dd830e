/*
 * Outlines the part of the rectangle inside the clip, since Irrlicht's outline call takes no clip;
 * draws nothing if no part is left.
 */
#include "graphics/skin/RectangularAggregation.h"

using namespace irr;

void RectangularAggregation::drawSunkenPane(gui::IGUIElement*, const core::recti& rectangle,
                                            const core::recti* clip) {
    core::recti visible = rectangle;
    if (clip) visible.clipAgainst(*clip);
    if (visible.getWidth() > 0 && visible.getHeight() > 0)
        skin_.getDevice().getVideoDriver()->draw2DRectangleOutline(visible, video::SColor(0xFF40465B));
}
