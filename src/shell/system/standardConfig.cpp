#include <cmath>
#include <span>

#include "foundation/text/strings.h"
#include "gui/settings/iniColors.h"
#include "shell/system/defaultSettings.h"
#include "shell/system/generalSettings.h"

namespace {

/// What the pilot doesn't change in General Setup.
constexpr char otherSettings[] = R"(major = 3
minor = 1

units = ft|nm|knots
SensorCount = 1
ForwarderCount = 0
showPopups = 0
orientation = landscape
optimized =
)";

/// A kind of panel: its factory, and what that reads from the section of such a panel. There a missing key
/// means 0 or off.
struct Kind {
    int factoryIndex;
    const char* factoryName;
    const char* settings;
};

constexpr char noSensors[] = "SensorCount = 0\n";
constexpr char oneSensor[] = "SensorCount = 1\nSensor0 = -1\n";

constexpr Kind attitude{0, "AttitudeIndicator", oneSensor};
constexpr Kind turn{1, "TurnCoordinator", R"(SensorCount = 2
Sensor0 = -1
Sensor1 = -1
DrawText? = 1
)"};
constexpr Kind map2D{2, "2D-Map", R"(SensorCount = 2
Sensor0 = -1
Sensor1 = -1
bgType = auto
drawNose = 1
noseLength = 10
trafficFilterAlt = 0
textSize = 1

terrainEnable = 1
lowObstacles = 0
chartElements = 1
descriptions = 1
marks = 0
succeedingProcedures = 1

privateAirports = 0
heliports = 0
glider = 0
closed = 0
taxiways = 1

airspaces = 1
airspacesBelow = 10000
irrelevant = 0
airways = 0
lowIFR = 1
highIFR = 0

highways = 1
railways = 1
water = 1
coastlines = 0
countryborders = 1
pois = 1
cities = 1
peaks = 1

mapElementSize = 0.05
maxElementDrawArea = 10000
planeSize = 0.09
useRTT = 1
)"};
constexpr Kind map3D{3, "3D-Map", R"(SensorCount = 0
Sight = 25000
useSkyBox = 1

pfdSize = 0.142857143
pfdVertRatio = 0.325
renderSpeedBar = 1
speedRange = 40
renderAltBar = 1
altRange = 400
renderVSpeedBar = 1
vSpeedRange = 400
renderTrackBar = 1
trackRange = 40
renderBank = 1
renderTrueMagHeading = 0
renderTrueAirspeed = 1

terrain = 1
lowObstacles = 0
privateAirports = 0
heliports = 0
glider = 0
closed = 0
airspaces = 1
airspacesBelow = 17000
lowIFR = 1
highIFR = 0
standAlone = 0
cities = 1
)"};
constexpr Kind altimeter{4, "Altimeter", oneSensor};
constexpr Kind compass{5, "Compass", oneSensor};
constexpr Kind oneSegment{6, "OneSegmentPanel", R"(SensorCount = 0
Font = Roboto
Color.R = 0
Color.G = 0
Color.B = 128
)"};
constexpr Kind warningLamp{7, "WarningLamp", "SensorCount = 0\nType = DEFAULTSENSORS\n"};
constexpr Kind verticalSpeed{8, "VerticalSpeedIndicator", oneSensor};
constexpr Kind speed{9, "Ground/AirSpeedIndicator", "SensorCount = 0\ndeltaDesc = 20\nspeedFallOff = 1.0\n"};
constexpr Kind gMeter{11, "G-Meter", noSensors};
constexpr Kind battery{12, "BatteryPanel", noSensors};
constexpr Kind checklist{13, "CheckListPanel", noSensors};
constexpr Kind details{15, "Details", noSensors};
constexpr Kind sideView{16, "SideViewPanel", "SensorCount = 0\nmaxDist = 10000000\n"};
constexpr Kind glideInfo{17, "GlideInfoPanel", R"(SensorCount = 0
Color.R = 0
Color.G = 0
Color.B = 128
)"};

enum Orientation { Landscape, Portrait };

/// Fractions of the screen.
struct Area {
    double left, top, right, bottom;
};
constexpr Area wholeScreen{0, 0, 1, 1};

// The upper left corner of nearly every page: is all well with the sensors and the battery?
constexpr Area lampArea[] = {{0, 0, 0.056, 0.0946782}, {0, 0, 0.1, 0.06}};
constexpr Area batteryArea[] = {{0.058, 0, 0.14, 0.0946782}, {0.1, 0, 0.225, 0.06}};

/// Writes panels into the sections "P0", "P1" and so on. A later one lies over an earlier one.
class PanelWriter {
public:
    explicit PanelWriter(IniFile& ini) : ini_(ini) {}

    void add(Orientation orientation, int page, const Kind& kind, Area area, const char* type = nullptr) {
        const std::string section = "P" + std::to_string(count_++);
        ini_.setFromString("[" + section + "]\n" + kind.settings);
        const auto set = [&](const char* key, const std::string& value) { ini_.set(section, key, value); };
        set("FactoryIndex", std::to_string(kind.factoryIndex));
        set("FactoryName", kind.factoryName);
        set("Page", std::to_string(page));
        set("Portrait", orientation == Portrait ? "1" : "0");
        set("ViewPortSX", convertToString(area.left));
        set("ViewPortSY", convertToString(area.top));
        set("ViewPortTX", convertToString(area.right));
        set("ViewPortTY", convertToString(area.bottom));
        if (type) set("Type", type);
    }

