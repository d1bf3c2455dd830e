#include "packager/packager.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <set>
#include <sstream>

#include "charts/ChartDatabase.h"
#include "charts/elements/elementFactories.h"
#include "foundation/files/sha2.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "support/TemporaryFolder.h"
#include "terrain/terrainFolder.h"
#include "terrain/tiles/tileFiles.h"

using testing::HasSubstr;

class Packager : public testing::Test {
protected:
    std::string addSource(const std::string& name, const std::string& bytes) const {
        writeBytes(folder.path(name), bytes);
        return folder.path(name);
    }

    /// What the program finds of each element.
    std::vector<IniFile> readChart() const {
        ChartDatabase chart(getElementFactories(), {data + "/ChartData/", folder.path("/")}, 100);
        chart.loadSCIs("Aurilon");
        std::vector<IniFile> elements(chart.getStaticElementCount());
        for (int id = 0; id < std::ssize(elements); ++id) chart.getChartElement(id)->writeToIni(elements[id]);
        return elements;
    }

    int readHeight(const std::string& terrain, ChartPosition place) const {
        const auto heights = std::make_unique<HeightGrid>();
        const double west = std::floor(place.longitude), south = std::floor(place.latitude);
        EXPECT_EQ(readTile(getTilePath(terrain, getLeafId(west, south)), *heights), TileState::Loaded);
        return (*heights)[std::lround((south + 1 - place.latitude) * tileSteps) * tileSide +
                          std::lround((place.longitude - west) * tileSteps)];
    }

    const TemporaryFolder folder;
    const std::string data = folder.path("data");
    std::ostringstream report;
};

TEST_F(Packager, JoinsTablesByTheirHeadingsAndNamesBadLines) {
    makePackages(
        {data,
         {addSource("r.csv", "le_ident,he_ident,airport_ident,surface,length_ft\n09L,27R,AAAA,Turf,2000\n"),
          addSource("f.csv", "airport_ident,type,frequency_mhz\r\nAAAA,TWR,118.275\r\nAAAA,GND,x\r\n"),
          addSource("a.csv",
                    "\"name\",ident,municipality,longitude_deg,latitude_deg,elevation_ft\n"
                    "Off the earth,BBBB,,10,91,0\nCut,CCCC\n\"Here, and there\",AAAA,Town,-70.5,-33.25,")}},
        report);
    for (const char* line : {"f.csv:3: ", "a.csv:2: ", "a.csv:3: "})
        EXPECT_THAT(report.str(), HasSubstr(line));
    const std::vector<IniFile> chart = readChart();
    ASSERT_EQ(chart.size(), 1u);
    for (const auto& [section, key, value] :
         std::vector<std::array<const char*, 3>>{{"", "Name", "Here, and there"},
                                                 {"", "Lat", "-33.25"},
                                                 {"", "Ele", "-6000"},
                                                 {"", "Towered", "1"},
                                                 {"Run0", "Dir", "90"},
                                                 {"Run0", "Type", "GRASS"},
                                                 {"Run0", "Name1", "27R"},
                                                 {"Freq0", "KHZ0", "275"}})
        EXPECT_EQ(chart[0].get(section, key), value) << key;
}

TEST_F(Packager, TellsWhereToLand) {
    const std::string ends = ",0,1,0,1.02,";  // 7297 ft apart
    makePackages(
        {data,
         {addSource("r.csv",
                    "airport_ident,le_ident,he_ident,length_ft,le_latitude_deg,le_longitude_deg,"
                    "he_latitude_deg,he_longitude_deg,le_displaced_threshold_ft,"
                    "he_displaced_threshold_ft\n"
                    "AAAA,09,27,7297" +
                        ends +
                        "1824,912\n"
                        "AAAA,09,27,7297" +
                        ends +
                        "7000,912\n"
                        "AAAA,09,27,2000" +
                        ends +
                        ",\n"
                        "AAAA,11,29,7297,0,1,0,1,100,\n"
                        "AAAA,N75E,,,,,,,,\nAAAA,S30W,,,,,,,,\nAAAA,ENE,,,,,,,,\nAAAA,NEL,,,,,,,,\n"),
          addSource("a.csv", "name,ident,municipality,longitude_deg,latitude_deg\nField,AAAA,,1,0\n")}},
        report);
    const std::vector<IniFile> chart = readChart();
    ASSERT_EQ(chart.size(), 1u);
    for (const auto& [section, key, value] :
         std::vector<std::array<const char*, 3>>{{"Run0", "Long0", "1.005"},
                                                 {"Run0", "Long1", "1.0175"},
                                                 {"Run0", "Dir", "90"},
                                                 {"Run0", "Accuracy", "3"},
                                                 {"Run1", "Long0", "1"},
                                                 {"Run2", "Accuracy", "1"},
                                                 {"Run3", "Long0", ""},
                                                 {"Run3", "Dir", "110"},
                                                 {"Run4", "Dir", "75"},
                                                 {"Run5", "Dir", "210"},
                                                 {"Run6", "Dir", "68"},
                                                 {"Run7", "Dir", "45"}})
        EXPECT_EQ(chart[0].get(section, key), value) << section << ' ' << key;
}

