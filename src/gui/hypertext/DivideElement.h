#pragma once

#include <vector>

#include "gui/hypertext/IDocElement.h"

/// Elements one below the other, or side by side in columns of equal width.
class DivideElement final : public IDocElement {
public:
    /// There has to be a child.
    DivideElement(std::vector<std::unique_ptr<IDocElement>> children, bool rows);

    irr::core::recti calcRelativeViewPort(const Style& style, irr::s32 width) override;
    void render(irr::core::position2di origin, const PageView& view) const override;
    std::string toHTML() const override;
    void print(std::ostream& out, int depth) const override;

private:
    struct Child {
        std::unique_ptr<IDocElement> element;
        // As laid out, seen from the division's origin
        irr::core::position2di origin;
        irr::core::recti place;
    };
    std::vector<Child> children_;
    const bool rows_;
};
