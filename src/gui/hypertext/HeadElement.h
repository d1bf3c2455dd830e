/*
 * Wraps one child and keeps the result of its layout, so calcRelativeViewPort has to run before
 * render.
 */
#pragma once

#include "gui/hypertext/IDocElement.h"

/// A heading: larger, centred and underlined.
class HeadElement final : public IDocElement {
public:
    explicit HeadElement(std::unique_ptr<IDocElement> child) : child_(std::move(child)) {}

    irr::core::recti calcRelativeViewPort(const Style& style, irr::s32 width) override;
    void render(irr::core::position2di origin, const PageView& view) const override;
    std::string toHTML() const override;
    void print(std::ostream& out, int depth) const override;

private:
    const std::unique_ptr<IDocElement> child_;

    // As laid out
    irr::core::recti place_;
    // Taken from the style at layout, because render is given none.
    irr::video::SColor lineColor_;
};
