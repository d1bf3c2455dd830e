#include "gui/CMBox.h"

#include <algorithm>

#include "foundation/Counted.h"
#include "graphics/engine.h"
#include "graphics/fonts/textLayout.h"
#include "graphics/screenRoot.h"
#include "graphics/skin/looks.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/StaticText.h"

using namespace irr;
using namespace gui;

namespace {

/// The texts of a box, wrapped, and the sizes that follow from them.
struct Layout {
    Layout(const IGUISkin& skin, const video::IVideoDriver& driver, const std::wstring& wholeMessage,
           float relativeWidth, float relativeHeight, const wchar_t* positiveCaption,
           const wchar_t* negativeCaption);

    core::dimension2di window() const {
        return {text.Width + 2 * margin, 3 * margin + text.Height + button.Height};
    }
    /// The place in the window of a button that begins at x.
    core::recti buttonAt(s32 x) const { return {{x, 2 * margin + text.Height}, button}; }

    s32 margin;
    std::wstring message, positive, negative;
    core::dimension2di text, button;
};

s32 partOf(u32 length, float share) { return static_cast<s32>(static_cast<float>(length) * share + 0.5f); }

Layout::Layout(const IGUISkin& skin, const video::IVideoDriver& driver, const std::wstring& wholeMessage,
               float relativeWidth, float relativeHeight, const wchar_t* positiveCaption,
               const wchar_t* negativeCaption)
    : margin(std::max(static_cast<s32>(getScreenRoot(driver) * 0.02 + 0.5),
                      skin.getSize(EGDS_TEXT_DISTANCE_X))) {
    const core::dimension2du screen = driver.getScreenSize();
    const IGUIFont& font = *skin.getFont();
    const auto wrap = [&font](const wchar_t* words, s32 maxWidth) {
        return makeWordWrappedText(words, static_cast<u32>(maxWidth), font, true, true);
    };
    const auto measure = [&font](const wchar_t* words) {
        return core::dimension2di(font.getDimension(words));
    };

    // Even under an empty message there is room for two buttons that a finger can hit, with their captions.
    constexpr s32 halfGap = 5;
    const s32 minButtonHeight = static_cast<s32>(getScreenRoot(driver) * buttonHeightPerRoot);
    const s32 maxButtonWidth = static_cast<s32>(0.3f * static_cast<float>(screen.Width));
    const s32 captionWidth = std::max(measure(positiveCaption).Width, measure(negativeCaption).Width);
    const s32 minButtonWidth = std::max(std::min(captionWidth * 10 / 9 + 1, maxButtonWidth), minButtonHeight);
    const s32 maxWidth =
        std::max(partOf(screen.Width, relativeWidth) - 2 * margin, 2 * (minButtonHeight + halfGap));
    const s32 minWidth = std::min(2 * (minButtonWidth + halfGap), maxWidth);

    message = wrap(wholeMessage.c_str(), maxWidth);
    text = measure(message.c_str());
    text.Width = std::clamp(text.Width, minWidth, maxWidth);

    button.Width = std::min(text.Width / 2 - halfGap, maxButtonWidth);
    positive = wrap(positiveCaption, button.Width * 9 / 10);
    negative = wrap(negativeCaption, button.Width * 9 / 10);
    const s32 captionHeight = std::max(measure(positive.c_str()).Height, measure(negative.c_str()).Height);
    button.Height = std::max(captionHeight * 10 / 9, minButtonHeight);

    const s32 maxHeight = partOf(screen.Height, relativeHeight) - 3 * margin - button.Height;
    text.Height = std::min(text.Height, std::max(maxHeight, 0));
}

}  // namespace

