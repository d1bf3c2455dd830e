#pragma once

#include "gui/hypertext/IDocElement.h"

/// Gives what it holds another colour, size and alignment.
class StyleElement final : public IDocElement {
public:
    /// Each step makes texts larger by a tenth.
    StyleElement(std::unique_ptr<IDocElement> child, int sizeStep, irr::video::SColor color, bool centered)
        : child_(std::move(child)), sizeStep_(sizeStep), color_(color), centered_(centered) {}

    irr::core::recti calcRelativeViewPort(const Style& style, irr::s32 width) override;
    void render(irr::core::position2di origin, const PageView& view) const override;
    std::string toHTML() const override;
    void print(std::ostream& out, int depth) const override;

private:
    const std::unique_ptr<IDocElement> child_;
    const int sizeStep_;
    const irr::video::SColor color_;
    const bool centered_;
};
