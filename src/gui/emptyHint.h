#pragma once

#include "foundation/irrlicht.h"

/// A text that fills a list box, for the caller to show while there are no rows. It belongs to the list and
/// follows its size.
irr::gui::IGUIStaticText* addEmptyHint(irr::gui::IGUIEnvironment& gui, irr::gui::IGUIListBox& list,
                                       const wchar_t* text);
