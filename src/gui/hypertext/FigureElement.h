#pragma once

#include "gui/hypertext/IDocElement.h"

/// A picture as wide as the page, but for what is left free around it. One that can't be loaded takes no
/// room.
class FigureElement final : public IDocElement {
public:
    /// `hspace` and `vspace` are the parts of the width and of the height left free, on each side, twice:
    /// around the picture's place and in it.
    FigureElement(irr::video::IVideoDriver& driver, const std::string& folder, std::string file,
                  irr::f32 hspace, irr::f32 vspace);
    ~FigureElement() override;
    FigureElement(const FigureElement&) = delete;
    FigureElement& operator=(const FigureElement&) = delete;

    irr::core::recti calcRelativeViewPort(const Style& style, irr::s32 width) override;
    void render(irr::core::position2di origin, const PageView& view) const override;
    std::string toHTML() const override;
    void print(std::ostream& out, int depth) const override;

private:
    irr::video::IVideoDriver& driver_;
    const std::string path_;
    const std::string file_;
    const irr::f32 hspace_, vspace_;
    irr::video::ITexture* const texture_;  // this element's own, or null

    // As laid out
    Style style_;
    irr::core::recti image_, outer_;
};
