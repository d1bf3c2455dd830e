/*
 * Checks that the settings form hands over its values after Ok alone, and that Cancel or a change
 * of the screen ends it with false. Clicks are posted to the device's queue before the form runs,
 * and the run then meets them in their order. The last test taps the screen instead, to see that a
 * panel message does not take the taps meant for the form's buttons.
 */
#include "shell/IniEditor.h"

#include "foundation/text/IniFile.h"
#include "support/RunningProgram.h"

using namespace irr;

class SettingsDialog : public RunningProgram {
protected:
    /// A click on a button of the form that waits until the form is shown. Null when there is no such button.
    gui::IGUIElement* clickOn(const CommonIniEditor& editor, const std::wstring& caption) {
        // Looks at direct children only. When no caption matches, nothing is posted, so a later
        // run would find no click to end it.
        for (gui::IGUIElement* button : editor.getWindow()->getChildren()) {
            if (button->getText() != caption) continue;
            SEvent click = engine::zeroEvent(EET_GUI_EVENT);
            click.GUIEvent.Caller = button;
            click.GUIEvent.EventType = gui::EGET_BUTTON_CLICKED;
            window.device.postEventFromUser(click);
            return button;
        }
        return nullptr;
    }

    IniFile file;
};

TEST_F(SettingsDialog, WaitsForTheUser) {
    IniEditor editor(context, "S", L"i,Number:,12,INT;");
    const gui::IGUIElement* cancel = clickOn(editor, L"Cancel");
    ASSERT_TRUE(cancel);
    EXPECT_FALSE(editor.run(file));
    EXPECT_TRUE(file.getSections().empty());

    const gui::IGUIElement* ok = clickOn(editor, L"Ok");
    ASSERT_TRUE(ok);
    // The same editor runs again after Cancel. Its buttons must outlive a run, as the pointer to
    // Cancel is read once more below.
    EXPECT_TRUE(editor.run(file));
    EXPECT_EQ(file.get("S", "i"), "12");
    EXPECT_EQ(cancel->getID(), context.skin->getButtonStyle("cancellation"));
    EXPECT_EQ(ok->getID(), context.skin->getButtonStyle("confirmation"));
}

TEST_F(SettingsDialog, ClosesWhenTheScreenChanges) {
    IniEditor editor(context, "S", L"i,Number:,12,INT;");
    // No click is queued here, so nothing but the new size can end the run.
    window.resize({480, 800});
    EXPECT_FALSE(editor.run(file));
    EXPECT_FALSE(editor.isVisible());
}

TEST_F(SettingsDialog, HasAHelpButtonWhereItHasAPage) {
    std::string shown;
    context.showHelpPage = [&](const std::string& page) { shown = page; };
    EXPECT_FALSE(clickOn(IniEditor(context, "S", L""), L"Help"));

    IniEditor editor(context, "S", L"", "Forwarding.hti");
    // Help must be queued before Ok, because Ok ends the run.
    ASSERT_TRUE(clickOn(editor, L"Help"));
    clickOn(editor, L"Ok");
    EXPECT_TRUE(editor.run(file));
    EXPECT_EQ(shown, "Forwarding.hti");
}

class UprightSettingsDialog : public RunningProgram {
protected:
    UprightSettingsDialog() : RunningProgram({480, 800}) {}
};

TEST_F(UprightSettingsDialog, KeepsMessagesFromItsButtons) {
    int helps = 0;
    context.showHelpPage = [&helps](const std::string&) { ++helps; };
    panels.setMessage(this, "TRAFFIC WARNING", PanelManager::RED, -1);
    // Evaluated when its turn to be tapped comes, since the button does not exist before the form
    // runs. An empty result means that it is not there yet.
    const Place upperEdge = [this]() -> std::optional<core::position2di> {
        const gui::IGUIElement* help = findText(L"Help");
        if (!help) return {};
        const core::recti button = help->getAbsolutePosition();
        return core::position2di(button.getCenter().X, button.UpperLeftCorner.Y + 3);
    };
    const Place nowhere = [] { return core::position2di(1, 1); };  // while the message makes room
    frame();
    tapPlacesInDialog(window, {nowhere, upperEdge, placeOf(window, L"Ok")});
    IniFile file;
    EXPECT_TRUE(IniEditor(context, "", L"", "GeneralSetup.hti").run(file));
    EXPECT_EQ(helps, 1);
}
