/*
 * Keys are fed straight into a ShortcutManager, and the clicks it causes come back through the
 * device to the fixture, which is the device's event receiver. Each test binds keys to buttons
 * with add(), sends presses and releases with key(), and compares the callers gathered meanwhile.
 * takeClicks() empties that list, so an expectation covers just the keys since the previous one. A
 * key stays down until the test releases it, which matters for the combinations.
 */
#include "shell/input/ShortcutManager.h"

#include "support/TestWindow.h"

using namespace irr;

class Shortcuts : public testing::Test, private IEventReceiver {
protected:
    Shortcuts() { window.device.setEventReceiver(this); }

    gui::IGUIButton* add(const ShortcutManager::Shortcut& keys, bool whenHidden = false,
                         bool whenDisabled = false) {
        gui::IGUIButton* button = window.gui.addButton({0, 0, 50, 50}, parent);
        manager->addShortcut(keys, *button, whenHidden, whenDisabled);
        return button;
    }

    void key(EKEY_CODE key, bool down) {
        SEvent event = engine::zeroEvent(EET_KEY_INPUT_EVENT);
        event.KeyInput.Key = key;
        event.KeyInput.PressedDown = down;
        // Even a key that has just clicked a button is passed on: the manager must return false.
        EXPECT_FALSE(manager->OnEvent(event)) << "others want the key, too";
    }

    /// Who was clicked since the last call.
    std::vector<const gui::IGUIElement*> takeClicks() { return std::exchange(clicks, {}); }

    TestWindow window;
    gui::IGUIElement* const parent = window.gui.addWindow({0, 0, 400, 400});
    // Declared after the window and therefore destroyed before it, while the window's buttons
    // still exist.
    std::unique_ptr<ShortcutManager> manager = std::make_unique<ShortcutManager>();
    std::function<void()> onClick;

private:
    bool OnEvent(const SEvent& event) override {
        if (event.EventType != EET_GUI_EVENT || event.GUIEvent.EventType != gui::EGET_BUTTON_CLICKED)
            return false;
        // The caller is noted before onClick runs, because onClick may remove that very button.
        // From then on the pointer serves for comparison alone.
        clicks.push_back(event.GUIEvent.Caller);
        if (onClick) onClick();
        return false;
    }

    std::vector<const gui::IGUIElement*> clicks;
};

using Clicks = std::vector<const gui::IGUIElement*>;

TEST_F(Shortcuts, PressEveryButtonOfTheirKeyOncePerPress) {
    const gui::IGUIElement* first = add({KEY_F9});
    const gui::IGUIElement* second = add({KEY_F9});
    key(KEY_F9, true);
    EXPECT_EQ(takeClicks(), (Clicks{first, second}));
    key(KEY_F9, true);
    EXPECT_EQ(takeClicks(), (Clicks{first, second})) << "repeated while held";
    key(KEY_F9, false);
    EXPECT_EQ(takeClicks(), Clicks());
}

TEST_F(Shortcuts, NeedExactlyTheirKeys) {
    const gui::IGUIElement* save = add({KEY_CONTROL, KEY_KEY_S});
    const gui::IGUIElement* saveAll = add({KEY_CONTROL, KEY_SHIFT, KEY_KEY_S});
    key(KEY_RETURN, true);  // a key that no shortcut uses is nobody's business, even if it hangs
    key(KEY_CONTROL, true);
    key(KEY_KEY_S, true);
    EXPECT_EQ(takeClicks(), Clicks{save});
    key(KEY_CONTROL, false);
    key(KEY_KEY_S, false);

    key(KEY_KEY_S, true);
    key(KEY_KEY_S, false);
    key(KEY_CONTROL, true);
    key(KEY_SHIFT, true);
    EXPECT_EQ(takeClicks(), Clicks());
    key(KEY_KEY_S, true);
    EXPECT_EQ(takeClicks(), Clicks{saveAll});
    for (const EKEY_CODE released : {KEY_CONTROL, KEY_SHIFT, KEY_KEY_S}) key(released, false);
    key(KEY_KEY_S, true);
    key(KEY_CONTROL, true);
    EXPECT_EQ(takeClicks(), Clicks{save}) << "whichever key came last";
}

TEST_F(Shortcuts, SpareButtonsThatNobodyCouldPress) {
    add({KEY_F1})->setVisible(false);
    add({KEY_F1})->setEnabled(false);
    gui::IGUIButton* hidden = add({KEY_F1}, true);
    hidden->setVisible(false);
    gui::IGUIButton* disabled = add({KEY_F1}, false, true);
    disabled->setEnabled(false);
    key(KEY_F1, true);
    EXPECT_EQ(takeClicks(), (Clicks{hidden, disabled}));

    // Both buttons are now invisible through their parent. The disabled one was added without
    // whenHidden, so it drops out.
    parent->setVisible(false);
    key(KEY_F1, true);
    EXPECT_EQ(takeClicks(), Clicks{hidden});
    parent->setVisible(true);

    const gui::IGUIElement* covered = add({KEY_F2});
    // The button is neither hidden nor disabled; the modal screen over it is enough to hold the
    // click back.
    gui::IGUIElement* const question = window.gui.addModalScreen(nullptr);
    key(KEY_F2, true);
    EXPECT_EQ(takeClicks(), Clicks());
    question->remove();
    key(KEY_F2, true);
    EXPECT_EQ(takeClicks(), Clicks{covered});
}

TEST_F(Shortcuts, EndWithTheirButton) {
    add({KEY_F1})->remove();
    gui::IGUIButton* unbound = add({KEY_F1});
    manager->removeShortcuts(*unbound);
    key(KEY_F1, true);
    key(KEY_F1, false);
    EXPECT_EQ(takeClicks(), Clicks());

    // The first click closes the dialog with both buttons.
    const gui::IGUIElement* first = add({KEY_F2});
    add({KEY_F2});
    // Both buttons match the same press, but the first click removes them with their parent, so
    // the manager must not go on to the second.
    onClick = [this] { parent->remove(); };
    key(KEY_F2, true);
    EXPECT_EQ(takeClicks(), Clicks{first});
    key(KEY_F2, true);
    EXPECT_EQ(takeClicks(), Clicks());
}

TEST_F(Shortcuts, LetButtonsOutliveTheManager) {
    gui::IGUIButton* button = add({KEY_F1});
    gui::IGUIButton* unbound = add({KEY_F1});
    manager->removeShortcuts(*unbound);
    manager.reset();
    // The manager may leave nothing behind in a button: removing one after the manager is gone
    // must not reach back to it.
    EXPECT_TRUE(button->getChildren().empty());
    button->remove();
    unbound->remove();
}
