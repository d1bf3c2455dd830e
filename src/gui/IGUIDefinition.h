#pragma once

#include <string_view>

#include "foundation/irrlicht.h"

/// What a built layout answers by the ids that its author gave.
class IGUIDefinition {
public:
    virtual ~IGUIDefinition() = default;

    /// Null when there is none.
    virtual irr::gui::IGUIElement* getElement(std::string_view id) const = 0;
    /// A place kept free for what the dialog draws itself, in the coordinates of the layout's parent. Empty
    /// when there is none.
    virtual irr::core::recti getSpecialRectangle(std::string_view id) const = 0;
};
