#pragma once

/// The looks of elements, to be given to them as their ids.
namespace looks {

inline constexpr int Element = 0;  // nothing but the light of an active one

// Of buttons: the way on, and the way out. Skin::getButtonStyle() knows all others.
inline constexpr int Confirmation = 3;
inline constexpr int Cancellation = 7;

// Of strips. Those that may be active light up then.
inline constexpr int ActivePane = 2;  // sunken, as is the next one
inline constexpr int Pane = 3;
inline constexpr int Clear = 4;
inline constexpr int ActiveClear = 5;
inline constexpr int ActiveLight = 6;
inline constexpr int ActiveDark = 7;
inline constexpr int Frame = 8;
inline constexpr int Paper = 9;  // light in dark mode, too

// Of scroll bars
inline constexpr int PlainScrollBar = 1;
inline constexpr int ScrollBar = 10;
inline constexpr int PaperScrollBar = 11;

}  // namespace looks
