#pragma once

#include "gui/hypertext/IDocElement.h"

class Document;

/// A button that opens another page.
class LinkElement final : public IDocElement {
public:
    /// `target` is the name of a page file.
    LinkElement(Document& document, std::string target, std::unique_ptr<IDocElement> child);

    irr::core::recti calcRelativeViewPort(const Style& style, irr::s32 width) override;
    void render(irr::core::position2di origin, const PageView& view) const override;
    std::string toHTML() const override;
    void print(std::ostream& out, int depth) const override;

private:
    void drawLoading(const irr::core::recti& button, const PageView& view) const;

    Document& document_;
    const std::string target_;
    const std::unique_ptr<IDocElement> child_;
    const irr::s32 margin_;  // pixels around the child

    // As laid out
    Style style_;
    irr::core::recti button_;
};
