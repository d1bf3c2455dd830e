#pragma once

#include <string>

#include "procedures/IProcedureFactory.h"
#include "procedures/dialogs/ProcedureWindow.h"

/// What the dialogs that set up one procedure have in common: the user goes back, reads the help, or confirms
/// in one of two ways. Made for the screen as it is.
class SetupDialog {
public:
    using Result = IProcedureFactory::SetupResult;

    virtual ~SetupDialog() = default;

protected:
    explicit SetupDialog(Context& context) : context(context), window(context) {}
    SetupDialog(Context& context, const std::string& layout, bool keepAspect)
        : context(context), window(context, layout, {.keepAspect = keepAspect}) {}

    struct Buttons {
        irr::gui::IGUIElement* back = nullptr;
        irr::gui::IGUIElement* help = nullptr;
        irr::gui::IGUIElement* addDirectly = nullptr;
        irr::gui::IGUIElement* insert = nullptr;
    };
    /// Children of the window. They get their styles here.
    void setButtons(const Buttons& buttons);
    /// Rows as high as the buttons, and never too low for a finger.
    void fitRows(irr::gui::IGUIListBox& list) const;

    /// Shows the window until the user is done. A change of the screen cancels.
    Result waitForAnswer(const std::string& helpPage);

    /// The number that the text begins with, else 0.
    static double readNumber(const irr::gui::IGUIEditBox& box);

    /// Two check boxes of which a tap ticks one and clears the other.
    struct Alternative {
        irr::gui::IGUICheckBox* first = nullptr;
        irr::gui::IGUICheckBox* second = nullptr;

        void select(bool isFirst) const;
        bool isFirst() const { return first->isChecked(); }
        void processEvent(const irr::SEvent::SGUIEvent& event) const;
    };

    Context& context;
    ProcedureWindow window;

private:
    /// All but the clicks on the four buttons. The caller is only to be compared.
    virtual void processEvent(const irr::SEvent::SGUIEvent& event) = 0;
    /// The user confirms. False keeps the dialog open.
    virtual bool takeAnswers() { return true; }

    Buttons buttons_;
};
