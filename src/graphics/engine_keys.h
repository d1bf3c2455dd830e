#pragma once

#include <string>

#include "foundation/irrlicht.h"

// Typing and the clipboard, as the system expects them of Irrlicht. Main thread only.
namespace engine {

/// Sets right what Irrlicht makes of a pressed or lifted key: it takes the digits of the number pad for the
/// keys that they share, leaves letters encoded, and gives a key that it doesn't know the code of another. To
/// be called once for each. What types a letter may get the code 0. False for a key of no use here, and for
/// an accent, which waits for its letter.
[[nodiscard]] bool readKey(irr::SEvent::SKeyInput& key);

/// To be asked about each log line, on whichever thread it comes. Irrlicht writes such a line just before the
/// key, and nobody else needs it.
[[nodiscard]] bool tellsOfUnknownKey(const irr::SEvent::SLogEvent& line);

/// What is copied to the clipboard. Irrlicht has no letters there but Latin-1, and reads it before the other
/// program has answered. May wait for that for a moment. Empty where there is no text. What was copied here
/// is found again in the text that it was copied from.
std::wstring readClipboard(irr::IrrlichtDevice& device, const std::wstring& copiedFrom);

}  // namespace engine
