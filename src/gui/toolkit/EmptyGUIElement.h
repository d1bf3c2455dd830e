#pragma once

#include "gui/toolkit/IAggregatableGUIElement.h"

/// Keeps room free in a strip.
class EmptyGUIElement : public IAggregatableGUIElement {
public:
    using IAggregatableGUIElement::IAggregatableGUIElement;
};
