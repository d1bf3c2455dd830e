/*
 * Fills an element's rectangle with one of two highlight colours, read from the skin at each
 * drawing; each method has its own switch, fixed at construction, and draws nothing while that is
 * off.
 */
#include "graphics/skin/IAggregatableSkinExtension.h"

using namespace irr;
using namespace gui;

void IAggregatableSkinExtension::drawHighlight(IGUIElement* element, const core::recti& rectangle,
                                               const core::recti* clip) {
    if (highlight_) skin_.draw2DRectangle(element, skin_.getColor(EGDC_HIGH_LIGHT), rectangle, clip);
}

void IAggregatableSkinExtension::drawPressedHighlight(IGUIElement* element, const core::recti& rectangle,
                                                      const core::recti* clip) {
    if (pressedHighlight_)
        skin_.draw2DRectangle(element, skin_.getColor(EGDC_ICON_HIGH_LIGHT), rectangle, clip);
}