    void addStatus(Orientation orientation, int page) {
        add(orientation, page, warningLamp, lampArea[orientation]);
        add(orientation, page, battery, batteryArea[orientation]);
    }

    /// Shares the area among values, from left to right.
    void addRow(Orientation orientation, int page, Area area, std::span<const char* const> types) {
        const double width = (area.right - area.left) / static_cast<double>(types.size());
        for (std::size_t i = 0; i < types.size(); ++i) {
            const double left = area.left + width * static_cast<double>(i);
            add(orientation, page, oneSegment, {round(left), area.top, round(left + width), area.bottom},
                types[i]);
        }
    }

    /// Shares the area among values, from the bottom up.
    void addColumn(Orientation orientation, int page, Area area, std::span<const char* const> types) {
        const double height = (area.bottom - area.top) / static_cast<double>(types.size());
        for (std::size_t i = 0; i < types.size(); ++i) {
            const double bottom = area.bottom - height * static_cast<double>(i);
            add(orientation, page, oneSegment, {area.left, round(bottom - height), area.right, round(bottom)},
                types[i]);
        }
    }

    /// Leaves numbers unused.
    void skipTo(int number) { count_ = number; }

    int getCount() const { return count_; }

private:
    static double round(double fraction) { return std::round(fraction * 1e5) / 1e5; }

    IniFile& ini_;
    int count_ = 0;
};

// What the single values show, on maps and beside the instruments.
constexpr const char* landscapeRow[] = {"GROUNDSPEED", "ALTITUDE", "ALTITUDE_AGL", "HEADING", "BEARING",
                                        "NEXTWPT",     "DISTANCE", "ETE",          "ETA",     "UTC"};
constexpr const char* portraitRow[] = {"NEXTWPT", "BEARING", "DISTANCE", "ETE", "ETA"};
constexpr const char* portraitColumn[] = {
    "SATCOUNT", "UTC", "PRESSURE_ALTITUDE_INSIDE", "ALTITUDE_AGL", "ALTITUDE", "GROUNDSPEED", "HEADING"};
constexpr const char* instrumentColumn[] = {"PRESSURE_ALTITUDE_INSIDE",
                                            "ALTITUDE_AGL",
                                            "SATCOUNT",
                                            "UTC",
                                            "GROUNDSPEED",
                                            "ETA",
                                            "ETE",
                                            "DISTANCE",
                                            "HEADING",
                                            "BEARING",
                                            "NEXTWPT"};
constexpr const char* longColumn[] = {"SATCOUNT",     "UTC",      "PRESSURE_ALTITUDE_INSIDE",
                                      "ALTITUDE_AGL", "ALTITUDE", "GROUNDSPEED",
                                      "ETA",          "ETE",      "DISTANCE",
                                      "HEADING",      "BEARING",  "NEXTWPT"};

void addMapValues(PanelWriter& panels, Orientation orientation, int page) {
    if (orientation == Landscape) {
        panels.addRow(Landscape, page, {0.1667, 0, 1, 0.0946782}, landscapeRow);
    } else {
        panels.addRow(Portrait, page, {0.225, 0, 1, 0.06}, portraitRow);
        panels.addColumn(Portrait, page, {0, 0.06, 0.155, 0.48}, portraitColumn);
    }
}

/// Page 5: the six basic instruments with a column of values beside them.
void addInstruments(PanelWriter& panels, Orientation orientation) {
    const auto add = [&](const Kind& kind, Area landscape, Area portrait) {
        panels.add(orientation, 5, kind, orientation == Landscape ? landscape : portrait);
    };
    add(altimeter, {0.707, 0, 1, 0.494667}, {0.13, 0.333, 0.565, 0.667});
    add(attitude, {0.414, 0, 0.707, 0.494667}, {0.565, 0, 1, 0.333});
    add(compass, {0.414, 0.494667, 0.707, 1}, {0.13, 0.667, 0.565, 1});
    panels.addColumn(orientation, 5,
                     orientation == Landscape ? Area{0, 0.0946782, 0.121, 1} : Area{0, 0.06, 0.13, 1},
                     instrumentColumn);
    add(speed, {0.121, 0, 0.414, 0.494667}, {0.13, 0, 0.565, 0.333});
    add(turn, {0.121, 0.494667, 0.414, 1}, {0.565, 0.333, 1, 0.667});
    add(verticalSpeed, {0.707, 0.494667, 1, 1}, {0.565, 0.667, 1, 1});
    panels.addStatus(orientation, 5);
}

