#pragma once

#include <functional>
#include <string>

#include "gui/dialogs/inputWindow.h"

/// Asks the user for a text. Make it with new; it shows itself, belongs to the user interface and goes away
/// with the answer.
class EditBoxDialog : public irr::gui::IGUIElement {
public:
    /// Called once. `text` is what the field holds, also when the user cancelled, and lives as long as the
    /// call.
    using ResultFunction = std::function<void(EditBoxDialog* dialog, const wchar_t* text, bool ok)>;

    EditBoxDialog(ResultFunction onResult, irr::IrrlichtDevice& device, const EditBoxOptions& options);

    /// Makes room for several lines: the field gets higher by the factor. Enter then ends a line.
    void enableMultLineEditing(float factor);

    /// Its id is an EditType. Valid until the answer.
    irr::gui::IGUIEditBox* getEditBox() const { return input_.editBox; }

    bool OnEvent(const irr::SEvent& event) override;

private:
    void answer(bool ok);

    ResultFunction onResult_;  // empty once there is an answer
    InputWindow input_;
};
