/*
 * Sends made-up key events into Irrlicht's event queue handling and shows the text of the edit box
 * that receives them. postKey passes on one state of a key, while typeKey produces a whole stroke.
 * drawTypedText looks up the focused box at each call, so it keeps no pointer to an element that
 * may be removed.
 */
#include "gui/keyboard/typing.h"

#include <algorithm>

#include "graphics/engine.h"
#include "graphics/fonts/FontScope.h"
#include "gui/EditType.h"

using namespace irr;
using namespace gui;

EKEY_CODE getKeyCode(wchar_t character) {
    switch (character) {
        case L'=':
            return KEY_ADD;
        case L',':
            return KEY_COMMA;
        case L'.':
            return KEY_PERIOD;
        case L'-':
            return KEY_MINUS;
        default:  // the codes of digits and letters are their characters in upper case
            // For "q" this is 113 - 97 + 65 = 81, the code of "Q"; "7" stays 55.
            return EKEY_CODE(character >= L'a' ? character - L'a' + L'A' : character);
    }
}

void postKey(IrrlichtDevice& device, const SEvent::SKeyInput& key) {
    SEvent event = engine::zeroEvent(EET_KEY_INPUT_EVENT);
    event.KeyInput = key;
    device.postEventFromUser(event);
}

void typeKey(IrrlichtDevice& device, wchar_t character, EKEY_CODE key, bool control) {
    SEvent event = engine::zeroEvent(EET_KEY_INPUT_EVENT);
    event.KeyInput.Char = character;
    event.KeyInput.Key = key;
    event.KeyInput.Control = control;
    // The press must come first; both events carry the same character and key.
    for (const bool pressed : {true, false}) {
        event.KeyInput.PressedDown = pressed;
        device.postEventFromUser(event);
    }
}

IGUIEditBox* getFocusedEditBox(IrrlichtDevice& device) {
    IGUIEnvironment& gui = *device.getGUIEnvironment();
    IGUIElement* focus = gui.getFocus();
    // Irrlicht leaves the focus with elements that were removed.
    const bool canBeSeen = gui.getRootGUIElement()->isMyChild(focus) && engine::isTrulyVisible(focus);
    // isMyChild is asked first: it is false for null, so the focus is not looked into when there
    // is none. The type check is what permits the cast.
    return canBeSeen && focus->getType() == EGUIET_EDIT_BOX ? static_cast<IGUIEditBox*>(focus) : nullptr;
}

void drawTypedText(IrrlichtDevice& device, FlexibleFont& font, const core::recti& bar, video::SColor color) {
    IGUIEditBox* box = getFocusedEditBox(device);
    if (!box || box->getID() == MULTILINE_STRING_EDIT || box->isPasswordBox()) return;
    device.getVideoDriver()->draw2DRectangle(color, bar);

    // A long text gets smaller, and shows its end when that is not enough.
    const wchar_t* text = box->getText();
    const float usual = font.getDefaultScale().X;
    const FontScope scale(
        font,
        std::clamp(font.calculateOptimalScale(text, core::dimension2du(bar.getSize())), usual / 2, usual));
    // Measured at the scale just set. If the text is 1000 wide in a bar from 0 to 800, it starts
    // at -200 and the bar clips its beginning; only a text that fits is centred.
    const s32 width = static_cast<s32>(font.getDimension(text).Width);
    const bool fits = width <= bar.getWidth();
    core::recti place = bar;
    if (!fits) place.UpperLeftCorner.X = bar.LowerRightCorner.X - width;
    font.draw(text, place, 0xFF000000, fits, true, &bar);
}
