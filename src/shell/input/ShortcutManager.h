#pragma once

#include <map>
#include <set>
#include <vector>

#include "foundation/irrlicht.h"

class ShortCutRemoveGUIElement;

/// Lets keys press buttons of the user interface, such as the function keys that a cockpit's hardware buttons
/// send. Gets its events as a sub-receiver of the event receiver.
class ShortcutManager : public irr::IEventReceiver {
public:
    /// Keys that are held down together. Those with codes above 255 don't count.
    using Shortcut = std::set<irr::EKEY_CODE>;

    ShortcutManager() = default;
    ~ShortcutManager() override;

    /// The button is clicked whenever the keys, and no others that a shortcut uses, are down. One that is
    /// hidden or disabled is not, unless asked for. Ends with the button's life. Buttons may share keys.
    void addShortcut(const Shortcut& keys, irr::gui::IGUIElement& button, bool fireWhenHidden = false,
                     bool fireWhenDisabled = false);
    void removeShortcuts(const irr::gui::IGUIElement& button);

    /// Never keeps an event from others.
    bool OnEvent(const irr::SEvent& event) override;

private:
    struct Binding {
        irr::gui::IGUIElement* button;
        ShortCutRemoveGUIElement* remover;  // belongs to the button
        bool fireWhenHidden;
        bool fireWhenDisabled;
    };

    bool isUsed(irr::EKEY_CODE key) const;
    static void press(const std::vector<Binding>& bindings);

    std::map<Shortcut, std::vector<Binding>> bindings_;
    Shortcut heldKeys_;
};
