/*
 * Shows hypertext pages in a bare window over the whole screen, with an Ok button below them. The
 * constructor builds everything once and leaves it hidden; show() and hide() then only switch the
 * window's visibility. While it is visible the back key belongs to the Ok button, and hide()
 * returns it to the element that had it before.
 */
#include "panels/HelpManual.h"

#include "gui/guiUtilities.h"
#include "gui/hypertext/CHyperTextElement.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"

using namespace irr;
using namespace gui;

constexpr s32 margin = 10;  // pixels

static IGUIWindow* addFullScreenWindow(const Context& context) {
    IGUIWindow* window = context.device->getGUIEnvironment()->addWindow(
        {0, 0, context.getScreenWidth() - 1, context.getScreenHeight() - 1});
    makeBare(*window);
    window->setVisible(false);
    return window;
}

HelpManual::HelpManual(Context& context) : context_(context), window_(hold(addFullScreenWindow(context))) {
    const s32 width = context.getScreenWidth(), bottom = context.getScreenHeight() - margin;
    const s32 buttonHeight = context.getRecommendedButtonHeight(), buttonTop = bottom - buttonHeight;
    const s32 halfButton = context.getRecommendedButtonWidth() / 2;
    // The window is the parent of both the button and the viewer, so neither pointer may be used
    // once the window is gone.
    close_ = context.device->getGUIEnvironment()->addButton(
        {width / 2 - halfButton, buttonTop, width / 2 + halfButton, bottom}, window_.get(), -1, L"Ok");
    pages_ = new CHyperTextElement(*context.device, {margin, margin, width - margin, buttonTop - margin},
                                   "index.hti", 3 * width / 10, buttonHeight, context.getPath("media/doc"),
                                   window_.get());
    keepClearOf({});
}

HelpManual::~HelpManual() {
    // Hiding first takes the back key away from close_, which would otherwise stay registered
    // after its window is removed.
    if (isVisible()) hide();
    window_->remove();
}

void HelpManual::setFont(FlexibleFont* font) { pages_->setFlexibleFont(font); }

void HelpManual::gotoPage(const std::string& page) { pages_->gotoFile(page); }

// Starts from the plain margins each time, so calls don't add up. In portrait the text moves down,
// otherwise its right edge moves in. With a bar height of 60, a viewer from y = 10 and a place
// down to y = 200, the top margin grows by 200 - 10 - 60 = 130.
void HelpManual::keepClearOf(const core::recti& place) {
    const s32 barHeight = context_.getRecommendedButtonHeight(), side = barHeight / 3, end = side / 2;
    CHyperTextElement::Margins margins{side, end, side, end};
    const core::recti viewer = pages_->getAbsolutePosition();
    if (place.getArea() > 0 && context_.isPortrait())
        margins.top += place.LowerRightCorner.Y - viewer.UpperLeftCorner.Y - barHeight;
    else if (place.getArea() > 0)
        margins.right += viewer.LowerRightCorner.X - place.UpperLeftCorner.X;
    pages_->setMargins(margins);
}

bool HelpManual::isVisible() const { return window_->isVisible(); }

void HelpManual::show() {
    // Only the first of several calls may store the former element. A second one would store
    // close_ itself, and hide() could no longer restore the right one.
    if (!isVisible()) formerBackButton_ = hold(context_.eventReceiver->getBackButton());
    context_.eventReceiver->setBackButton(close_);
    window_->setVisible(true);
    context_.device->getGUIEnvironment()->setFocus(window_.get());
}

void HelpManual::hide() {
    window_->setVisible(false);
    context_.device->getGUIEnvironment()->setFocus(nullptr);
    context_.eventReceiver->setBackButton(formerBackButton_.get());
}

void HelpManual::processEvent(const SEvent& event) {
    if (isVisible() && getClickedButton(event) == close_) hide();
}