CMBox::CMBox(IrrlichtDevice& device, const std::wstring& text, float relativeWidth, float relativeHeight,
             const wchar_t* positive, const wchar_t* negative, int positiveId, int negativeId, bool modal,
             EGUI_ALIGNMENT alignH, EGUI_ALIGNMENT alignV)
    : IGUIElement(EGUIET_ELEMENT, device.getGUIEnvironment(), device.getGUIEnvironment()->getRootGUIElement(),
                  -1, {}),
      driver_(*device.getVideoDriver()),
      screenSize_(driver_.getScreenSize()) {
    const core::dimension2di screen(screenSize_);
    if (modal) setRelativePosition(core::recti({0, 0}, screen));

    const Layout layout(*Environment->getSkin(), driver_, text, relativeWidth, relativeHeight,
                        positive ? positive : L"", negative ? negative : L"");
    const core::position2di halfWindow(layout.window().Width / 2, layout.window().Height / 2);
    const core::position2di middle(screen.Width / 2, screen.Height / 2);
    window_ = Environment->addWindow({middle - halfWindow, middle + halfWindow}, modal, L"", this);
    removeTitleBar(*window_);
    window_->setNotClipped(true);

    const s32 left = layout.margin, right = left + layout.text.Width;
    addText(*Environment, layout.message.c_str(),
            {left, layout.margin, right, layout.margin + layout.text.Height}, window_)
        ->setTextAlignment(alignH, alignV);

    const auto addButton = [&](s32 x, int id, const std::wstring& caption) {
        return Environment->addButton(layout.buttonAt(x), window_, id, caption.c_str());
    };
    if (positive && negative) {
        negative_ = addButton(left, negativeId < 0 ? looks::Cancellation : negativeId, layout.negative);
        positive_ = addButton(right - layout.button.Width, positiveId < 0 ? looks::Confirmation : positiveId,
                              layout.positive);
    } else if (positive) {
        positive_ = addButton((left + right - layout.button.Width) / 2, positiveId, layout.positive);
    }

    Environment->setFocus(positive_ ? static_cast<IGUIElement*>(positive_) : window_);
    drop();  // the parent has a reference
}

void CMBox::updateAbsolutePosition() {
    // An element that takes the box over may lie anywhere; the box stays where it is on the screen.
    const core::position2di origin =
        Parent ? Parent->getAbsolutePosition().UpperLeftCorner : core::position2di();
    DesiredRect -= DesiredRect.UpperLeftCorner + origin;
    IGUIElement::updateAbsolutePosition();
}

void CMBox::OnPositive() { answer(EGET_MESSAGEBOX_YES, positive_); }

void CMBox::OnNegative() { answer(EGET_MESSAGEBOX_NO, negative_); }

void CMBox::answer(EGUI_EVENT_TYPE type, IGUIElement* button) {
    const auto self = hold(this);
    closed_ = true;
    setVisible(false);
    if (Parent) {
        SEvent event = engine::zeroEvent(EET_GUI_EVENT);
        event.GUIEvent.Caller = this;
        event.GUIEvent.Element = button;
        event.GUIEvent.EventType = type;
        Parent->OnEvent(event);
    }
    dismiss();
}

void CMBox::dismiss() {
    closed_ = true;
    setVisible(false);
    // Irrlicht would leave the focus on a button that is gone.
    if (isMyChild(Environment->getFocus())) Environment->setFocus(nullptr);
    remove();
}

void CMBox::close() {
    if (!closeOnScreenResize_)
        dismiss();
    else if (negative_)
        OnNegative();
    else if (positive_)
        OnPositive();
    else
        dismiss();
}

bool CMBox::OnEvent(const SEvent& event) {
    const auto self = hold(this);  // the parent and the answer may remove the box
    const bool handled = IGUIElement::OnEvent(event) || (!closed_ && handleAnswer(event));
    if (screenChanged_ && !closed_) close();  // while it closes, the focus that leaves it is an event, too
    return handled;
}

/// Not its release: the press may have closed a window before the box came.
static bool pressesEscape(const SEvent& event) {
    return event.EventType == EET_KEY_INPUT_EVENT && event.KeyInput.Key == KEY_ESCAPE &&
           event.KeyInput.PressedDown;
}

bool CMBox::handleAnswer(const SEvent& event) {
    if (getClickedButton(event)) {
        if (event.GUIEvent.Caller == positive_)
            OnPositive();
        else if (event.GUIEvent.Caller == negative_)
            OnNegative();
        else
            return false;
        return true;
    }
    if (releasesBackKey(event) || pressesEscape(event)) {
        close();
        return true;
    }
    return false;
}

void CMBox::OnPostRender(u32 timeMs) {
    IGUIElement::OnPostRender(timeMs);
    keepOnScreen(*Environment, *window_);
    if (closeOnScreenResize_ && driver_.getScreenSize() != screenSize_) screenChanged_ = true;
}

void showMessageBox(IrrlichtDevice& device, const std::wstring& text) {
    new CMBox(device, text, 0.75f, 0.75f, L"OK");
}

void bringToFrontRecursive(IGUIElement* element) {
    for (; element->getParent(); element = element->getParent()) element->getParent()->bringToFront(element);
}
