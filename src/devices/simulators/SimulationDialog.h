#pragma once

#include <optional>

#include "foundation/geo/ChartPosition.h"
#include "procedures/search/SearchBoxHandler.h"
#include "shell/LayoutWindow.h"

/// Asks where the aircraft shall be. What was entered stays for the next time, until the screen changes.
class SimulationDialog {
public:
    struct Location {
        ChartPosition position;
        int headingDeg;
        int altitudeMetres;
    };

    explicit SimulationDialog(Context& context) : context_(context), search_(context) {}

    /// Waits for the user. Nothing when there is no new location.
    std::optional<Location> run();

    void OnScreenChanged() { window_.reset(); }

private:
    void initScreenRelated();
    void show();
    void showAltitudeUnit();
    void processEvent(const irr::SEvent& event);
    void start();
    int readNumber(const char* id) const;
    void showError(const wchar_t* text) const;

    Context& context_;
    SearchBoxHandler search_;
    std::optional<LayoutWindow> window_;
    std::wstring altitudeCaption_;  // without the unit
    int altitudeUnit_ = 0;          // in which the altitude was entered
    bool isOpen_ = false;
    std::optional<Location> chosen_;
};
