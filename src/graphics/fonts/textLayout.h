#pragma once

#include <string>
#include <string_view>

#include "foundation/irrlicht.h"

// Fits texts to places. All sizes are pixels of the screen at the font's current scale.

/// Texts get smaller before they lose words, but not below this share of their size: nobody could read them.
irr::f32 getLeastShare(const irr::gui::IGUIFont& font);

/// The share of its size at which a text of that size loses neither letters nor lines to its place. Not below
/// the least one.
irr::f32 getFittingShare(const irr::gui::IGUIFont& font, irr::core::dimension2du text,
                         irr::core::dimension2di place);

/// Breaks lines at blanks so that the text can be drawn as large as possible in its place.
std::wstring makeFittingText(std::wstring_view text, irr::core::dimension2di place,
                             const irr::gui::IGUIFont& font, bool hyphenate);

/// Breaks lines at blanks so that none is wider than `maxWidth`. A word that is too wide by itself is cut,
/// with a hyphen when asked for; never within its first two characters.
std::wstring makeWordWrappedText(std::wstring_view text, irr::u32 maxWidth, const irr::gui::IGUIFont& font,
                                 bool hyphenate, bool removeTrailingLineFeeds);

/// Breaks the lines of the element's own text. `margin` is the part of its width left free on each side.
void breakGUIElementText(irr::gui::IGUIElement& element, const irr::gui::IGUIFont& font, irr::f32 margin,
                         bool hyphenate);

/// Puts "..." for the middle of a text that is too wide even in small letters. Its end often tells most: the
/// name of a file in a path, the registration in the name of an aircraft.
std::wstring leaveOutMiddle(const std::wstring& text, const irr::gui::IGUIFont& font, irr::s32 width);

/// A row of "-" that is wider than the text, but by no more than one of them.
std::wstring calculateUnderlineDashes(const irr::gui::IGUIFont& font, const wchar_t* text);
