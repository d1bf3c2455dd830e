#pragma once

#include <algorithm>
#include <iterator>
#include <string>
#include <vector>

#include "support/taps.h"

// What the user can read on the screen.

/// Those that can be seen, in the order of drawing.
template <class Element>
std::vector<Element*> findVisible(irr::gui::IGUIElement& root) {
    std::vector<Element*> found;
    if (!root.isVisible()) return found;
    if (auto* const element = dynamic_cast<Element*>(&root)) found.push_back(element);
    for (irr::gui::IGUIElement* child : root.getChildren())
        std::ranges::copy(findVisible<Element>(*child), std::back_inserter(found));
    return found;
}

/// Whether a label holds the words, wherever its lines are broken.
inline bool isSaidIn(irr::gui::IGUIElement& root, const std::wstring& words) {
    const auto squeeze = [](std::wstring text) {
        std::erase_if(text, [](wchar_t ch) { return ch == L' ' || ch == L'\n'; });
        return text;
    };
    return std::ranges::any_of(findVisible<irr::gui::IGUIStaticText>(root), [&](const auto* label) {
        return squeeze(label->getText()).find(squeeze(words)) != std::wstring::npos;
    });
}

inline std::vector<std::wstring> readRows(const irr::gui::IGUIListBox& list) {
    std::vector<std::wstring> rows;
    for (irr::u32 i = 0; i < list.getItemCount(); ++i) rows.push_back(list.getListItem(i));
    return rows;
}

/// The element with that text in the frontmost window that has one.
inline Place frontmostPlaceOf(TestWindow& window, const std::wstring& text) {
    return [&window, text]() -> std::optional<irr::core::position2di> {
        irr::gui::IGUIElement* found = nullptr;
        for (irr::gui::IGUIElement* child : window.gui.getRootGUIElement()->getChildren())
            if (irr::gui::IGUIElement* const element = findText(child, text)) found = element;
        if (!found) return {};
        return found->getAbsolutePosition().getCenter();
    };
}
