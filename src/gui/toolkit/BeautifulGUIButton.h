#pragma once

#include "gui/toolkit/AggregateGUIElement.h"

/// A button whose face is a strip of elements, such as an icon and a text. Its id is the number of its style,
/// see Skin::getButtonStyle(). A tap sends its parent EGET_BUTTON_CLICKED with the button as caller.
class BeautifulGUIButton : public AggregateGUIElement {
public:
    using AggregateGUIElement::AggregateGUIElement;

    bool OnEvent(const irr::SEvent& event) override;
    void draw() override;
};
