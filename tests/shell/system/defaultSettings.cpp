/*
 * Pins down the built-in settings, above all the panels of each page. getStandardConfig() returns
 * them as an IniFile whose unnamed section holds the general settings and whose sections "P0" to
 * "P168" describe one panel each. One test checks which sections exist, one checks chosen panels
 * in detail and one counts the panels by page and orientation. The other default texts are parsed
 * first and then checked by a few values.
 */
#include "shell/system/defaultSettings.h"

#include <gmock/gmock.h>

#include <map>
#include <numeric>
#include <set>

#include "foundation/text/strings.h"

using testing::AllOf;
using testing::Contains;
using testing::IsSupersetOf;
using testing::Pair;

TEST(StandardConfig, HasAllSections) {
    const IniFile ini = getStandardConfig();
    const IniFile::Section known{{"major", "3"},
                                 {"D20", "0"},
                                 {"TEMPERATURE", "Celcius"},
                                 {"terrainDetailLevel", "HIGH"},
                                 {"trafficWarningAlitude", "10000"},
                                 {"preLandingReminder", ""},
                                 {"inputColor.A", "255"},
                                 {"inputColor.R", "200"}};
    // A superset is enough here, so settings may be added without changing the test, but those
    // listed must keep key and value.
    EXPECT_THAT(ini.getSection(""), IsSupersetOf(known));
    // The numbers 0 to 168 make 169, and 117 to 125 are left out, which are nine: 169 - 9 = 160
    // panels, and one more for the unnamed section. PanelCount stays at 169, as it covers the gap
    // too.
    EXPECT_EQ(ini.getSections().size(), 1 + 160u);
    EXPECT_EQ(ini.get("", "PanelCount"), "169");
    for (int i = 0; i < 169; ++i)
        EXPECT_EQ(ini.isSectionAvailable("P" + std::to_string(i)), i < 117 || i > 125) << i;
}

TEST(StandardConfig, HasTheKnownPanels) {
    // One panel as expected: its factory by index and name, its page and orientation, its four
    // edges, and one further key that is typical of it.
    struct Row {
        int number;
        const char* factoryIndex;
        const char* factory;
        int page;
        bool portrait;
        double left, top, right, bottom;
        const char* key;
        const char* value;
    };
    const Row rows[] = {
        {0, "3", "3D-Map", 2, false, 0, 0, 1, 1, "pfdVertRatio", "0.325"},
        {1, "2", "2D-Map", 3, false, 0, 0, 1, 1, "mapElementSize", "0.05"},
        {2, "7", "WarningLamp", 2, false, 0, 0, 0.056, 0.0946782, "Type", "DEFAULTSENSORS"},
        {7, "0", "AttitudeIndicator", 5, false, 0.414, 0, 0.707, 0.494667, "Sensor0", "-1"},
        {11, "6", "OneSegmentPanel", 5, false, 0, 0.75309, 0.121, 0.83540, "Type", "SATCOUNT"},
        {20, "9", "Ground/AirSpeedIndicator", 5, false, 0.121, 0, 0.414, 0.494667, "deltaDesc", "20"},
        {44, "16", "SideViewPanel", 6, false, 0, 0.710618, 0.5, 1, "maxDist", "10000000"},
        {54, "0", "AttitudeIndicator", 5, true, 0.565, 0, 1, 0.333, "SensorCount", "1"},
    };
    const IniFile ini = getStandardConfig();
    for (const Row& row : rows) {
        SCOPED_TRACE(row.number);
        const std::string section = "P" + std::to_string(row.number);
        EXPECT_THAT(ini.getSection(section), AllOf(Contains(Pair("FactoryIndex", row.factoryIndex)),
                                                   Contains(Pair("FactoryName", row.factory)),
                                                   Contains(Pair("Page", std::to_string(row.page))),
                                                   Contains(Pair("Portrait", row.portrait ? "1" : "0")),
                                                   Contains(Pair(row.key, row.value))));
        // Edges are compared as numbers, because the same value can be written in several ways:
        // 0.83540 and 0.8354 are equal as doubles but not as text.
        const auto number = [&](const char* key) { return convertStringTo<double>(ini.get(section, key)); };
        EXPECT_EQ(number("ViewPortSX"), row.left);
        EXPECT_EQ(number("ViewPortSY"), row.top);
        EXPECT_EQ(number("ViewPortTX"), row.right);
        EXPECT_EQ(number("ViewPortTY"), row.bottom);
    }
}

