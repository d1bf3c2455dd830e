#pragma once

#include "gui/ExtendedGUIElement.h"

/// An edit box of a layout, which starts with its default as text.
class ExtendedEditBox : public ExtendedGUIElement {
public:
    using ExtendedGUIElement::ExtendedGUIElement;
    void setDefaults() override;
};