TEST_F(Packager, TurnsArcsTheWayTheyGo) {
    const std::string arc = "V X=00:00:00 N 000:00:00 E\nDB 00:06:00 N 000:00:00 E, 00:00:00 N 000:06:00 W\n";
    makePackages(
        {data,
         {addSource("a.txt", "AC R\r\nAL 500ft GND \nAH FL95\n" + arc + "DP nowhere\nAC D\nV D=-\n" + arc)}},
        report);
    EXPECT_THAT(report.str(), HasSubstr("a.txt:6: "));
    const std::vector<IniFile> chart = readChart();
    ASSERT_EQ(chart.size(), 2u);
    for (const auto& [key, value] : {std::pair{"Class", "RA"},
                                     {"Bot", "500"},
                                     {"mslReferenceBottom", "0"},
                                     {"Top", "9500"},
                                     {"mslReferenceTop", "2"}})
        EXPECT_EQ(chart[0].get("", key), value) << key;
    EXPECT_NEAR(convertStringTo<double>(chart[0].get("18", "Long")), 0.1, 0.002)
        << "three quarters, by the east";
    EXPECT_NEAR(convertStringTo<double>(chart[1].get("9", "Long")), -0.0707, 0.004)
        << "one quarter, by the west";
}

TEST_F(Packager, RefusesPlacesOffTheEarth) {
    const std::string corners = "DP 47:00 N 008:00 E\nDP 47:10 N 008:00 E\nDP 47:00 N 008:10 E\n";
    makePackages({data,
                  {addSource("a.txt", "AC D\n" + corners +
                                          "DP 47:00:00 N 2147483647:12:33 E\nV X=89:00 N 008:00 E\nDC 300\n"
                                          "DB 47:00 N 008:00 E, 47:10 N 008:00 E\n")}},
                 report);
    for (const char* line : {"a.txt:5: ", "a.txt:7: ", "a.txt:8: "})
        EXPECT_THAT(report.str(), HasSubstr(line));
    const std::vector<IniFile> chart = readChart();
    ASSERT_EQ(chart.size(), 1u);
    EXPECT_EQ(chart[0].get("", "VCount"), "3");
}

TEST_F(Packager, EndsAtWhatItCannotRead) {
    for (const std::string& source :
         {folder.path("missing.csv"), addSource("other.csv", "a,b\n"),
          addSource("cut.geojson", "{\"features\": ["), addSource("N47E010.hgt", "short")})
        EXPECT_THAT(
            [&] {
                makePackages({data, {source}}, report);
            },
            testing::ThrowsMessage<std::runtime_error>(HasSubstr(source)));
}

TEST_F(Packager, MakesAMirror) {
    std::string tile(sizeof(HeightGrid), 0);
    tile.replace(2 * (600 * tileSide + 300), 4, std::string("\x11\xEC\x80\x00", 4));  // a peak and a void
    const std::string mast = R"({"features": [{"properties": {"Type": "OBSTRUCTION"}, "geometry": null},
        {"properties": {"Type": "OBSTRUCTION"}, "geometry": {"type": "Point", "coordinates": [1, 2.5]}}]})";
    makePackages({.folder = data,
                  .sources = {addSource("S34W071.hgt", tile), addSource("m.geojson", mast)},
                  .name = "My land",
                  .asMirror = true},
                 report);
    EXPECT_THAT(report.str(), HasSubstr("m.geojson:1: "));
    EXPECT_EQ(readHeight(data + "/My-land-terrain/", {-70.75, -33.5}), 4588);
    EXPECT_EQ(readHeight(data + "/My-land-terrain/", {-70.75 + 1.0 / tileSteps, -33.5}), 4588 / 4);
    EXPECT_THAT(readBytes(data + "/catalogue.json"), HasSubstr(R"("id":"My-land-terrain","kind":"terrain")"));
    EXPECT_THAT(readBytes(data + "/My-land/files.json"),
                HasSubstr(sha512(readBytes(data + "/My-land/Elements.dat"))));
}

TEST_F(Packager, InventsTheSampleLand) {
    makePackages({.folder = data, .sources = {AURILON_SOURCE "/tools/sampleLand"}, .seed = 1}, report);
    EXPECT_THAT(report.str(), testing::Not(HasSubstr("skipped")));
    std::set<std::string> types;
    for (const IniFile& element : readChart()) types.insert(element.get("", "Type"));
    EXPECT_EQ(types.size(), 8u) << "all but marks; ground geometry and places share the empty one";
    const std::string terrain = data + "/Terrain/";
    EXPECT_FALSE(isTerrainDirty(terrain));
    EXPECT_EQ(readHeight(terrain, {10.009, 47.8565}), 640) << "where the sample flight takes off";
    EXPECT_NEAR(readHeight(terrain, {10.2503, 47.9734}), 2850, 60) << "Mount Sample";
    EXPECT_EQ(readHeight(terrain, {9.1, 47.1}), 0);
}
