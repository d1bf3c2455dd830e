/*
 * Shows a child as a heading: layout hands it a larger, centred style, and render draws it and
 * then a line along the bottom of the place that layout stored.
 */
#include "gui/hypertext/HeadElement.h"

#include <ostream>

using namespace irr;

core::recti HeadElement::calcRelativeViewPort(const Style& style, s32 width) {
    Style heading = style;
    heading.centered = true;
    heading.enlarge(1.3);
    lineColor_ = heading.textColor;
    return place_ = child_->calcRelativeViewPort(heading, width);
}

void HeadElement::render(core::position2di origin, const PageView& view) const {
    child_->render(origin, view);
    core::recti line = place_ + origin;
    // Only the last row of pixels is left of the place, so the line lies inside it.
    line.UpperLeftCorner.Y = line.LowerRightCorner.Y - 1;
    view.driver.draw2DRectangle(lineColor_, line, &view.clip);
}

std::string HeadElement::toHTML() const {
    return "<div align=\"center\"><u><h1>\n" + child_->toHTML() + "</h1></u></div>\n";
}

void HeadElement::print(std::ostream& out, int depth) const {
    out << std::string(static_cast<std::size_t>(depth), '-') << "HEAD:\n";
    child_->print(out, depth + 1);
}
