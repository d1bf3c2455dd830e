#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "gui/toolkit/CallbackInsertGUIElement.h"
#include "support/TestWindow.h"
#include "support/mouseEvent.h"

// A finger for dialogs that keep the test waiting: they run frames of their own.

/// Null when nobody can see such a text.
inline irr::gui::IGUIElement* findText(irr::gui::IGUIElement* root, const std::wstring& text) {
    if (!root->isVisible()) return nullptr;
    if (root->getText() == text) return root;
    for (irr::gui::IGUIElement* child : root->getChildren())
        if (irr::gui::IGUIElement* found = findText(child, text)) return found;
    return nullptr;
}

inline void postMouse(irr::IrrlichtDevice& device, irr::EMOUSE_INPUT_EVENT kind,
                      irr::core::position2di place) {
    device.postEventFromUser(fingerEvent(kind, place));
}

/// A finger comes from nowhere and never stands still.
inline void postTap(irr::IrrlichtDevice& device, irr::core::position2di place) {
    const irr::core::position2di aside = place + irr::core::position2di(2, 1);
    postMouse(device, irr::EMIE_LMOUSE_PRESSED_DOWN, place);
    postMouse(device, irr::EMIE_MOUSE_MOVED, aside);
    postMouse(device, irr::EMIE_LMOUSE_LEFT_UP, aside);
}

/// Where to tap, once it can be seen.
using Place = std::function<std::optional<irr::core::position2di>()>;

inline Place placeOf(TestWindow& window, const std::wstring& text) {
    return [&window, text]() -> std::optional<irr::core::position2di> {
        const irr::gui::IGUIElement* element = findText(window.gui.getRootGUIElement(), text);
        if (!element) return {};
        return element->getAbsolutePosition().getCenter();
    };
}

/// Does something on the way to the next tap.
inline Place after(std::function<void()> action, Place next) {
    return [action = std::move(action), next = std::move(next)]() mutable {
        if (action) std::exchange(action, nullptr)();
        return next();
    };
}

/// Taps one place after the other in the frames to come. Closes the window when one doesn't appear.
inline void tapPlacesInDialog(TestWindow& window, std::vector<Place> places) {
    const auto tapNext = [&window, places = std::move(places), next = 0u, frames = 0](irr::u32) mutable {
        if (next == places.size()) return;
        if (++frames > 100) window.device.closeDevice();
        const std::optional<irr::core::position2di> place = places[next]();
        if (!place) return;
        ++next;
        frames = 0;
        postTap(window.device, *place);
    };
    new CallbackInsertGUIElement(&window.gui, ElementOptions{}, {.onPostRender = tapNext});
}

inline void tapInDialog(TestWindow& window, const std::vector<std::wstring>& captions) {
    std::vector<Place> places;
    for (const std::wstring& caption : captions) places.push_back(placeOf(window, caption));
    tapPlacesInDialog(window, std::move(places));
}
