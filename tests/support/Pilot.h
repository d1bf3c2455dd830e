#pragma once

#include "support/RunningProgram.h"
#include "support/reading.h"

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

    Place at(const std::wstring& text) { return frontmostPlaceOf(window, text); }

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

    template <class Element>
    std::vector<Element*> findAll(irr::gui::IGUIElement* root = nullptr) {
        return findVisible<Element>(root ? *root : *window.gui.getRootGUIElement());
    }
    bool isSaid(const std::wstring& words) { return isSaidIn(*window.gui.getRootGUIElement(), words); }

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
