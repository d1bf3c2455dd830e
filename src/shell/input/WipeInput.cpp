/*
 * Lets the user pick characters by wiping up and down a strip at the right edge of the screen. A
 * press in the strip makes startWipe() find the last character of the text in the alphabet, and
 * each move makes wipe() replace it with the one that belongs to the finger's height. The three
 * keys above add a character, delete one or press Enter. What is typed goes to the focused edit
 * box as key events, so its text is read anew rather than kept here.
 */
#include "shell/input/WipeInput.h"

#include <cmath>

#include "graphics/fonts/FontScope.h"
#include "gui/EditType.h"
#include "gui/keyboard/typing.h"

using namespace irr;

static core::dimension2di sizeOfKeys(const ICommonAppContext& context) {
    return {context.getRecommendedButtonWidth() * 5 / 4, context.getRecommendedButtonHeight() * 5 / 4};
}

/// The keys stand in a row that ends in the upper right corner; number 0 is the last one.
static core::recti placeOfKey(ICommonAppContext& context, s32 number) {
    const auto right = static_cast<s32>(context.getIrrlichtDevice()->getVideoDriver()->getScreenSize().Width);
    const core::dimension2di size = sizeOfKeys(context);
    // On a screen 1000 wide with keys of 125, key 0 reaches from 875 to 1000 and key 2 from 625 to
    // 750.
    return {right - (number + 1) * size.Width, 0, right - number * size.Width, size.Height};
}

// Directly below key 0, as wide as that key, down to the bottom of the screen.
static core::recti placeOfStrip(ICommonAppContext& context) {
    const core::recti key = placeOfKey(context, 0);
    const auto bottom =
        static_cast<s32>(context.getIrrlichtDevice()->getVideoDriver()->getScreenSize().Height);
    return {key.UpperLeftCorner.X, key.LowerRightCorner.Y, key.LowerRightCorner.X, bottom};
}

WipeInput::WipeInput(ICommonAppContext& context, video::SColor color, int charactersPerHeight)
    : context_(context),
      device_(*context.getIrrlichtDevice()),
      color_(color),
      charactersPerHeight_(charactersPerHeight),
      keySize_(sizeOfKeys(context)),
      wipeArea_(placeOfStrip(context)),
      newCharacterKey_(context, {0, 0, KEY_RIGHT, 1, "media/arrow_right.png"}, placeOfKey(context, 0)),
      backspaceKey_(context, {8, 8, KEY_BACK, 1, "media/backspace.png"}, placeOfKey(context, 1)),
      enterKey_(context, {1, 1, KEY_RETURN, 1, "media/enter.png"}, placeOfKey(context, 2)) {}

bool WipeInput::isPreferredInput(int inputId) const {
    return inputId == INT_EDIT || inputId == DOUBLE_EDIT || inputId == STRING_EDIT ||
           inputId == DESTINATION_EDIT;
}

/// Below the keys and the typed text, beside the strip.
core::recti WipeInput::getFreeArea() const {
    // Two rows are taken at the top, one by the keys and one by the typed text.
    return {0, 2 * keySize_.Height, wipeArea_.UpperLeftCorner.X, wipeArea_.LowerRightCorner.Y};
}

// The order is the one in which a wipe runs through the characters, and the first is what the
// arrow key adds.
std::wstring_view WipeInput::getAlphabet() const {
    const gui::IGUIEditBox* box = getFocusedEditBox(device_);
    const int id = box ? box->getID() : STRING_EDIT;
    if (id == INT_EDIT) return L"0123456789-";
    if (id == DOUBLE_EDIT) return L"0123456789.-";
    return L"ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
}

bool WipeInput::processEvent(const SEvent& event) {
    if (event.EventType != EET_MOUSE_INPUT_EVENT) return true;
    const SEvent::SMouseInput& mouse = event.MouseInput;
    bool isOnKey = false;
    // Each key sees each mouse event, even one outside it, so that it can notice when the finger
    // leaves.
    for (TouchKey* key : {&newCharacterKey_, &backspaceKey_, &enterKey_}) {
        if (key->processMouseEvent(mouse)) emitEvent(*key);
        isOnKey = isOnKey || key->isInside(mouse);
    }
    if (!wipeArea_.isPointInside({mouse.X, mouse.Y})) {
        // Leaving the strip ends the wipe; coming back with the finger still down doesn't resume
        // it, as only a press starts one.
        endWipe();
        return !isOnKey;
    }
    if (mouse.Event == EMIE_LMOUSE_PRESSED_DOWN)
        startWipe(mouse.Y);
    else if (mouse.Event == EMIE_MOUSE_MOVED && swiping_)
        wipe(mouse.Y);
    else if (mouse.Event == EMIE_LMOUSE_LEFT_UP)
        endWipe();
    return false;
}

