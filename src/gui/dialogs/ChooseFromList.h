#pragma once

#include <string>
#include <vector>

#include "foundation/irrlicht.h"

// A pop-up in the middle of the screen: a title and one large button for each choice. `ids` and `captions`
// belong together; an id is the number of the button's style. `stripId` and `itemId` choose the looks of the
// list and of what it holds.

/// Fills `buttons`, by whose clicks the caller knows the choice, and returns at once. The caller removes the
/// pop-up. With `cancelOutside` a tap beside it does, which the application hears as EGET_MESSAGEBOX_NO from
/// the element returned here.
irr::gui::IGUIWindow* createChooseFromListDialog(irr::IrrlichtDevice& device,
                                                 std::vector<irr::gui::IGUIButton*>& buttons,
                                                 const std::vector<int>& ids,
                                                 const std::vector<std::wstring>& captions,
                                                 const std::wstring& title, int stripId, int itemId,
                                                 bool modal, bool cancelOutside);
