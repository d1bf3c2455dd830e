/*
 * Stands between the device's events and the edit boxes. render() looks each frame for a focused
 * edit box, shows or hides the current way to type accordingly, and marks old text once the finger
 * has gone. Events pass through processEvent(), which offers them to that input first and
 * withholds what it uses up. Changes of an edit box come back as GUI events and have their invalid
 * characters removed, and pasted text takes the same path letter by letter. The fields shown_,
 * fingerDown_, typing_ and marking_ tie these steps together.
 */
#include "shell/input/InputSystem.h"

#include <algorithm>
#include <string>
#include <tuple>
#include <utility>

#include "foundation/Counted.h"
#include "foundation/text/IniFile.h"
#include "graphics/engine.h"
#include "graphics/engine_keys.h"
#include "gui/EditType.h"
#include "gui/IMultiEventReceiver.h"
#include "gui/guiUtilities.h"
#include "gui/keyboard/TouchKeyboard.h"
#include "gui/keyboard/typing.h"
#include "gui/toolkit/toolkitSecs.h"
#include "shell/input/InvalidDoubleDetector.h"
#include "shell/input/InvalidIntDetector.h"
#include "shell/input/KeyInput.h"

using namespace irr;
using namespace gui;

// The upper left corner, half as large again as a usual button: 100 by 40 gives 150 by 60.
// getFreeArea() relies on the same rectangle.
static core::recti changeButtonPlace(const ICommonAppContext& context) {
    return {0, 0, context.getRecommendedButtonWidth() * 3 / 2, context.getRecommendedButtonHeight() * 3 / 2};
}

InputSystem::InputSystem(ICommonAppContext& context, const std::vector<KeyboardDefinition>& keyboards,
                         const std::string& changeButtonTexture, Inputs additionalInputs,
                         bool platformInputPreferred)
    : context_(context),
      device_(*context.getIrrlichtDevice()),
      changeButton_(context, {0, 0, KEY_TAB, 1, changeButtonTexture}, changeButtonPlace(context)),
      currentInput_(keyboards.empty() ? 0 : 1) {
    // The order matters: KeyInput gets index 0 and the first touch keyboard index 1, which
    // currentInput_ already counts on.
    inputs_.push_back(std::make_unique<KeyInput>(context, platformInputPreferred));
    for (const KeyboardDefinition& keyboard : keyboards)
        inputs_.push_back(std::make_unique<TouchKeyboard>(context, color_, keyboard));
    for (std::unique_ptr<IInput>& input : additionalInputs) inputs_.push_back(std::move(input));
    // Needed once more for the additional inputs, which were made elsewhere and don't know color_
    // yet.
    setColor(color_);

    validators_[INT_EDIT] = std::make_unique<InvalidIntDetector>();
    validators_[DOUBLE_EDIT] = std::make_unique<InvalidDoubleDetector>();
    context.getEventReceiver()->addSubEventReceiver(this);
}

InputSystem::~InputSystem() {
    // Deselects the current input while it still exists, so that the platform's keyboard doesn't
    // stay open.
    hide();
    context_.getEventReceiver()->removeSubEventReceiver(this);
}

void InputSystem::loadInputSettingsFromIni(const IniFile& ini) {
    // Keeps the lowest eight bits, so a value of 300 ends up as 44.
    const auto channel = [&ini](const char* key) { return static_cast<u32>(ini.getInt("", key)) & 0xFF; };
    setColor(
        {channel("inputColor.A"), channel("inputColor.R"), channel("inputColor.G"), channel("inputColor.B")});
}

void InputSystem::setColor(video::SColor color) {
    color_ = color;
    for (const std::unique_ptr<IInput>& input : inputs_) input->setColor(color);
}

void InputSystem::render() {
    const IGUIEditBox* box = getFocusedEditBox(device_);
    FlexibleFont* font = context_.getFlexibleFont();
    // The finger that taps an edit box must not land on a key that appears under it.
    if (box && box->getID() != NO_EDIT && font && (shown_ || !fingerDown_)) {
        if (!shown_) show(box->getID());
        changeButton_.render(*font, color_);
        current().render();
    } else {
        // Runs in each frame without a suitable edit box; hide() returns at once when nothing is
        // shown.
        hide();
    }
    // A quarter of a second after the finger has gone, unless a key press calls for the marking
    // earlier.
    if (marking_ == Lifted && toolkitSecs() - markTime_ > 0.25) handleEditBoxMarking();
}