void WipeInput::emitEvent(const TouchKey& key) {
    if (key.mousePressedDownOutside()) return;
    SEvent::SKeyInput event = key.getEvent();
    if (&key == &newCharacterKey_) {
        // Adds a character at the end, which the next wipe then changes, since startWipe() takes
        // the last one.
        event.Char = getAlphabet().front();
        event.Key = KEY_KEY_0;
    }
    postKey(device_, event);
}

void WipeInput::startWipe(s32 y) {
    const gui::IGUIEditBox* box = getFocusedEditBox(device_);
    if (!box) return;
    const std::wstring_view text = box->getText(), alphabet = getAlphabet();
    wchar_t character = text.empty() ? alphabet.front() : text.back();
    if (character >= L'a' && character <= L'z') character += L'A' - L'a';
    const std::size_t index = alphabet.find(character);
    // A character outside the alphabet counts as its first. For "AB7" in a STRING_EDIT the index
    // is 33, and restLength_ becomes 2.
    startIndex_ = index == alphabet.npos ? 0 : static_cast<int>(index);
    // No real index, so the first move types a character even if it is the old one.
    typedIndex_ = -1;
    restLength_ = text.empty() ? 0 : text.size() - 1;
    startY_ = y;
    swiping_ = true;
    brightness_ = 0.5f;
}

void WipeInput::wipe(s32 y) {
    const std::wstring_view alphabet = getAlphabet();
    const int count = static_cast<int>(alphabet.size());
    const float way = static_cast<float>(startY_ - y) / static_cast<float>(wipeArea_.getHeight());
    // Starting at one half, the finger has to go half a step either way before the character
    // changes. With a height of 800 and 20 characters per height a step is 40 pixels: 70 upwards
    // give 2.25, which leads from index 3 to 5 with a brightness of 0.75.
    const float offset = 0.5f + way * static_cast<float>(charactersPerHeight_);
    brightness_ = 1 - (offset - std::floor(offset));

    int index = static_cast<int>(static_cast<float>(startIndex_) + offset) % count;
    // The remainder keeps its sign in C++: with the 11 characters of an INT_EDIT, -2 becomes 9.
    if (index < 0) index += count;
    if (index == typedIndex_) return;
    typedIndex_ = index;

    // Backspace deletes what is before the cursor, so that has to be at the end.
    typeKey(device_, 0, KEY_END);
    // A number takes some characters only at its start: after such a one there is nothing to replace.
    const gui::IGUIEditBox* box = getFocusedEditBox(device_);
    // If "12" was to become "1-", the minus was rejected and "1" is left. Its length equals
    // restLength_, so the next character is added without deleting the 1.
    if (box && std::wstring_view(box->getText()).size() > restLength_) typeKey(device_, 8, KEY_BACK);
    const wchar_t character = alphabet[static_cast<std::size_t>(index)];
    typeKey(device_, character, getKeyCode(character));
}

void WipeInput::endWipe() {
    swiping_ = false;
    brightness_ = 1;
}

void WipeInput::reset() {
    // A key may still report a press as it is reset, and that one is typed as usual.
    for (TouchKey* key : {&newCharacterKey_, &backspaceKey_, &enterKey_})
        if (key->reset()) emitEvent(*key);
}

void WipeInput::render() {
    FlexibleFont& font = *context_.getFlexibleFont();
    for (TouchKey* key : {&newCharacterKey_, &backspaceKey_, &enterKey_})
        if (key->render(font, color_)) emitEvent(*key);

    const auto shade = [this](u32 channel) {
        // Darkens the three colours but not the alpha: the strip fades towards the next character
        // and jumps back to full brightness there.
        return static_cast<u32>(static_cast<float>(channel) * brightness_);
    };
    device_.getVideoDriver()->draw2DRectangle(
        {color_.getAlpha(), shade(color_.getRed()), shade(color_.getGreen()), shade(color_.getBlue())},
        wipeArea_);

    const core::dimension2du letter(static_cast<u32>(keySize_.Height), static_cast<u32>(keySize_.Height));
    const FontScope scale(font, font.calculateOptimalScale(L"O", letter));
    const s32 line = static_cast<s32>(font.getDimension(L"O").Height);
    // Below the two left keys, ending where the strip begins.
    const core::position2di start(wipeArea_.UpperLeftCorner.X - 2 * keySize_.Width, keySize_.Height);
    drawTypedText(device_, font, {start, core::dimension2di(2 * keySize_.Width, line)}, color_);
}
