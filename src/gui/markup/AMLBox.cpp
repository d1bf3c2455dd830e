/*
 * Puts a window with a page and a close button into an element of its own below the root. Events
 * reach the children first; OnEvent then handles the back key, the close button and a changed
 * screen size. OnPostRender merely notes such a change, and the box is removed during a later
 * event. While the box is modal, each frame also makes sure that the focus is on an element that
 * is still in the tree.
 */
#include "gui/markup/AMLBox.h"

#include "foundation/Counted.h"
#include "graphics/screenRoot.h"
#include "gui/CMBox.h"
#include "gui/ICommonAppContext.h"
#include "gui/guiUtilities.h"

using namespace irr;
using namespace gui;

AMLBox::AMLBox(ICommonAppContext& context, int id, const AMLOptions& options,
               const std::wstring& closeCaption, float relativeWidth, float relativeHeight, int closeId,
               bool modal)
    : IGUIElement(EGUIET_ELEMENT, context.getIrrlichtDevice()->getGUIEnvironment(),
                  context.getIrrlichtDevice()->getGUIEnvironment()->getRootGUIElement(), -1, {}),
      driver_(*context.getIrrlichtDevice()->getVideoDriver()),
      screenSize_(driver_.getScreenSize()),
      modal_(modal) {
    const core::dimension2di screen(screenSize_);
    if (modal) setRelativePosition(core::recti({0, 0}, screen));

    const auto width = static_cast<s32>(f32(screen.Width) * relativeWidth);
    const auto height = static_cast<s32>(f32(screen.Height) * relativeHeight);
    const core::position2di middle(screen.Width / 2, screen.Height / 2), half(width / 2, height / 2);
    // On a screen of 1000 by 600, parts of 0.8 and 0.5 give a window from (100, 150) to (900,
    // 450).
    window_ = Environment->addWindow({middle - half, middle + half}, modal, L"", this);
    removeTitleBar(*window_);
    // A box that is not modal keeps an empty rectangle, which would otherwise clip the window
    // away.
    window_->setNotClipped(true);
    // A window that fills the screen has nowhere to go.
    window_->setDraggable(width < screen.Width || height < screen.Height);

    constexpr s32 margin = 10;
    const auto buttonHeight = static_cast<s32>(getScreenRoot(driver_) * buttonHeightPerRoot);
    const s32 buttonTop = height - buttonHeight - margin;
    closeButton_ = Environment->addButton({width / 4, buttonTop, 3 * width / 4, height - margin}, window_,
                                          closeId, closeCaption.c_str());
    page_ = new AMLGUIElement(
        context,
        {.id = id, .parent = window_, .rectangle = {margin, margin, width - margin, buttonTop - margin}},
        options);

    Environment->setFocus(closeButton_);
    drop();  // the parent has a reference
}

void AMLBox::gotoFile(const std::string& path) { page_->gotoFile(path); }

void AMLBox::setCode(const std::string& code) { page_->setCode(code); }

void AMLBox::close() {
    screenChanged_ = false;  // the focus that goes away is an event, too
    setVisible(false);
    // Done before the removal, as the environment would otherwise keep the focus on an element
    // that is gone.
    if (isMyChild(Environment->getFocus())) Environment->setFocus(nullptr);
    remove();
}

bool AMLBox::OnEvent(const SEvent& event) {
    const auto self = hold(this);  // the parent may remove the box
    const bool handled = IGUIElement::OnEvent(event);
    if (!handled && releasesBackKey(event)) {
        page_->goBack();
        // The key counts as handled even when there is no earlier page, so it goes no further.
        return true;
    }
    const IGUIElement* const button = getClickedButton(event);
    // The button is null while the constructor runs, hence the check before the comparison. An
    // event that closes the box just because of the screen size is not reported as handled.
    const bool clicked = !handled && button && button == closeButton_;
    if (clicked || screenChanged_) close();
    return handled || clicked;
}

void AMLBox::OnPostRender(u32 timeMs) {
    IGUIElement::OnPostRender(timeMs);
    keepOnScreen(*Environment, *window_);
    // Closing here would take the box out of its parent's list of children while the parent is
    // walking through it.
    if (closeOnScreenResize_ && driver_.getScreenSize() != screenSize_) screenChanged_ = true;
    if (modal_) keepFocus();
}

/// A link that leads to another page is destroyed with the focus. Then nobody would get the back key.
void AMLBox::keepFocus() {
    const IGUIElement* focus = Environment->getFocus();
    while (focus && focus->getParent()) focus = focus->getParent();
    // An element that was removed leads up to some other top than the root, and no focus at all
    // leads to null; both cases end with the close button.
    if (focus != Environment->getRootGUIElement()) Environment->setFocus(closeButton_);
}
