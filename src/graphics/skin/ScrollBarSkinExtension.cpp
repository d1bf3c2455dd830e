/*
 * Fills the bar and then the thumb, in this order because the thumb lies on the bar and would be
 * hidden otherwise.
 */
#include "graphics/skin/ScrollBarSkinExtension.h"

using namespace irr;

void ScrollBarSkinExtension::drawScrollbar(gui::IGUIElement*, const core::recti& thumb,
                                           const core::recti& bar, const core::recti* clip) {
    video::IVideoDriver& driver = *skin_.getDevice().getVideoDriver();
    driver.draw2DRectangle(look.trackColor, bar, clip);
    driver.draw2DRectangle(look.thumbColor, thumb, clip);
}
