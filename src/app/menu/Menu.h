#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/menu/AltimeterWindow.h"
#include "app/menu/FlightPlanWindow.h"
#include "app/menu/ForwardingWindow.h"
#include "app/menu/PlaybackWindow.h"
#include "app/menu/PopUpMenu.h"
#include "gui/Question.h"
#include "shell/IMenu.h"

class Context;

/// The main menu: buttons at the lower edge of the screen, on high screens at the upper one, too, and what
/// pops up when they are tapped. The keys F1 to F10 press them.
class Menu : public IMenu {
public:
    /// Coloured buttons are told apart sooner.
    Menu(Context& context, bool coloredButtons);
    ~Menu() override;

    void render() override;
    bool processEvent(const irr::SEvent& event) override;

    void setVisible(bool visible) override { bar_->setVisible(visible); }
    void hideMenuWindows() override;
    void showAltimeterSettings() override;
    void showPlaybackGUI() override;
    void OnProcedureChanged() override { flightPlan_.OnProcedureChanged(); }
    void OnSensorChanged() override;

private:
    using Action = std::function<void()>;

    /// Places of the buttons: the number of the function key less one.
    enum Position {
        PreviousPage = 0,
        NextPage = 1,
        Procedure = 2,
        Plan = 3,
        Altimeter = 4,
        Weather = 5,
        Sensors = 6,
        Calibration = 7,
        Data = 8,
        SetUp = 9,
        PositionCount = 10
    };

    struct Button {
        irr::gui::IGUIButton* element;
        Action action;
    };

    irr::core::recti getPlace(Position position) const;
    irr::gui::IGUIButton& addButton(Position position, const wchar_t* caption, const char* style,
                                    Action action);
    /// The page that the button turns to, in small.
    void addPagePicture(irr::gui::IGUIButton& button, const wchar_t* arrow, int offset);
    void renderInMenuPreview(const irr::core::recti& area, int offset) const;

    Action findAction(const irr::SEvent& event);
    /// Buttons and keys do nothing until it returns.
    void run(const Action& action);
    bool isReachable(const irr::gui::IGUIElement& button) const;
    void dimUnreachable() const;

    /// For a window that is about to open.
    void clearScreen();
    void chooseProcedure();
    void openFlightPlan();
    void openWeather();
    void chooseSensors();
    void openData();
    void openSetUp();
    void editPanels();
    void openLanguages();
    void openSettingsProfiles();
    void askForRating();
    void openHelp();
    void calibrate();

    Context& context_;
    const Counted<irr::gui::IGUIElement> bar_;  // holds the buttons
    std::vector<Button> buttons_;
    irr::gui::IGUIButton* calibration_;
    const irr::gui::IGUIButton* lastPressed_ = nullptr;  // its key closes what it has popped up

    PopUpMenu popUp_;
    AltimeterWindow altimeter_;
    PlaybackWindow playback_{context_};
    ForwardingWindow forwarding_{context_};
    FlightPlanWindow flightPlan_{context_};
    Question question_;
    bool busy_ = false;  // with an action, which may wait for the user
};