core::recti InputSystem::getFreeArea() const {
    core::recti area = getScreenArea(*device_.getGUIEnvironment());
    // With nothing shown the whole screen is free. Otherwise the row of the change button is taken
    // off, then whatever the current input needs.
    if (!shown_) return area;
    area.UpperLeftCorner.Y = changeButtonPlace(context_).LowerRightCorner.Y;
    area.clipAgainst(current().getFreeArea());
    return area;
}

void InputSystem::show(int inputId) {
    const auto suits = [inputId](const auto& input) { return input->isPreferredInput(inputId); };
    // What the user chose last stays if it suits this edit box. Otherwise the first suitable input
    // takes over, and if none suits, the choice stays as it was.
    if (!suits(inputs_[currentInput_])) {
        const auto suitable = std::ranges::find_if(inputs_, suits);
        if (suitable != inputs_.end()) currentInput_ = static_cast<std::size_t>(suitable - inputs_.begin());
    }
    shown_ = true;
    current().OnSelect();
}

void InputSystem::hide() {
    if (!std::exchange(shown_, false)) return;
    std::ignore = changeButton_.reset();  // it types nothing
    current().OnDeSelect();
}

// The two results are opposites: processEvent() returns true to let an event go on, while Irrlicht
// takes true as used up.
bool InputSystem::OnEvent(const SEvent& event) { return !processEvent(event); }

bool InputSystem::processEvent(const SEvent& event) {
    if (event.EventType == EET_MOUSE_INPUT_EVENT) return processMouseEvent(event);
    if (shown_ && !current().processEvent(event)) return false;
    switch (event.EventType) {
        case EET_GUI_EVENT:
            // Between pasted letters the text is incomplete. Only the change after the last letter
            // is checked and passed on, so listeners hear of one change.
            if (isPasting_ && event.GUIEvent.EventType == EGET_EDITBOX_CHANGED) return false;
            processGUIEvent(event.GUIEvent);
            return true;
        case EET_KEY_INPUT_EVENT:
            // Marked any later, what a quick user types now would be lost with the next key.
            if (event.KeyInput.PressedDown && marking_ == Lifted) handleEditBoxMarking();
            return !paste(event.KeyInput);
        default:
            return true;
    }
}

bool InputSystem::processMouseEvent(const SEvent& event) {
    const SEvent::SMouseInput& mouse = event.MouseInput;
    const bool lifted = mouse.Event == EMIE_LMOUSE_LEFT_UP;
    // Still the same touch: the finger was down before, and this is no new press. Where a touch
    // began decides to whom the rest of it belongs.
    const bool goesOn = fingerDown_ && mouse.Event != EMIE_LMOUSE_PRESSED_DOWN;
    fingerDown_ = mouse.isLeftPressed() && !lifted;
    if (!goesOn)
        typing_ = shown_ && useKeys(event);
    else if (shown_ && (typing_ || lifted))  // keys also want to know when a finger beside them has gone
        useKeys(event);
    // A touch that began on the keyboard is withheld to its end, even if the finger slides off, so
    // nothing behind it gets half a click.
    if (typing_) return false;
    if (lifted && marking_ == Focused) {
        marking_ = Lifted;
        markTime_ = toolkitSecs();
    }
    return true;
}

/// True when the pointer is on the keyboard, or on the button that changes it.
bool InputSystem::useKeys(const SEvent& event) {
    // The input answers false when it has used the event, and then the change button doesn't see
    // it.
    if (!current().processEvent(event)) return true;
    const SEvent::SMouseInput& mouse = event.MouseInput;
    if (changeButton_.processMouseEvent(mouse) && mouse.Event == EMIE_LMOUSE_LEFT_UP) selectNextInput();
    return changeButton_.isInside(mouse);
}

void InputSystem::selectNextInput() {
    current().OnDeSelect();
    // Goes round: with three inputs, index 2 is followed by 0.
    currentInput_ = (currentInput_ + 1) % inputs_.size();
    current().OnSelect();
}

