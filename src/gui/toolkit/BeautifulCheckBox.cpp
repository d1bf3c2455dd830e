/*
 * Flips a tick on a tap and draws its box at the left edge, with the inherited text in the width
 * that remains. The state changes before the base class gets the event, so whatever that sets off
 * reads the new value.
 */
#include "gui/toolkit/BeautifulCheckBox.h"

#include <algorithm>

#include "foundation/Counted.h"
#include "graphics/engine.h"

using namespace irr;
using namespace gui;

constexpr s32 GapToText = 5;

bool BeautifulCheckBox::OnEvent(const SEvent& event) {
    if (!isTap(event)) return BeautifulGUIText::OnEvent(event);
    checked_ = !checked_;
    BeautifulGUIText::OnEvent(event);
    return true;
}

void BeautifulCheckBox::drawContent() {
    IGUISkin& skin = *Environment->getSkin();
    const s32 side = skin.getSize(EGDS_CHECK_BOX_WIDTH);
    // Centres the box in the height: 30 pixels with a side of 14 leave 8 above it.
    const core::position2di corner =
        AbsoluteRect.UpperLeftCorner + core::position2di(0, (AbsoluteRect.getHeight() - side) / 2);
    const core::recti box(corner, core::dimension2di(side, side));

    const EGUI_DEFAULT_COLOR color = !isEnabled()  ? EGDC_GRAY_EDITABLE
                                     : isPressed() ? EGDC_FOCUSED_EDITABLE
                                                   : EGDC_EDITABLE;
    skin.draw3DSunkenPane(this, skin.getColor(color), false, true, box, &AbsoluteClippingRect);
    if (checked_)
        skin.drawIcon(this, EGDI_CHECK_BOX_CHECKED, box.getCenter(), 0, 0, false, &AbsoluteClippingRect);

    core::recti text = AbsoluteRect;
    // In an element narrower than box and gap the text gets a width of 0, not a negative one.
    text.UpperLeftCorner.X = std::min(box.LowerRightCorner.X + GapToText, text.LowerRightCorner.X);
    drawText(text);
}
