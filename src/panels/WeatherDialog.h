#pragma once

#include <optional>
#include <string>
#include <vector>

#include "shell/LayoutWindow.h"
#include "weather/stations.h"

class CHyperTextElement;

/// Fills the screen with the weather of airports that the pilot types, or of those along the flight plan. It
/// doesn't wait: the main loop goes on behind it.
class WeatherDialog {
public:
    explicit WeatherDialog(Context& context) : context_(context) {}

    /// Hides the menu until the dialog is closed.
    void OnShowWeatherDialog();
    void processEvent(const irr::SEvent& event);
    /// With null when the reports have been filed.
    void OnRequestEnded(const char* error);

    /// Closes the dialog and forgets what was typed.
    void OnScreenChanged();
    void OnFontDelete();

private:
    void initScreenRelated();
    void close();

    void searchAirports();
    void searchFlightPlan();
    double readCorridorMetres() const;
    /// Tells the pilot so, too.
    bool isBusy() const;
    void handleRequestedIndices();

    void calcHTI();
    std::string calcStationsHTI() const;
    void tell(const std::wstring& message) const;

    Context& context_;
    std::optional<LayoutWindow> layout_;  // made when it is first needed on a screen
    CHyperTextElement* page_ = nullptr;   // the window's
    std::vector<WeatherStation> shownStations_;
};
