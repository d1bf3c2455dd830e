#pragma once

#include <string>

#include "foundation/text/IniFile.h"
#include "panels/IPanel.h"

/// What the 3D view shows of the chart. The names are the keys in its section of the layout.
struct ViewSwitches {
    bool terrain = true;  // and obstacles
    bool lowObstacles = false;
    bool privateAirports = false;
    bool heliports = false;
    bool glider = false;
    bool closed = false;
    bool lowIFR = true;
    bool highIFR = false;
    bool standAlone = false;  // fixes that no airway uses

    /// See IPanelFactory.
    static IniFile::Section getPreset(IPanel::OptimizedSettings preset);
    /// Leaves them as they are for IPanel::Default.
    void applyPreset(IPanel::OptimizedSettings preset);

    bool operator==(const ViewSwitches&) const = default;
};

/// What the user sets in the view's own options window.
struct ViewOptions : ViewSwitches {
    bool renderTrueMagHeading = false;
    bool renderTrueAirspeed = true;

    void write(IniFile& ini, const std::string& section) const;

    bool operator==(const ViewOptions&) const = default;
};

/// How a 3D view is built.
struct ViewSetup {
    ViewOptions options;

    bool useSkyBox = false;
    bool renderSpeedBar = true;
    bool renderAltBar = true;
    bool renderVSpeedBar = true;
    bool renderTrackBar = true;
    bool renderBank = true;
    double pfdVertRatio = 0.3;  // width / height of the upright bars
    // What the bars span, in the units that they show. The scale of the vertical speed is fixed.
    int speedRange = 40;
    int altRange = 400;
    int vSpeedRange = 400;
    int trackRange = 40;

    double viewRange = 25000;  // metres
    float modelSize = 20;      // wing span of the own aircraft, in metres
    double barWidthFraction = 0.142857143;
    irr::video::SColor backgroundColor = 0xff000000;
    irr::video::SColor foregroundColor = 0xffffffff;
    irr::video::SColor pfdColor = 0xff808080;

    /// What is missing is off or 0.
    static ViewSetup read(const IniFile& ini, const std::string& section);
};
