#pragma once

#include "support/RunningProgram.h"

/// The whole program with a user who goes through the menu "Data" and fills in forms.
class Pilot : public RunningProgram {
protected:
    /// Returns when all dialogs that wait have been closed by the taps given.
    void openData(const std::wstring& row, std::vector<Place> taps = {}) {
        type(irr::KEY_F9);
        tapAndAnswer(row, std::move(taps));
    }

    /// Taps a button whose dialog waits, and then the places in that.
    void tapAndAnswer(const std::wstring& caption, std::vector<Place> taps) {
        frame();
        const irr::gui::IGUIElement* const button = findText(caption);
        ASSERT_TRUE(button) << std::string(caption.begin(), caption.end());
        tapPlacesInDialog(window, std::move(taps));
        tap(button);
        ASSERT_TRUE(window.device.run()) << "a place has not appeared";
    }

    /// The frontmost element with that text.
    Place at(const std::wstring& text) {
        return [this, text]() -> std::optional<irr::core::position2di> {
            irr::gui::IGUIElement* found = nullptr;
            for (irr::gui::IGUIElement* child : window.gui.getRootGUIElement()->getChildren())
                if (irr::gui::IGUIElement* const element = ::findText(child, text)) found = element;
            if (!found) return {};
            return found->getAbsolutePosition().getCenter();
        };
    }

    /// The place of a button, as soon as the message can be seen.
    Place answering(const std::wstring& message, const std::wstring& button = L"OK") {
        return [this, message, button] { return isSaid(message) ? at(button)() : std::nullopt; };
    }

    /// Answers a question for a text.
    Place entering(const std::wstring& question, const std::wstring& text) {
        return [this, question, text]() -> std::optional<irr::core::position2di> {
            if (!isSaid(question)) return {};
            window.gui.getFocus()->setText(text.c_str());
            return at(L"OK")();
        };
    }

    /// Those that can be seen, in the order of drawing.
    template <class Element>
    std::vector<Element*> findAll(irr::gui::IGUIElement* root = nullptr) {
        if (!root) root = window.gui.getRootGUIElement();
        std::vector<Element*> found;
        if (!root->isVisible()) return found;
        if (auto* const element = dynamic_cast<Element*>(root)) found.push_back(element);
        for (irr::gui::IGUIElement* child : root->getChildren())
            std::ranges::copy(findAll<Element>(child), std::back_inserter(found));
        return found;
    }

    /// Whether a label holds the words, wherever its lines are broken.
    bool isSaid(const std::wstring& words) {
        const auto squeeze = [](std::wstring text) {
            std::erase_if(text, [](wchar_t ch) { return ch == L' ' || ch == L'\n'; });
            return text;
        };
        return std::ranges::any_of(findAll<irr::gui::IGUIStaticText>(), [&](const auto* label) {
            return squeeze(label->getText()).find(squeeze(words)) != std::wstring::npos;
        });
    }

    /// Opens the list of a combo box and taps a row.
    void choose(const irr::gui::IGUIElement* box, int row) {
        tap(box);
        frame();
        tap(box->getAbsolutePosition().getCenter() +
            irr::core::position2di(0, (row + 1) * box->getAbsolutePosition().getHeight()));
    }

    /// Turns the screen upright and waits until the program has followed.
    void rotate() {
        window.resize({480, 800});
        while (window.device.run() && !context.isPortrait()) runFrame(context);
        frame();
    }
};
