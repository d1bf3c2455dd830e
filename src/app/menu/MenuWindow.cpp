#include "app/menu/MenuWindow.h"

#include <algorithm>
#include <cmath>

#include "graphics/skin/looks.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/StaticText.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/input/ShortcutManager.h"

using namespace irr;
using namespace gui;

MenuWindow::MenuWindow(Context& context, int columns, int rows, Place place)
    : context_(context),
      gui_(*context.device->getGUIEnvironment()),
      rowHeight_(context.getRecommendedButtonHeight()),
      margin_(rowHeight_ / 3) {
    const core::recti panels = context.getPanelArea();
    const core::dimension2di size(std::min(columns * rowHeight_, panels.getWidth()),
                                  rows * (rowHeight_ + margin_) + margin_);
    core::position2di corner = panels.getCenter() - core::position2di(size.Width / 2, size.Height / 2);
    if (place == Place::Bottom) corner.Y = panels.LowerRightCorner.Y - size.Height;

    window_ = hold(gui_.addWindow({corner, size}));
    makeBare(*window_);
}

MenuWindow::~MenuWindow() {
    removeWithFocus(gui_, *window_);
    context_.eventReceiver->setBackButton(nullptr);
}

core::recti MenuWindow::getCell(int row, double from, double to, int rowCount) const {
    const s32 width = window_->getRelativePosition().getWidth() - margin_, step = rowHeight_ + margin_;
    const auto getX = [width](double share) { return static_cast<s32>(std::lround(share * width)); };
    return {getX(from) + margin_, row * step + margin_, getX(to), (row + rowCount) * step};
}

IGUIStaticText* MenuWindow::addText(const wchar_t* text, const core::recti& cell) const {
    IGUIStaticText* const element = ::addText(gui_, text, cell, window_.get());
    element->setTextAlignment(EGUIA_CENTER, EGUIA_CENTER);
    return element;
}

IGUIButton* MenuWindow::addButton(const wchar_t* caption, const core::recti& cell) const {
    return gui_.addButton(cell, window_.get(), -1, caption);
}

IGUIButton* MenuWindow::addCloseButton(const core::recti& cell) const {
    IGUIButton* const button = addButton(L"Close", cell);
    button->setID(looks::Cancellation);
    context_.shortcutManager->addShortcut({KEY_ESCAPE}, *button);
    context_.eventReceiver->setBackButton(button);
    return button;
}

const IGUIElement* MenuWindow::takeClick(const SEvent& event) const {
    if (!getClickedButton(event) || !findGUIElement(window_.get(), event.GUIEvent.Caller)) return nullptr;
    gui_.setFocus(nullptr);  // maps ignore fingers while a button has it
    return event.GUIEvent.Caller;
}