/// The order gives each panel the number that it has in the configurations in use.
void addPanels(PanelWriter& panels) {
    panels.add(Landscape, 2, map3D, wholeScreen);
    panels.add(Landscape, 3, map2D, wholeScreen);
    panels.addStatus(Landscape, 2);
    panels.addStatus(Landscape, 3);

    addInstruments(panels, Landscape);

    panels.add(Portrait, 2, map3D, wholeScreen);
    panels.addStatus(Portrait, 2);

    panels.add(Landscape, 6, map2D, {0.5, 0, 1, 1});
    addMapValues(panels, Landscape, 6);
    panels.addStatus(Landscape, 6);
    panels.add(Landscape, 6, gMeter, {0, 0.0946782, 0.1667, 0.402648});
    panels.add(Landscape, 6, glideInfo, {0.1667, 0.0946782, 0.5, 0.402648});
    panels.add(Landscape, 6, map3D, {0, 0.402648, 0.5, 0.710618});
    panels.add(Landscape, 6, sideView, {0, 0.710618, 0.5, 1});

    panels.add(Landscape, 0, map3D, {0, 0, 0.5, 1});
    panels.add(Landscape, 0, map2D, {0.5, 0, 1, 1});
    panels.addStatus(Landscape, 0);
    panels.add(Portrait, 0, map3D, {0, 0, 1, 0.5});
    panels.add(Portrait, 0, map2D, {0, 0.5, 1, 1});
    panels.addStatus(Portrait, 0);

    addInstruments(panels, Portrait);

    addMapValues(panels, Landscape, 3);

    panels.add(Landscape, 1, map2D, {0, 0, 1, 0.78});
    panels.add(Landscape, 1, sideView, {0, 0.78, 1, 1});
    addMapValues(panels, Landscape, 1);
    panels.addStatus(Landscape, 1);
    panels.add(Portrait, 1, map2D, {0, 0, 1, 0.8});
    panels.add(Portrait, 1, sideView, {0, 0.8, 1, 1});
    addMapValues(panels, Portrait, 1);
    panels.addStatus(Portrait, 1);

    panels.add(Landscape, 4, map3D, {0, 0, 0.5, 0.781});
    panels.add(Landscape, 4, map2D, {0.5, 0, 1, 0.781});
    panels.add(Landscape, 4, sideView, {0, 0.781, 1, 1});
    panels.addStatus(Landscape, 4);
    panels.skipTo(126);
    panels.add(Portrait, 4, map3D, {0, 0, 1, 0.4125});
    panels.add(Portrait, 4, map2D, {0, 0.4125, 1, 0.825});
    panels.add(Portrait, 4, sideView, {0, 0.825, 1, 1});
    panels.addStatus(Portrait, 4);

    for (const Orientation orientation : {Landscape, Portrait}) {
        panels.add(orientation, 7, checklist, wholeScreen);
        panels.add(orientation, 8, details, wholeScreen);
    }

    panels.add(Portrait, 3, map2D, wholeScreen);
    addMapValues(panels, Portrait, 3);
    panels.addStatus(Portrait, 3);

    panels.add(Portrait, 6, map3D, {0.13, 0, 1, 0.18});
    panels.add(Portrait, 6, gMeter, {0.13, 0.18, 0.38, 0.34});
    panels.add(Portrait, 6, glideInfo, {0.38, 0.18, 1, 0.34});
    panels.add(Portrait, 6, sideView, {0.13, 0.34, 1, 0.5});
    panels.add(Portrait, 6, map2D, {0.13, 0.5, 1, 1});
    panels.addColumn(Portrait, 6, {0, 0.06, 0.13, 1}, longColumn);
    panels.addStatus(Portrait, 6);
}

std::string getVersion(const IniFile& settings) {
    const auto read = [&](const char* key) { return convertToString(settings.getInt("", key)); };
    return read("major") + "." + read("minor");
}

}  // namespace

std::string getSettingsVersion() {
    IniFile settings;
    settings.setFromString(otherSettings);
    return getVersion(settings);
}

bool isWholeConfig(const IniFile& settings) {
    constexpr int unusedNumbers = 9;  // of the standard panels, and so of those that were made of them
    const int count = settings.getInt("", "PanelCount");
    int missing = 0;
    for (int i = 0; i < count && missing <= unusedNumbers; ++i)
        missing += !settings.isSectionAvailable("P" + std::to_string(i));
    return missing <= unusedNumbers && settings.isAvailable("", "major");
}

bool isCurrent(const IniFile& settings) { return getVersion(settings) == getSettingsVersion(); }

IniFile getStandardConfig() {
    IniFile ini;
    ini.setFromString(otherSettings);
    for (GeneralSetting& setting : getGeneralSettings()) {
        if (!setting.delivered) continue;
        setting.byDefault = *setting.delivered;
        if (setting.type == IniEntry::COLOR_RGBA)
            writeMissingComponents(ini, "", setting);
        else
            ini.set("", setting.key, setting.byDefault);
    }
    constexpr int sensorDataKinds = 21;
    for (int i = 0; i < sensorDataKinds; ++i) ini.set("", "D" + std::to_string(i), "0");
    PanelWriter panels(ini);
    addPanels(panels);
    ini.set("", "PanelCount", std::to_string(panels.getCount()));
    return ini;
}
