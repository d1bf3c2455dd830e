#pragma once

#include <optional>

#include "procedures/search/SearchBoxHandler.h"

/// Asks which element the details panel shall show: always the destination, or one that the user looks up.
class SelectionWindow {
public:
    struct Choice {
        bool followDestination = true;
        int chosenElementId = noChartElement;  // counts when the destination doesn't
    };

    explicit SelectionWindow(Context& context);
    ~SelectionWindow();
    SelectionWindow(const SelectionWindow&) = delete;
    SelectionWindow& operator=(const SelectionWindow&) = delete;

    void show(bool followDestination, int shownElementId);
    void hide();

    /// The choice, when the event has closed the window with "Ok".
    std::optional<Choice> processEvent(const irr::SEvent& event);

private:
    void setSearchBoxEnabled(bool enabled);
    std::optional<Choice> confirm();

    Context& context_;
    irr::gui::IGUIEnvironment& gui_;
    SearchBoxHandler searchBox_;  // its own: the procedure dialog may open while this window is

    irr::gui::IGUIWindow* window_;  // a child of the user interface's root, and the parent of the others
    irr::gui::IGUICheckBox* destinationCheckBox_;
    SearchBoxHandler::Widgets search_;
    irr::gui::IGUIButton* cancelButton_;
    irr::gui::IGUIButton* okButton_;
};
