#pragma once

#include <optional>
#include <string>

#include "foundation/text/IniFile.h"
#include "panels/IPanel.h"

/// What a map shows of the chart. The names are the keys in its section of the layout.
struct MapSwitches {
    bool terrainEnable = true;  // and obstacles
    bool lowObstacles = false;
    bool chartElements = true;
    bool descriptions = true;  // labels
    bool privateAirports = false;
    bool heliports = false;
    bool glider = false;
    bool closed = false;
    bool succeedingProcedures = true;
    bool lowIFR = true;
    bool highIFR = false;
    bool airspaces = true;
    bool irrelevant = false;  // airspaces on the user's blacklist
    bool marks = false;
    bool airways = false;
    bool taxiways = true;
    bool highways = true;
    bool railways = true;
    bool water = true;
    bool coastlines = true;
    bool countryborders = true;
    bool pois = true;
    bool cities = true;
    bool peaks = true;

    bool operator==(const MapSwitches&) const = default;
};

/// All that the user sets for one map.
struct MapOptions : MapSwitches {
    /// The raster chart under the elements. The first three are those of IArea::BgType.
    enum class Background { VFR, LowIFR, HighIFR, None, Auto };

    Background bgType = Background::Auto;
    bool drawNose = true;
    int noseLength = 10;         // nautical miles, or kilometres
    int airspacesBelow = 10000;  // feet
    int trafficFilterAlt = 0;    // feet above and below; 0 or less shows all
    float textSize = 1;

    // The most is what places in pixels can still hold. From about 10 on, labels cover the map.
    static constexpr float leastTextSize = 0.1f, mostTextSize = 1000;

    /// What is missing is off or 0, but for cities, peaks and the size of texts.
    static MapOptions read(const IniFile& ini, const std::string& section);
    void write(IniFile& ini, const std::string& section) const;

    /// See IPanelFactory. The style is that of Context::getStyle2D().
    static IniFile::Section getPreset(IPanel::OptimizedSettings preset, int style2D);
    /// Leaves all as it is for IPanel::Default.
    void applyPreset(IPanel::OptimizedSettings preset, int style2D);

    bool operator==(const MapOptions&) const = default;
};

/// How a map is built.
struct MapSetup {
    MapOptions options;
    double symbolSizeFactor = 0.05;
    double ownshipSizeFactor = 0.1;
    float elementAreaThreshold = 10000;  // no elements above this MapView::currentDegAreaOverScreenArea()
    bool transparentChart = false;
    int chartAlpha = 128;  // of a transparent chart
    bool useRenderTargets = true;
    std::optional<unsigned> largestTexture = std::nullopt;  // side in pixels; else the driver's limit
};
