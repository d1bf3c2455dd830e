#pragma once

#include "foundation/irrlicht.h"

class FlexibleFont;

// What all ways of typing on the screen share.

/// The key that types a digit, a letter or one of "=,.-".
irr::EKEY_CODE getKeyCode(wchar_t character);

/// Posts a key event as if it came from a keyboard: the focused element gets it.
void postKey(irr::IrrlichtDevice& device, const irr::SEvent::SKeyInput& key);

/// Presses a key and lets it go.
void typeKey(irr::IrrlichtDevice& device, wchar_t character, irr::EKEY_CODE key, bool control = false);

/// The edit box that gets what is typed; null unless it can be seen.
irr::gui::IGUIEditBox* getFocusedEditBox(irr::IrrlichtDevice& device);

/// Repeats the text of that edit box, which a keyboard may cover, in a bar as high as a line. Not that of
/// passwords and of fields with several lines.
void drawTypedText(irr::IrrlichtDevice& device, FlexibleFont& font, const irr::core::recti& bar,
                   irr::video::SColor color);
