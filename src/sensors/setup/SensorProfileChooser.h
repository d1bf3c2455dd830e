#pragma once

#include <vector>

#include "foundation/Counted.h"
#include "sensors/setup/IConfigOverride.h"

class AggregateGUIElement;
class Context;
class SensorManager;

/// The screen on which the pilot chooses where the flight data comes from: a cell for each sensor profile.
class SensorProfileChooser {
public:
    SensorProfileChooser(Context& context, const SensorManager& sensors);
    ~SensorProfileChooser() { close(); }
    SensorProfileChooser(const SensorProfileChooser&) = delete;
    SensorProfileChooser& operator=(const SensorProfileChooser&) = delete;

    /// True once a profile has written its sensors into the settings and these are stored. False, with
    /// settings that are as before, when the pilot keeps his last ones.
    [[nodiscard]] bool chooseSensorConfigOverride(IniFile& settings);

private:
    struct Cell {
        IConfigOverride& profile;
        AggregateGUIElement* element;
        const irr::gui::IGUIElement* details;  // the button
    };
    struct Layout;

    void open(const IniFile& settings);
    void close();
    void addButtons(const Layout& layout, bool hasLastSettings);
    void addList(const Layout& layout);
    Cell addCell(IConfigOverride& profile, const Layout& layout);

    void processEvent(const irr::SEvent& event);
    void showDetails(const IConfigOverride& profile);
    void chooseTappedCell(IniFile& settings);
    void apply(IConfigOverride& profile, IniFile& settings);

    Context& context_;
    const SensorManager& sensors_;
    bool running_ = false;
    bool hasChosen_ = false;

    // While the screen is shown; all belongs to the window
    irr::gui::IGUIWindow* window_ = nullptr;
    const irr::gui::IGUIElement* useLast_ = nullptr;
    const irr::gui::IGUIElement* help_ = nullptr;
    std::vector<Cell> cells_;

    // A details box that offers a web page
    const irr::gui::IGUIElement* websiteBox_ = nullptr;  // may be gone
    const IConfigOverride* websiteProfile_ = nullptr;
};
