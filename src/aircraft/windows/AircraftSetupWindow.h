#pragma once

#include "foundation/Counted.h"
#include "gui/Question.h"

class AircraftManager;
class Context;

/// A small window in which the pilot chooses the current aircraft, and makes, edits and deletes aircraft.
/// Each change counts at once; whether it lasts is up to the owner, who hears of OK and Cancel.
class AircraftSetupWindow {
public:
    AircraftSetupWindow(Context& context, AircraftManager& aircrafts);
    ~AircraftSetupWindow();
    AircraftSetupWindow(const AircraftSetupWindow&) = delete;
    AircraftSetupWindow& operator=(const AircraftSetupWindow&) = delete;

    /// Builds the window anew, for the screen, the language and the aircraft as they are now.
    void initScreenRelated();

    enum class State { Open, Confirmed, Cancelled };
    /// May wait for the user.
    [[nodiscard]] State processEvent(const irr::SEvent& event);

private:
    void fillList();
    State OnButtonClicked(const irr::gui::IGUIElement* button);
    void askToDelete();
    void deleteSelected();
    void editSelected();
    void createAircraft();

    Context& context_;
    irr::gui::IGUIEnvironment& gui_;
    AircraftManager& aircrafts_;

    Counted<irr::gui::IGUIWindow> window_;
    irr::gui::IGUIComboBox* list_ = nullptr;  // in the order of the manager
    irr::gui::IGUIButton* delete_ = nullptr;
    irr::gui::IGUIButton* edit_ = nullptr;
    irr::gui::IGUIButton* new_ = nullptr;
    irr::gui::IGUIButton* cancel_ = nullptr;
    irr::gui::IGUIButton* help_ = nullptr;
    irr::gui::IGUIButton* ok_ = nullptr;
    Question deletion_;
};
