#pragma once

#include <string>

#include "foundation/irrlicht.h"

struct EditBoxOptions {
    std::wstring title;  // what the user is asked
    std::wstring ok = L"OK", cancel = L"Cancel";
    std::wstring text = {};  // in the field at first
    bool password = false;   // is not shown, but this in place of each of its characters:
    wchar_t passwordCharacter = L'·';
    bool modal = true;
};

/// A window with a question, an edit box and two buttons, which the keyboard leaves free.
struct InputWindow {
    irr::gui::IGUIWindow* window;
    irr::gui::IGUIStaticText* title;
    irr::gui::IGUIEditBox* editBox;
    irr::gui::IGUIButton* okButton;
    irr::gui::IGUIButton* cancelButton;
};
InputWindow addInputWindow(irr::gui::IGUIEnvironment& environment, irr::gui::IGUIElement* parent,
                           const EditBoxOptions& options);

/// Moves the window up, and squeezes it, until the keyboard leaves its buttons free. For those who have made
/// it higher.
void keepAboveKeyboard(const irr::gui::IGUIEnvironment& environment, const InputWindow& input);

/// Such a window for those who handle its events themselves. They find the edit box and the buttons by their
/// ids, and show, hide and remove the window.
irr::gui::IGUIWindow* addInputDialog(irr::gui::IGUIEnvironment* environment, const wchar_t* title,
                                     const wchar_t* prompt, const wchar_t* defaultText, bool modal,
                                     bool withCancel, int editId, int okId, int cancelId);
