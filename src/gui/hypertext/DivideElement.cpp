/*
 * Arranges child elements as rows or as columns and passes drawing and output on to them. Layout
 * has to come before drawing: calcRelativeViewPort() stores an origin and a place for each child,
 * and render() uses them to skip children outside the clip and to draw the others. toHTML() and
 * print() work without a layout.
 */
#include "gui/hypertext/DivideElement.h"

#include <ostream>

using namespace irr;

DivideElement::DivideElement(std::vector<std::unique_ptr<IDocElement>> children, bool rows) : rows_(rows) {
    children_.reserve(children.size());
    for (auto& child : children) children_.push_back({std::move(child), {}, {}});
}

core::recti DivideElement::calcRelativeViewPort(const Style& style, s32 width) {
    // Whole pixels only: a width of 100 makes three columns of 33 and leaves one pixel free at the
    // right. Columns divide by the number of children, which therefore must not be 0.
    const s32 childWidth = rows_ ? width : width / static_cast<s32>(children_.size());
    core::position2di origin;
    s32 height = 0;
    for (Child& child : children_) {
        child.origin = origin;
        child.place = child.element->calcRelativeViewPort(style, childWidth) + origin;
        if (rows_)
            origin.Y = limitLength(child.place.LowerRightCorner.Y);
        else
            origin.X += childWidth;
        // The place already includes the origin, so rows of 40 and 30 pixels add up to 70, while
        // columns of these heights give 40.
        height = std::max(height, limitLength(child.place.LowerRightCorner.Y));
    }
    return {0, 0, width, height};
}

void DivideElement::render(core::position2di origin, const PageView& view) const {
    for (const Child& child : children_)
        if ((child.place + origin).isRectCollided(view.clip))
            child.element->render(origin + child.origin, view);
}

std::string DivideElement::toHTML() const {
    std::string html =
        "<table border=\"0\" align=\"center\" hspace=\"0\" vspace=\"0\" "
        "style=\"table-layout: fixed; width: 100%;\">\n";
    if (!rows_) html += "<tr>\n";
    for (const Child& child : children_)
        html += rows_ ? "<tr><td>\n" + child.element->toHTML() + "</td></tr>\n"
                      : "<td>\n" + child.element->toHTML() + "</td>\n";
    if (!rows_) html += "</tr>\n";
    return html + "</table>\n";
}

void DivideElement::print(std::ostream& out, int depth) const {
    out << std::string(static_cast<std::size_t>(depth), '-') << "Divide: Row?:" << rows_ << '\n';
    for (const Child& child : children_) child.element->print(out, depth + 1);
}
