#pragma once

#include <string>
#include <string_view>

#include "foundation/irrlicht.h"

// Fits texts to widths, which are pixels of the screen at the font's current scale.

/// Breaks lines at blanks so that none is wider than `maxWidth`. A word that is too wide by itself is cut,
/// with a hyphen when asked for; never within its first two characters.
std::wstring makeWordWrappedText(std::wstring_view text, irr::u32 maxWidth, const irr::gui::IGUIFont& font,
                                 bool hyphenate, bool removeTrailingLineFeeds);

/// Wraps the element's own text to its width. `margin` is the part of the width left free on each side.
void breakGUIElementText(irr::gui::IGUIElement& element, const irr::gui::IGUIFont& font, irr::f32 margin,
                         bool hyphenate, bool removeTrailingLineFeeds);

/// Puts "..." for the middle of a text that is too wide. Its end often tells most: the name of a file in a
/// path, the registration in the name of an aircraft.
std::wstring leaveOutMiddle(const std::wstring& text, const irr::gui::IGUIFont& font, irr::s32 width);

/// A row of "-" that is wider than the text, but by no more than one of them.
std::wstring calculateUnderlineDashes(const irr::gui::IGUIFont& font, const wchar_t* text);
