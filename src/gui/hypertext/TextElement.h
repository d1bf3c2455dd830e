/*
 * A text that is kept as a mesh of letters between layouts, so that drawing it needs no new line
 * breaks.
 */
#pragma once

#include "gui/hypertext/IDocElement.h"

class TextElement final : public IDocElement {
public:
    TextElement(irr::video::IVideoDriver& driver, std::string text);
    ~TextElement() override;
    // The driver knows letters_ by its address, and the destructor has it removed there. The
    // driver must therefore outlive the element.
    TextElement(const TextElement&) = delete;
    TextElement& operator=(const TextElement&) = delete;

    irr::core::recti calcRelativeViewPort(const Style& style, irr::s32 width) override;
    void render(irr::core::position2di origin, const PageView& view) const override;
    std::string toHTML() const override;
    void print(std::ostream& out, int depth) const override;

private:
    irr::video::IVideoDriver& driver_;
    const std::string text_;  // UTF-8

    // As laid out
    Style style_;
    irr::core::recti place_;
    irr::scene::SMeshBuffer letters_;
    irr::core::dimension2du lettersSize_;  // at scale 1
};
