/*
 * Changes a copy of the style on its way down to the child, so siblings keep the one they were
 * given. It adds no room and draws nothing of its own.
 */
#include "gui/hypertext/StyleElement.h"

#include <cmath>
#include <cstdio>
#include <ostream>

using namespace irr;

core::recti StyleElement::calcRelativeViewPort(const Style& style, s32 width) {
    Style changed = style;
    // Two steps give a factor of 1.21. One too large for a double becomes infinite, and enlarge
    // clamps it.
    changed.enlarge(std::pow(1.1, sizeStep_));
    changed.setTextColor(color_);
    // Replaces the outer alignment, so false ends a centring from further up.
    changed.centered = centered_;
    return child_->calcRelativeViewPort(changed, width);
}

void StyleElement::render(core::position2di origin, const PageView& view) const {
    child_->render(origin, view);
}

std::string StyleElement::toHTML() const {
    char color[8];
    std::snprintf(color, sizeof color, "#%06x", color_.color & 0xffffff);
    std::string html = std::string("<font color=\"") + color + '"';
    if (sizeStep_ != 0)
        html += std::string(" size=\"") + (sizeStep_ > 0 ? "+" : "") + std::to_string(2LL * sizeStep_) + '"';
    html += ">\n" + child_->toHTML() + "</font>\n";
    return centered_ ? "<div align=\"center\">\n" + html + "</div>\n" : html;
}

void StyleElement::print(std::ostream& out, int depth) const {
    out << std::string(static_cast<std::size_t>(depth), '-') << "Style: \n";
    child_->print(out, depth + 1);
}
