/*
 * Collects the held keys that occur in some shortcut and, when they are exactly the keys of one,
 * clicks its buttons. Each binding hangs an invisible child on its button; as the button is
 * destroyed, the child's destructor calls removeShortcuts(), so no binding outlives its button.
 * Manager and child know each other, so whichever goes first has to cut the tie, which is what
 * forgetManager() does.
 */
#include "shell/input/ShortcutManager.h"

#include <algorithm>
#include <iterator>

#include "graphics/engine.h"
#include "gui/ModalLayers.h"

using namespace irr;

/// An invisible child of a button, which notices when that is destroyed.
class ShortCutRemoveGUIElement : public gui::IGUIElement {
public:
    ShortCutRemoveGUIElement(ShortcutManager& manager, gui::IGUIElement& button)
        : IGUIElement(gui::EGUIET_ELEMENT, nullptr, &button, -1, {}), manager_(&manager), button_(button) {
        setVisible(false);
    }
    ~ShortCutRemoveGUIElement() override {
        // The button is itself being destroyed by now, so only its address is used, for
        // comparison.
        if (manager_) manager_->removeShortcuts(button_);
    }
    void forgetManager() { manager_ = nullptr; }

private:
    ShortcutManager* manager_;
    const gui::IGUIElement& button_;
};

/// The release of the back key may never get here, and it would count as held for good.
static bool isStorable(EKEY_CODE key) { return key < 256 && key != engine::KeyBrowserBack; }

ShortcutManager::~ShortcutManager() {
    for (const auto& [keys, bindings] : bindings_) {
        for (const Binding& binding : bindings) {
            // Otherwise remove() would destroy the child, whose destructor would change bindings_
            // in the middle of this loop.
            binding.remover->forgetManager();
            binding.remover->remove();
        }
    }
}

void ShortcutManager::addShortcut(const Shortcut& keys, gui::IGUIElement& button, bool fireWhenHidden,
                                  bool fireWhenDisabled) {
    Shortcut storable;
    std::copy_if(keys.begin(), keys.end(), std::inserter(storable, storable.end()), isStorable);
    auto* remover = new ShortCutRemoveGUIElement(*this, button);
    // The button holds its own reference as the parent, so the child now lives as long as the
    // button does.
    remover->drop();
    bindings_[storable].push_back({&button, remover, fireWhenHidden, fireWhenDisabled});
}

void ShortcutManager::removeShortcuts(const gui::IGUIElement& button) {
    for (auto& [keys, bindings] : bindings_) {
        std::erase_if(bindings, [&button](const Binding& binding) {
            if (binding.button != &button) return false;
            // The child may stay on the button after this, but no longer calls back.
            binding.remover->forgetManager();
            return true;
        });
    }
    // Entries without bindings would make isUsed() count keys that no longer do anything.
    std::erase_if(bindings_, [](const auto& entry) { return entry.second.empty(); });
}

bool ShortcutManager::isUsed(EKEY_CODE key) const {
    return std::ranges::any_of(bindings_, [key](const auto& entry) { return entry.first.contains(key); });
}

bool ShortcutManager::OnEvent(const SEvent& event) {
    if (event.EventType != EET_KEY_INPUT_EVENT) return false;
    const EKEY_CODE key = event.KeyInput.Key;
    // Keys outside every shortcut are left out, so holding one of them doesn't spoil a match.
    if (event.KeyInput.PressedDown && isUsed(key))
        heldKeys_.insert(key);
    else
        heldKeys_.erase(key);

    const auto found = bindings_.find(heldKeys_);
    if (found == bindings_.end()) return false;
    heldKeys_.clear();  // once per press, but again when the key repeats
    press(std::vector(found->second));
    return false;
}

/// Any click may close dialogs and so change the bindings: pass a copy.
void ShortcutManager::press(const std::vector<Binding>& bindings) {
    // A click may remove this button or a later one in the list; the extra reference keeps each
    // alive until the loop is done.
    for (const Binding& binding : bindings) binding.button->grab();
    for (const auto& [button, remover, fireWhenHidden, fireWhenDisabled] : bindings)
        if ((fireWhenHidden || (engine::isTrulyVisible(button) && !isUnderModalScreen(*button))) &&
            (fireWhenDisabled || button->isEnabled()))
            engine::pressButtonAnyway(*button);
    for (const Binding& binding : bindings) binding.button->drop();
}
