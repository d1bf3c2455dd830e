/*
 * Checks the life of a settings form that is embedded as an element: it closes itself after Ok,
 * Cancel or a change of the window's size, and reports only the success. The fixture opens the
 * form for each test and counts the reports. As the element may be gone after any of these steps,
 * tests ask the tree for it first.
 */
#include "gui/settings/IniEditorGUIElement.h"

#include "gui/SettingsWindow.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/BeautifulGUIButton.h"

using namespace irr;
using namespace gui;

namespace {

class EmbeddedForms : public SettingsWindow {
protected:
    EmbeddedForms() {
        element = new IniEditorGUIElement(
            makeEditor(L"i,,12,INT;o,,a\\;b,ONE_OF;c,Color,1\\,2\\,3,COLOR_RGB;"), nullptr, true);
        // Looks up onSuccess when it is called, so a test can still replace it after the form was
        // opened.
        element->edit(file, [this] { onSuccess(); });
        frame();
    }

    // Searches from the root, because the pointer may no longer be valid and mustn't be followed.
    bool isThere() { return findGUIElement(window.gui.getRootGUIElement(), element); }

    void click(const wchar_t* caption) {
        tap(findButton(caption));
        frame();
    }

    IniEditorGUIElement* element;
    int successes = 0;
    std::function<void()> onSuccess = [this] { ++successes; };
};

}  // namespace

TEST_F(EmbeddedForms, TellWhenTheValuesAreStored) {
    EXPECT_TRUE(findButton(L"Ok"));
    click(L"Ok");
    EXPECT_EQ(file.get("S", "i"), "12");
    EXPECT_EQ(successes, 1);
    EXPECT_FALSE(isThere());
}

TEST_F(EmbeddedForms, LetColorsBePicked) {
    tap(findAll<BeautifulGUIButton>(element).at(0));
    frame();
    ASSERT_TRUE(findButton(L"Ok", true));
    tap(findButton(L"Ok", true));
    // Picking stores the colour right away, but only the form's own Ok counts as success.
    EXPECT_EQ(file.get("S", "c.B"), "3");
    EXPECT_EQ(successes, 0);
    click(L"Ok");
    EXPECT_EQ(successes, 1);
}

TEST_F(EmbeddedForms, MayBeRemovedByWhoIsTold) {
    // The element is removed from within its own notification, so it mustn't rely on still being
    // there once the callback returns.
    onSuccess = [this] {
        ++successes;
        element->remove();
    };
    click(L"Ok");
    EXPECT_EQ(successes, 1);
    EXPECT_FALSE(isThere());
}

TEST_F(EmbeddedForms, CloseWithoutAWordWhenCancelled) {
    click(L"Cancel");
    EXPECT_FALSE(isThere());
    EXPECT_EQ(successes, 0);
    EXPECT_TRUE(file.getSections().empty());
}

TEST_F(EmbeddedForms, CloseWhenTheScreenChanges) {
    resize({480, 800});
    frame();
    // The form disappears first. The element itself is expected to be gone only after another
    // frame and a pointer event.
    EXPECT_FALSE(findButton(L"Ok"));
    frame();
    move({5, 5});
    EXPECT_FALSE(isThere());
    EXPECT_EQ(window.gui.getFocus(), nullptr);
    EXPECT_EQ(successes, 0);
    EXPECT_TRUE(file.getSections().empty());
}

TEST_F(EmbeddedForms, CloseWithAListThatIsOpen) {
    tap(findAll<IGUIComboBox>(element).at(0));
    frame();
    // Makes sure that the open list really holds the focus, which closing then has to release.
    ASSERT_TRUE(window.gui.getFocus());
    resize({480, 800});
    frame();
    move({5, 5});
    EXPECT_FALSE(isThere());
    EXPECT_EQ(window.gui.getFocus(), nullptr);
}

TEST_F(EmbeddedForms, MayBeRemovedWhileAFieldHasTheFocus) {
    window.gui.setFocus(findAll<IGUIEditBox>(element).at(0));
    element->remove();
    EXPECT_EQ(window.gui.getFocus(), nullptr);
}
