/*
 * Draws a button around a child and asks the document for another page when the finger has tapped
 * it. Layout stores the button's rectangle and the style; render moves the rectangle to the window
 * and compares it with the pointer there.
 */
#include "gui/hypertext/LinkElement.h"

#include <ostream>

#include "graphics/fonts/FontScope.h"
#include "gui/hypertext/Document.h"

using namespace irr;
using namespace gui;

// The margin is an eightieth of the screen's height in whole pixels: 13 for a height of 1080.
LinkElement::LinkElement(Document& document, std::string target, std::unique_ptr<IDocElement> child)
    : document_(document),
      target_(std::move(target)),
      child_(std::move(child)),
      margin_(static_cast<s32>(document.getDevice().getVideoDriver()->getScreenSize().Height * 0.0125)) {}

core::recti LinkElement::calcRelativeViewPort(const Style& style, s32 width) {
    style_ = style;
    style_.textColor = document_.getSkin().getColor(EGDC_BUTTON_TEXT);
    style_.centered = true;
    button_ = child_->calcRelativeViewPort(style_, std::max(width - 2 * margin_, 0));
    // Room for the margins is added at the lower right only, and render moves the child by one
    // margin. With a width of 300, a margin of 13 and a text 100 wide, the child's place is 87 to
    // 187 and the button 87 to 213, centred again.
    button_.LowerRightCorner += core::position2di(2 * margin_, 2 * margin_);
    return button_;
}

void LinkElement::render(core::position2di origin, const PageView& view) const {
    IGUISkin& skin = document_.getSkin();
    const core::recti button = button_ + origin;
    const core::position2di childOrigin = origin + core::position2di(margin_, margin_);
    const bool touched = view.finger != PageView::Away && button.isPointInside(view.pointer);
    if (touched && view.finger == PageView::Pressed) {
        skin.draw3DButtonPanePressed(nullptr, button, &view.clip);
        child_->render(childOrigin + core::position2di(1, 1), view);
        return;
    }
    skin.draw3DButtonPaneStandard(nullptr, button, &view.clip);
    if (touched) {
        // Lifted lasts one frame, so a tap asks for the page once.
        document_.gotoOnNextRender(target_);
        drawLoading(button, view);
    } else {
        child_->render(childOrigin, view);
    }
}

void LinkElement::drawLoading(const core::recti& button, const PageView& view) const {
    if (!style_.font) return;
    const FontScope scale(*style_.font, style_.size);
    style_.font->draw("Loading...", button, style_.textColor, true, true, &view.clip);
}

std::string LinkElement::toHTML() const {
    // Cut at the first dot: a.b.hti becomes a.html. Without a dot the whole name stays.
    return "<div align=\"center\"><a href=\"" + target_.substr(0, target_.find('.')) +
           ".html\" class=\"Button\">" + child_->toHTML() + "</a></div>";
}

void LinkElement::print(std::ostream& out, int depth) const {
    out << std::string(static_cast<std::size_t>(depth), '-') << "Link: " << target_ << '\n';
    child_->print(out, depth + 1);
}