TEST(StandardConfig, FillsAllPages) {
    const std::string dials =
        "Altimeter AttitudeIndicator Compass Ground/AirSpeedIndicator TurnCoordinator "
        "VerticalSpeedIndicator ";
    struct Page {
        // Names in sorted order with a space after each, since they are compared with the joined
        // contents of a sorted multiset. "G-Meter" comes before "GlideInfoPanel" because '-' sorts
        // before 'l'.
        std::string panels;  // without the single values and the status in the corner
        int landscapeValues, portraitValues;
        bool hasStatus = true;
    };
    // The index in this array is the page number. Together the pages give 44 named panels, 88
    // single values, 14 lamps and 14 batteries over both orientations, which are the 160 sections
    // counted above.
    const Page pages[] = {
        {"2D-Map 3D-Map ", 0, 0},
        {"2D-Map SideViewPanel ", 10, 12},
        {"3D-Map ", 0, 0},
        {"2D-Map ", 10, 12},
        {"2D-Map 3D-Map SideViewPanel ", 0, 0},
        {dials, 11, 11},
        {"2D-Map 3D-Map G-Meter GlideInfoPanel SideViewPanel ", 10, 12},
        {"CheckListPanel ", 0, 0, false},
        {"Details ", 0, 0, false},
    };
    // What was found for one page in one orientation. A multiset keeps duplicates, so a panel that
    // is there twice is noticed.
    struct Count {
        std::multiset<std::string> panels;
        int values = 0, lamps = 0, batteries = 0;
    };
    std::map<std::string, Count> counts;
    const IniFile ini = getStandardConfig();
    for (const auto& [name, section] : ini.getSections()) {
        // The unnamed section is no panel and has no "Page", for which at() would throw.
        if (name.empty()) continue;
        // The key joins page and orientation: "5/1" is page 5 in portrait.
        Count& count = counts[section.at("Page") + "/" + section.at("Portrait")];
        const std::string& factory = section.at("FactoryName");
        if (factory == "OneSegmentPanel")
            ++count.values;
        else if (factory == "WarningLamp")
            ++count.lamps;
        else if (factory == "BatteryPanel")
            ++count.batteries;
        else
            count.panels.insert(factory + " ");
    }
    // Nine pages in two orientations make 18. This has to be checked before the loop, whose
    // counts[...] would add an empty entry for a missing page.
    EXPECT_EQ(counts.size(), 2 * std::size(pages));
    for (std::size_t i = 0; i < std::size(pages); ++i) {
        for (const bool portrait : {false, true}) {
            SCOPED_TRACE("page " + std::to_string(i) + (portrait ? " portrait" : " landscape"));
            const Count& count = counts[std::to_string(i) + "/" + (portrait ? "1" : "0")];
            const auto& names = count.panels;
            EXPECT_EQ(std::accumulate(names.begin(), names.end(), std::string()), pages[i].panels);
            EXPECT_EQ(count.values, portrait ? pages[i].portraitValues : pages[i].landscapeValues);
            // The flag counts as 1 or 0, so a page with a status must have exactly one lamp and
            // one battery, and the others none.
            EXPECT_EQ(count.lamps, pages[i].hasStatus);
            EXPECT_EQ(count.batteries, pages[i].hasStatus);
        }
    }
}

TEST(DefaultSettings, AreReadAsMeant) {
    // These defaults are plain text, unlike the standard config, so they are read in the same way
    // as a file's contents before single values are checked.
    const auto parse = [](const char* text) {
        IniFile ini;
        ini.setFromString(text);
        return ini;
    };
    // Blanks, brackets and commas must come through as part of one value.
    EXPECT_EQ(getStandardConfig().get("", "font"), "Ubuntu (Regular)");
    EXPECT_EQ(getStandardConfig().get("", "blacklist"),
              "AMA, PROTECT, FIR, O, DO, OTHER, UIR, E, CTA, AOR, AOR-S, MVA, MVA-S, MRVA, ZONE");
    EXPECT_EQ(parse(standardCalibrationINI).getSection("").size(), 6u);
    EXPECT_EQ(parse(standardExtSensorConfigINI).getSection("").size(), 5u);
    EXPECT_EQ(parse(standardHotspotINI).get("", "SSID"), "ssid of your hotspot");
    EXPECT_EQ(parse(standardAircraftsINI).get("A0", "inverseGlideRatio"), "9.35");
}
