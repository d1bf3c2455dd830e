#include "gui/emptyHint.h"
#include "gui/toolkit/StaticText.h"

using namespace irr;
using namespace gui;

IGUIStaticText* addEmptyHint(IGUIEnvironment& gui, IGUIListBox& list, const wchar_t* text) {
    constexpr s32 margin = 8;
    const core::dimension2di size = list.getRelativePosition().getSize();
    const core::recti place(margin, margin, size.Width - margin, size.Height - margin);
    IGUIStaticText* const hint = addText(gui, text, place, &list);
    hint->setTextAlignment(EGUIA_CENTER, EGUIA_CENTER);
    hint->setAlignment(EGUIA_UPPERLEFT, EGUIA_LOWERRIGHT, EGUIA_UPPERLEFT, EGUIA_LOWERRIGHT);
    return hint;
}
