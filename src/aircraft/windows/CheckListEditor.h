#pragma once

#include "foundation/Counted.h"

struct CheckList;
class Context;

/// Fills the screen with the name of a checklist and its items, one to a line. The lower part stays free for
/// the keyboard.
class CheckListEditor {
public:
    explicit CheckListEditor(Context& context);
    ~CheckListEditor();
    CheckListEditor(const CheckListEditor&) = delete;
    CheckListEditor& operator=(const CheckListEditor&) = delete;

    /// Waits until the user is done, which asking for help means, too. True after OK: only then the list
    /// changes.
    bool run(CheckList& list);

private:
    void show(const CheckList& list);
    CheckList read() const;

    Context& context_;
    const Counted<irr::gui::IGUIWindow> window_;
    irr::gui::IGUIEditBox* name_;
    irr::gui::IGUIEditBox* items_;
    irr::gui::IGUIButton* cancel_;
    irr::gui::IGUIButton* help_;
    irr::gui::IGUIButton* ok_;
};