void InputSystem::processGUIEvent(const SEvent::SGUIEvent& event) {
    if (!event.Caller || event.Caller->getType() != EGUIET_EDIT_BOX) return;
    const int id = event.Caller->getID();
    if (event.EventType == EGET_EDITBOX_CHANGED)
        removeInvalidCharacters(*event.Caller);
    else if (event.EventType == EGET_EDITBOX_ENTER && id != MULTILINE_STRING_EDIT && id != TERMINAL_EDIT)
        device_.getGUIEnvironment()->setFocus(nullptr);
    else if (event.EventType == EGET_ELEMENT_FOCUSED)
        marking_ = fingerDown_ ? Focused : Lifted;
}

/// True when the key was for it. Types the text of the clipboard, in an edit box of one line as one line.
bool InputSystem::paste(const SEvent::SKeyInput& key) {
    const auto box = hold(getFocusedEditBox(device_));  // whoever hears of the change may remove it
    if (!box || !key.Control || !key.PressedDown) return false;
    if (key.Key == KEY_KEY_C || key.Key == KEY_KEY_X) copiedFrom_ = box->getText();
    if (key.Key != KEY_KEY_V) return false;

    std::wstring text = engine::readClipboard(device_, copiedFrom_);
    if (box->getID() == DOUBLE_EDIT) {
        // Without a point or comma, min() turns npos into the text's length, so all of it counts
        // as whole. The last separator is taken for the decimal one: "1.234.567,8" becomes
        // "1234567,8", and removeInvalidCharacters() later makes the comma a point.
        const std::size_t decimalPoint = std::min(text.find_last_of(L".,"), text.size());
        std::wstring whole = text.substr(0, decimalPoint);  // maybe in groups of digits, as in 1,234.5
        std::erase_if(whole, [](wchar_t letter) { return letter == L'.' || letter == L','; });
        text.replace(0, decimalPoint, whole);
    }
    std::erase(text, L'\r');
    if (text.ends_with(L'\n')) text.pop_back();
    SEvent typed = engine::zeroEvent(EET_KEY_INPUT_EVENT);
    typed.KeyInput.PressedDown = true;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const bool isNewLine = text[i] == L'\n' && box->isMultiLineEnabled();
        typed.KeyInput.Key = isNewLine ? KEY_RETURN : EKEY_CODE(0);
        // Control characters such as tabs turn into spaces, and so does a line break in a box of
        // one line: "a\nb" is typed as "a b".
        typed.KeyInput.Char = isNewLine ? 0 : std::max(text[i], L' ');
        // False for the last letter, so that its change event gets through and has the whole text
        // checked.
        isPasting_ = i + 1 < text.size();
        box->OnEvent(typed);
    }
    return true;
}

void InputSystem::removeInvalidCharacters(IGUIElement& box) {
    const auto validator = validators_.find(box.getID());
    if (validator == validators_.end()) return;
    // The validators remember their place in a text, and each check begins again at its first
    // character.
    validator->second->reset();
    const std::wstring text = box.getText();
    std::wstring valid;
    for (wchar_t character : text) {
        if (character == L',' && box.getID() == DOUBLE_EDIT) character = L'.';
        if (character == L'−' || character == L'–') character = L'-';  // as in printed texts
        if (validator->second->nextChar(character)) valid += character;
    }
    // Leaves the box alone when nothing was wrong. In a DOUBLE_EDIT "3,5x" is replaced by "3.5".
    if (valid != text) box.setText(valid.c_str());
}

void InputSystem::handleEditBoxMarking() {
    // Has to come first: a key event that arrives while this is still Lifted would call the method
    // again.
    marking_ = Idle;
    const IGUIEditBox* box = getFocusedEditBox(device_);
    const int id = box ? box->getID() : NO_EDIT;
    const bool toBeReplaced = id == INT_EDIT || id == DOUBLE_EDIT || id == DESTINATION_EDIT;
    if (toBeReplaced || id == STRING_EDIT) typeKey(device_, 0, KEY_END);
    // Marks the whole old text, so that the next letter replaces it. A STRING_EDIT only gets its
    // cursor at the end, where typing continues.
    if (toBeReplaced) typeKey(device_, L'a', KEY_KEY_A, true);
}
