/*
 * Turns map options into ini keys and back, and applies presets to them. One table describes the
 * switches, and reading, writing and presets all go through it, so a new switch needs one line
 * there. Background, nose, altitudes and text size are handled by hand in both read() and write(),
 * which must be kept in step. A preset is first made as a section of keys and then applied from
 * it.
 */
#include "map2d/MapOptions.h"

#include <algorithm>

#include "charts/IChartElementRenderer.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "panels/PresetSwitch.h"

namespace {

// Each line has the ini key, the member, its value in each of the four presets, and for some the
// text that is assumed when the key is missing: cities and peaks are then on.
constexpr PresetSwitch<MapSwitches> switches[] = {
    {"terrainEnable", &MapSwitches::terrainEnable, {1, 1, 1, 1}},
    {"lowObstacles", &MapSwitches::lowObstacles, {0, 0, 0, 0}},
    {"chartElements", &MapSwitches::chartElements, {1, 1, 1, 1}},
    {"descriptions", &MapSwitches::descriptions, {1, 1, 1, 1}},
    {"privateAirports", &MapSwitches::privateAirports, {1, 0, 0, 0}},
    {"heliports", &MapSwitches::heliports, {0, 0, 0, 0}},
    {"glider", &MapSwitches::glider, {1, 0, 0, 0}},
    {"closed", &MapSwitches::closed, {0, 0, 0, 0}},
    {"succeedingProcedures", &MapSwitches::succeedingProcedures, {1, 1, 1, 1}},
    {"lowIFR", &MapSwitches::lowIFR, {0, 0, 1, 0}},
    {"highIFR", &MapSwitches::highIFR, {0, 0, 0, 1}},
    {"airspaces", &MapSwitches::airspaces, {1, 1, 0, 0}},
    {"irrelevant", &MapSwitches::irrelevant, {0, 0, 0, 0}},
    {"marks", &MapSwitches::marks, {0, 0, 0, 0}},
    {"airways", &MapSwitches::airways, {0, 0, 1, 1}},
    {"taxiways", &MapSwitches::taxiways, {1, 1, 1, 1}},
    {"highways", &MapSwitches::highways, {1, 1, 0, 0}},
    {"railways", &MapSwitches::railways, {1, 1, 0, 0}},
    {"water", &MapSwitches::water, {1, 1, 0, 0}},
    {"coastlines", &MapSwitches::coastlines, {0, 0, 0, 0}},
    {"countryborders", &MapSwitches::countryborders, {1, 1, 1, 1}},
    {"pois", &MapSwitches::pois, {1, 1, 0, 0}},
    {"cities", &MapSwitches::cities, {1, 1, 0, 0}, "1"},
    {"peaks", &MapSwitches::peaks, {1, 1, 0, 0}, "1"},
};

// Indexed by the value of Background in write(), so the order must be that of the enum.
constexpr const char* backgroundWords[] = {"vfr", "low ifr", "high ifr", "none", "auto"};

// Understands "ifr" and "ifrh" too, which write() never produces. An unknown or empty word gives
// VFR.
MapOptions::Background toBackground(const std::string& word) {
    using enum MapOptions::Background;
    if (word == "low ifr" || word == "ifr") return LowIFR;
    if (word == "high ifr" || word == "ifrh") return HighIFR;
    if (word == "none") return None;
    return word == "auto" ? Auto : VFR;
}

/// From here on a text size is one in per cent: whoever typed 100 meant no hundred times the size.
constexpr float fewestPercents = 50;

float readTextSize(const std::string& text) {
    // 1.5 stays 1.5, and 150 becomes 1.5 as well. 49 is still taken as a factor and so is cut down
    // to mostTextSize.
    const auto number = convertStringTo<float>(text);
    return std::clamp(number < fewestPercents ? number : number / 100, MapOptions::leastTextSize,
                      MapOptions::mostTextSize);
}

std::string writeTextSize(float size) {
    // Written in per cent, which readTextSize() turns back: 1.25 becomes 125, and that is read as
    // 1.25.
    return convertToString<double>(size < fewestPercents ? size : size * 100);
}

}  // namespace

IniFile::Section MapOptions::getPreset(IPanel::OptimizedSettings preset, int style2D) {
    IniFile::Section keys = getPresetKeys(switches, preset);
    // A preset without keys must stay empty, or applying it would change the background although
    // it asks for nothing.
    if (!keys.empty() && style2D == IChartElementRenderer::LightOverTiles) keys["bgType"] = "auto";
    return keys;
}

void MapOptions::applyPreset(IPanel::OptimizedSettings preset, int style2D) {
    const IniFile::Section keys = getPreset(preset, style2D);
    applyPresetKeys<MapSwitches>(switches, keys, *this);
    // Without this key the background stays as it was; the presets in the table do not name one.
    if (const auto background = keys.find("bgType"); background != keys.end())
        bgType = toBackground(background->second);
}

MapOptions MapOptions::read(const IniFile& ini, const std::string& section) {
    MapOptions options;
    for (const auto& each : switches)
        options.*each.value = convertStringTo<int>(ini.get(section, each.key, each.whenMissing)) != 0;
    options.bgType = toBackground(ini.get(section, "bgType"));
    options.drawNose = ini.getFlag(section, "drawNose");
    options.noseLength = ini.getInt(section, "noseLength");
    options.airspacesBelow = ini.getInt(section, "airspacesBelow");
    options.trafficFilterAlt = ini.getInt(section, "trafficFilterAlt");
    options.textSize = readTextSize(ini.get(section, "textSize", "1.0"));
    return options;
}

void MapOptions::write(IniFile& ini, const std::string& section) const {
    const auto number = [&](const char* key, int value) { ini.set(section, key, convertToString(value)); };
    // The switches go through int, so they are written as 1 or 0, which read() expects as numbers.
    for (const auto& each : switches) number(each.key, this->*each.value);
    ini.set(section, "bgType", backgroundWords[static_cast<int>(bgType)]);
    number("drawNose", drawNose);
    number("noseLength", noseLength);
    number("airspacesBelow", airspacesBelow);
    number("trafficFilterAlt", trafficFilterAlt);
    ini.set(section, "textSize", writeTextSize(textSize));
}
