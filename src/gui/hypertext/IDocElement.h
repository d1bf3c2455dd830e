#pragma once

#include <algorithm>
#include <iosfwd>
#include <memory>
#include <string>

#include "gui/hypertext/PageView.h"

/// A part of a page, with all that it holds.
class IDocElement {
public:
    virtual ~IDocElement() = default;

    /// Lays the element out for a width in pixels. Returns the place that it takes, seen from its origin.
    virtual irr::core::recti calcRelativeViewPort(const Style& style, irr::s32 width) = 0;

    /// `origin` is in pixels of the window.
    virtual void render(irr::core::position2di origin, const PageView& view) const = 0;

    virtual std::string toHTML() const = 0;

    /// One line for each element, behind as many hyphens as elements hold it.
    virtual void print(std::ostream& out, int depth) const = 0;
};

/// Pixels that an element may be long. More would be of no use, and sums of them could overflow.
inline irr::s32 limitLength(irr::f64 length) { return static_cast<irr::s32>(std::clamp(length, 0.0, 1e8)); }
