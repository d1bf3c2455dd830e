/*
 * Feeds small airport tables, airspace files, GeoJSON and height tiles to makePackages and checks
 * what the program finds in the result. A test writes its sources into a temporary folder, has
 * them packed into data, and reads back through the chart database, the tile reader or the
 * catalogue, so that the packer and the readers have to agree. Bad entries must show in the report
 * with their file and line, while a source that is unusable as a whole ends the run with an
 * exception.
 */
#include "packager/packager.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <map>
#include <set>
#include <sstream>

#include "charts/ChartDatabase.h"
#include "charts/elements/AirportElement.h"
#include "charts/elements/GroundGeometryElement.h"
#include "charts/elements/elementFactories.h"
#include "charts/frequencyText.h"
#include "foundation/files/sha2.h"
#include "foundation/math/isInsidePolygon.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "renderers/airport/airportTexts.h"
#include "support/TemporaryFolder.h"
#include "terrain/terrainFolder.h"
#include "terrain/tiles/tileFiles.h"
#include "updates/packages/Package.h"

using testing::HasSubstr;

// Keeps the added sources and the packages made from them in one temporary folder. Members are
// built in the order of their declaration, so folder has to stay above data, whose path comes from
// it.
class Packager : public testing::Test {
protected:
    std::string addSource(const std::string& name, const std::string& bytes) const {
        writeBytes(folder.path(name), bytes);
        return folder.path(name);
    }

    std::unique_ptr<ChartDatabase> openChart() const {
        auto chart = std::make_unique<ChartDatabase>(
            getElementFactories(), ChartDatabase::Folders{data + "/ChartData/", folder.path("/")}, 100);
        chart->loadSCIs("Aurilon");
        return chart;
    }

    /// What the program finds of each element.
    std::vector<IniFile> readChart() const {
        // The chart stays open until its elements are written out, as they are reached through it.
        // Tests compare elements[i] with the i-th entry of their sources, which relies on ids that
        // follow that order.
        const auto opened = openChart();
        ChartDatabase& chart = *opened;
        std::vector<IniFile> elements(chart.getStaticElementCount());
        for (int id = 0; id < std::ssize(elements); ++id) chart.getChartElement(id)->writeToIni(elements[id]);
        return elements;
    }

    // Finds the tile by the south-west corner of the place, and the sample by its distance from
    // the tile's north-west corner. For -70.75, -33.5 that is the tile of -71, -34 with row 600
    // and column 300. A place on a whole degree of longitude is read from the tile east of it, in
    // column 0. The grid takes 2.9 million bytes, which is much for a stack, hence the heap.
    int readHeight(const std::string& terrain, ChartPosition place) const {
        const auto heights = std::make_unique<HeightGrid>();
        const double west = std::floor(place.longitude), south = std::floor(place.latitude);
        EXPECT_EQ(readTile(getTilePath(terrain, getLeafId(west, south)), *heights), TileState::Loaded);
        return (*heights)[std::lround((south + 1 - place.latitude) * tileSteps) * tileSide +
                          std::lround((place.longitude - west) * tileSteps)];
    }

    /// In a source three times as fine as the program's own tiles.
    static void setHeight(std::string& tile, int row, int column, int height) {
        // A height takes two bytes, the high one first, and rows follow each other from the north.
        // So 4588 is stored as 0x11 0xEC, and the void -32768 as 0x80 0x00.
        const std::size_t place = std::size_t{2} * (row * fineSide + column);
        tile[place] = static_cast<char>(height >> 8);
        tile[place + 1] = static_cast<char>(height);
    }
    static constexpr int fineSide = 3 * tileSteps + 1;

    const TemporaryFolder folder;
    const std::string data = folder.path("data");
    std::ostringstream report;
};

// The columns stand in an unusual order and the airports come last, so columns must be found by
// their headings and rows joined by airport_ident. The bad rows are a frequency that is no number,
// a latitude of 91 and a row that ends after two fields. The good airport has to arrive in spite
// of them.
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
    // Turf becomes GRASS, 09L gives the direction 90, 118.275 MHz leaves 275 as its kHz part, and
    // the TWR row makes the field towered. An empty elevation becomes -6000, since 0 would be a
    // real height.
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
    // The ends lie 0.02 degrees apart on the equator, so a displaced threshold of 1824 ft is a
    // quarter of the way and one of 912 ft an eighth.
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
                        "AAAA,N75E,,,,,,,,\nAAAA,S30W,,,,,,,,\nAAAA,ENE,,,,,,,,\nAAAA,NEL,,,,,,,,\n"
                        "AAAA,6L,-,,,,,,,\nAAAA,161,341,,,,,,,\n"),
          addSource("a.csv", "name,ident,municipality,longitude_deg,latitude_deg\nField,AAAA,,1,0\n")}},
        report);
    const std::vector<IniFile> chart = readChart();
    ASSERT_EQ(chart.size(), 1u);
    // Run0 moves its ends inwards by a quarter and an eighth of 0.02 degrees, to 1.005 and 1.0175.
    // In Run1 thresholds of 7000 and 912 ft would pass each other on 7297 ft, so the ends stay.
    // Run2 claims 2000 ft between the same ends and gets 1 for its accuracy instead of 3. Both
    // ends of Run3 are one point, so it has no position and takes 110 from its number. The others
    // read their names: S30W is 210, ENE is 67.5, rounded to 68, and three digits are degrees.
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
                                                 {"Run7", "Dir", "45"},
                                                 {"Run8", "Name0", "06L"},
                                                 {"Run8", "Name1", ""},
                                                 {"Run9", "Name0", "161"},
                                                 {"Run9", "Dir", "161"}})
        EXPECT_EQ(chart[0].get(section, key), value) << section << ' ' << key;
}

// Painted numbers count from magnetic north, and the variation of a radio beacon nearby turns them
// to true north. For FJORD the nearest beacon, C, gives none, so B with -36 is used and not A,
// which is farther away. REMOTE is about 830 km from the nearest value and is not turned. Nor is
// ARCTIC, although D stands at the same place.
TEST_F(Packager, TurnsPaintedNumbersToTrueNorth) {
    makePackages({data,
                  {addSource("r.csv",
                             "airport_ident,le_ident,he_ident,le_heading_degT,he_heading_degT,"
                             "le_latitude_deg,le_longitude_deg,he_latitude_deg,he_longitude_deg\n"
                             "FJORD,12,30,,,,,,\nFJORD,02L,-,,,,,,\nFJORD,161,341,,,,,,\n"
                             "FJORD,12T,30T,,,,,,\nFJORD,NE,SW,,,,,,\nFJORD,,,,,,,,\n"
                             "FJORD,12,30,85,,,,,\nFJORD,12,30,,266,,,,\nFJORD,09,27,,,68,-53,68,-52.9\n"
                             "ARCTIC,12,30,,,,,,\nREMOTE,12,30,,,,,,\n"),
                   addSource("a.csv",
                             "ident,name,municipality,longitude_deg,latitude_deg\n"
                             "FJORD,,,-53,68\nARCTIC,,,-90,68\nREMOTE,,,-30,68\n"),
                   addSource("n.csv",
                             "ident,name,type,frequency_khz,longitude_deg,latitude_deg,"
                             "magnetic_variation_deg\n"
                             "A,,NDB,300,-50,68,-20\nB,,DME,113000,-53.5,68,-36\nC,,NDB,300,-53,68,\n"
                             "D,,NDB,300,-90,68,-15\n")}},
                 report);
    std::map<std::string, IniFile> fields;
    for (const IniFile& element : readChart()) fields[element.get("", "Ident")] = element;
    // Number 12 becomes 120 - 36 = 84, and 02L wraps below zero: 20 - 36 + 360 = 344. Names such
    // as 12T and NE are true already, as are headings from the table or from the coordinates of
    // both ends. If the table gives the far heading alone, 266 - 180 = 86 is used. The far end of
    // 02L has no name in the table and gets 20.
    for (const auto& [field, section, direction, farName] :
         std::vector<std::array<const char*, 4>>{{"FJORD", "Run0", "84", "30"},
                                                 {"FJORD", "Run1", "344", "20"},
                                                 {"FJORD", "Run2", "125", "341"},
                                                 {"FJORD", "Run3", "120", "30T"},
                                                 {"FJORD", "Run4", "45", "SW"},
                                                 {"FJORD", "Run5", "0", ""},
                                                 {"FJORD", "Run6", "85", "30"},
                                                 {"FJORD", "Run7", "86", "30"},
                                                 {"FJORD", "Run8", "90", "27"},
                                                 {"ARCTIC", "Run0", "120", "30"},
                                                 {"REMOTE", "Run0", "120", "30"}}) {
        EXPECT_EQ(fields[field].get(section, "Dir"), direction) << field << ' ' << section;
        EXPECT_EQ(fields[field].get(section, "Name1"), farName) << field << ' ' << section;
    }
}

// The kind of field and its runways decide together. SNOW is a seaplane base, but its runway is of
// snow, so it counts for aeroplanes; WAVE is an airport with a runway of water, so it does not.
// Without a runway the kind alone decides, which keeps MEAD and leaves out LAKE, ROOF and LAWN.
TEST_F(Packager, TellsFieldsFromLakesAndPads) {
    makePackages({data,
                  {addSource("r.csv", "airport_ident,le_ident,surface\nSNOW,09,Snow\nWAVE,09,Water\n"),
                   addSource("a.csv",
                             "ident,type,name,longitude_deg,latitude_deg,municipality\n"
                             "LAKE,seaplane_base,,1,0,\nSNOW,seaplane_base,,2,0,\n"
                             "WAVE,small_airport,,3,0,\nMEAD,small_airport,,4,0,\n"
                             "ROOF,heliport,,5,0,\nLAWN,balloonport,,6,0,\n")}},
                 report);
    const auto chart = openChart();
    ASSERT_EQ(chart->getStaticElementCount(), 6);
    for (int id = 0; id < 6; ++id) {
        const auto& field = *elementCast<AirportElement>(chart->getChartElement(id));
        EXPECT_EQ(field.isForAeroplanes(), field.identifier == "SNOW" || field.identifier == "MEAD");
    }
}

// The station that serves the field itself has to win over those of a region. BERG takes FIS on
// 120.38, described by the field's own name, over an AFIS described as Region Information; COVE
// takes ATF over INFO of the region; ELMS takes MF over clearance delivery. DALE has the one tower
// and is the one towered field. FERN is marked as a duplicate in its name and left out, hence five
// elements from six rows.
TEST_F(Packager, TellsAFieldsOwnFrequency) {
    makePackages({data,
                  {addSource("f.csv",
                             "airport_ident,type,description,frequency_mhz\n"
                             "ACRE,A/D,ATLANTA APP/DEP,124.5\nACRE,RDO,GREEN BAY RDO,122.45\n"
                             "ACRE,UNIC,CTAF/UNICOM,122.8\n"
                             "BERG,AFIS,Region Information,125.8\nBERG,ATIS,,128.705\n"
                             "BERG,FIS,Berg Information,120.38\n"
                             "COVE,INFO,Region Information,125.8\nCOVE,RDO,,122.1\nCOVE,ATF,,123.2\n"
                             "DALE,AFIS,Region Information,123.525\nDALE,Tower Primary,,118.1\n"
                             "ELMS,CLNC DEL,,121.9\nELMS,MF,,125.7\n"),
                   addSource("a.csv",
                             "ident,name,municipality,longitude_deg,latitude_deg\n"
                             "ACRE,,,1,0\nBERG,,,2,0\nCOVE,,,3,0\nDALE,,,4,0\nELMS,,,5,0\n"
                             "FERN,[Duplicate] Elms,,5,0\n")}},
                 report);
    const auto chart = openChart();
    const std::array<std::pair<const char*, const char*>, 5> expected{{{"UNICOM", "122.800"},
                                                                       {"AFIS/FIS", "120.380"},
                                                                       {"CTAF", "123.200"},
                                                                       {"Tower Primary", "118.100"},
                                                                       {"MF/CTAF", "125.700"}}};
    EXPECT_EQ(chart->getStaticElementCount(), std::ssize(expected));
    for (int id = 0; id < std::ssize(expected); ++id) {
        const auto& airport = *elementCast<AirportElement>(chart->getChartElement(id));
        const auto& [station, frequencies] = findBestFrequencyForIndication(airport);
        EXPECT_EQ(station, expected[id].first);
        EXPECT_EQ(formatFrequencies(frequencies), expected[id].second);
        EXPECT_EQ(airport.towered, airport.identifier == "DALE");
    }
}

// An ICAO code becomes the identifier, as KFLY does for K00V, and FR-0009 gives way to its local
// code LF0723, but the older idents still find them. Accents and punctuation do not matter, and ü
// may be typed as u, ue or itself. A code among the keywords of another field must not lead there
// if a field owns it: LOWK finds Klagenfurt and not Lienz, and EDDM finds Munich and not the
// closed Riem.
TEST_F(Packager, MakesFieldsFoundByAllTheirNames) {
    makePackages(
        {data,
         {addSource("a.csv",
                    "ident,name,longitude_deg,latitude_deg,municipality,icao_code,iata_code,"
                    "gps_code,local_code,keywords\n"
                    "K00V,Meadow,1,0,St. Port-au-Lea,KFLY,,KFLY,FLY,\nK05U,Eureka,2,0,Lea,,EUE,05U,05U,\n"
                    "FR-0009,Pré,3,0,,,,,LF0723,\nEDDN,Nuremberg,4,0,,EDDN,NUE,EDDN,,"
                    "\"Nürnberg; south, Old Field\"\nDE-0080,Fürth-Ærøskøbing,5,0,,,,,,\n"),
          addSource("b.csv",
                    "ident,name,type,longitude_deg,latitude_deg,municipality,iata_code,local_code,keywords\n"
                    "DE-0901,Riem,closed,6,0,,,,\"EDDM, MUC, Munich East\"\nEDDM,Munich,,7,0,,MUC,,\n"
                    "LOWK,Klagenfurt,,8,0,,,,\nLOKL,Lienz,,9,0,,,,\"LOWK, Nikolsdorf\"\n"
                    "03MT,Cascade,,10,0,,,3MT7,\nUS-1095,Billings,,11,0,,,03MT,\n"
                    "LFPB,Le Bourget,,12,0,,LBG,,PAR\nMX-0449,Skydive,,13,0,,,PAR,\n")}},
        report);
    const auto chart = openChart();
    for (const auto& [typed, identifier] :
         std::vector<std::pair<const char*, const char*>>{{"KFLY", "KFLY"},
                                                          {"K00V", "KFLY"},
                                                          {"FLY", "KFLY"},
                                                          {"ST. PORT-AU", "KFLY"},
                                                          {"ST. PORT AU LEA", "KFLY"},
                                                          {"ST PORT AU LEA", "KFLY"},
                                                          {"05U", "K05U"},
                                                          {"EUE", "K05U"},
                                                          {"LF0723", "LF0723"},
                                                          {"FR-0009", "LF0723"},
                                                          {"PRE", "LF0723"},
                                                          {"NUERNBERG", "EDDN"},
                                                          {"OLD F", "EDDN"},
                                                          {"FURTH", "DE-0080"},
                                                          {"FUERTH", "DE-0080"},
                                                          {"FüRTH", "DE-0080"},
                                                          {"AEROSKOBING", "DE-0080"},
                                                          {"DE-0080", "DE-0080"},
                                                          {"EDDM", "EDDM"},
                                                          {"MUC", "EDDM"},
                                                          {"LOWK", "LOWK"},
                                                          {"NIKOLSDORF", "LOKL"},
                                                          {"03MT", "03MT"}}) {
        const std::vector<int> found = chart->getMatchingChartElements(typed, 100);
        ASSERT_FALSE(found.empty()) << typed;
        // An element may match by several of its names and so be listed more than once, but no
        // second element may be among them.
        EXPECT_EQ(std::set(found.begin(), found.end()).size(), 1u) << typed;
        EXPECT_EQ(elementCast<AirportElement>(chart->getChartElement(found[0]))->identifier, identifier);
    }
    EXPECT_EQ(chart->getMatchingChartElements("PAR", 100).size(), 2u) << "one of them is in Paris";
}

// Both arcs run from the north of the centre to its west. An arc goes clockwise unless told
// otherwise, so the first takes the long way through east and south, and V D=- turns the second
// around. The point called nowhere is reported and passed over without harm to the arc before it.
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
    // Vertices stand 5 degrees apart on the arc. Number 18 is at 90 degrees, due east at the full
    // radius of 0.1; number 9 of the other arc is at 45 degrees on the west side, where 0.1 *
    // sin(45) = 0.0707.
    EXPECT_NEAR(convertStringTo<double>(chart[0].get("18", "Long")), 0.1, 0.002)
        << "three quarters, by the east";
    EXPECT_NEAR(convertStringTo<double>(chart[1].get("9", "Long")), -0.0707, 0.004)
        << "one quarter, by the west";
}

// AC gives the class and AY, where there is one, the type. With AC UNC the type decides. A class
// of C or D wins over types such as TMZ, CTR or GSEC, while E and G give way: E with TMZ is drawn
// as TMZ, and G with ATZ as ATZ. A new word beside D leaves it D; without a class to fall back on,
// the airspace becomes AA.
TEST_F(Packager, DrawsAnAirspaceByWhatItAsksOfThePilot) {
    const struct {
        std::string lines, drawn;
    } cases[] = {
        {"AC R\n", "RA"},
        {"AC GP\n", "PA"},
        {"AC CTR\n", "CTR"},
        {"AC W\n", "OTHER"},
        {"AC UNC\nAN Field\nAI 1\nAF 123.450\nAG Field Info\nAX 7000\nAA NONE\nAY R\n", "RA"},
        {"ac unclassified\nay q\n", "DA"},
        {"AC UNC\nAY P\n", "PA"},
        {"AC UNC\nAY TFR\n", "RA"},
        {"AC UNC\nAY ASRA\n", "AA"},
        {"AC UNC\nAY MTA\n", "MOA"},
        {"AC UNC\nAY WARNING\n", "WA"},
        {"AC UNC\nAY TMA\n", "TMA"},
        {"AC UNC\nAY CTA\n", "CTA"},
        {"AC UNC\nAY GSEC\n", "AA"},
        {"AC E\nAY GSEC\n", "AA"},
        {"AC C\nAY GSEC\n", "C"},
        {"AC UNC\n", "OTHER"},
        {"AC E\nAY TMZ\n", "TMZ"},
        {"AC D\nAY TMZ\n", "D"},
        {"AC D\nAY CTR\n", "D"},
        {"AC D\nAY ATZ\n", "D"},
        {"AC G\nAY ATZ\n", "ATZ"},
        {"AC D\nAY NEW\n", "D"},
        {"AC UNC\nAY NEW\n", "AA"},
        {"AC NEW\n", "AA"},
    };
    // The byte order mark of UTF-8 comes first and must not hide the AC line behind it.
    std::string airspaces = "\xEF\xBB\xBF";
    for (const auto& each : cases)
        airspaces += each.lines + "DP 47:00 N 008:00 E\nDP 47:10 N 008:00 E\ndp 47:00 n 008:10 e\n";
    makePackages({data, {addSource("FRANCE.OpenAir", airspaces)}}, report);
    std::size_t complaints = 0;
    // Going on one character after each find keeps the loop from counting the same place again.
    // The three complaints belong to the three lines with NEW; lower case and the additional
    // records are understood.
    for (std::size_t i = 0; (i = report.str().find("not understood", i)) != std::string::npos; ++i)
        ++complaints;
    EXPECT_EQ(complaints, 3u) << report.str();
    const std::vector<IniFile> chart = readChart();
    ASSERT_EQ(chart.size(), std::size(cases));
    for (std::size_t i = 0; i < chart.size(); ++i)
        EXPECT_EQ(chart[i].get("", "Class"), cases[i].drawn) << cases[i].lines;
}

// What cannot be read makes an airspace larger, not smaller: an odd or missing bottom is taken as
// the ground, and such a top as endless, written as -999999. References are 0 for the ground, 1
// for sea level, also when none is given, and 2 for flight levels. Metres become feet, 450 to
// 1476. A dot, comma or apostrophe before three digits groups thousands, so 2.500 is 2500, while
// 152.4 m is a decimal number and gives 500 ft.
TEST_F(Packager, TakesAnOddLimitForTheCautiousOne) {
    const struct {
        std::string lines, bottom, bottomReference, top, topReference;
    } cases[] = {
        {"AL 450m AGL\nAH 1500 M MSL\n", "1476", "0", "4921", "1"},
        {"AL 1000ft ASFC\nAH FL 95\n", "1000", "0", "9500", "2"},
        {"AL 3500\nAH UNLIM\n", "3500", "1", "-999999", "1"},
        {"AL see AIP\nAH 2500 or FL75\n", "0", "0", "-999999", "1"},
        {"", "0", "0", "-999999", "1"},
        {"AL 2.500ft\nAH 12,500 feet\n", "2500", "1", "12500", "1"},
        {"AL 1'500 ft AGL\nAH 152.4m ALT\n", "1500", "0", "500", "1"},
        {"AL 8501ft STD\nAH FL 95 STD\n", "8501", "2", "9500", "2"},
    };
    std::string airspaces;
    for (const auto& each : cases)
        airspaces +=
            "AC D\n" + each.lines + "DP 47:00 N 008:00 E\nDP 47:10 N 008:00 E\nDP 47:00 N 008:10 E\n";
    makePackages({data, {addSource("a.txt", airspaces)}}, report);
    EXPECT_THAT(report.str(), HasSubstr("a.txt:20: not understood, taken as the ground"));
    EXPECT_THAT(report.str(), HasSubstr("a.txt:21: not understood, taken as without end"));
    const std::vector<IniFile> chart = readChart();
    ASSERT_EQ(chart.size(), std::size(cases));
    for (std::size_t i = 0; i < chart.size(); ++i) {
        EXPECT_EQ(chart[i].get("", "Bot"), cases[i].bottom) << cases[i].lines;
        EXPECT_EQ(chart[i].get("", "mslReferenceBottom"), cases[i].bottomReference) << cases[i].lines;
        EXPECT_EQ(chart[i].get("", "Top"), cases[i].top) << cases[i].lines;
        EXPECT_EQ(chart[i].get("", "mslReferenceTop"), cases[i].topReference) << cases[i].lines;
    }
}

// Encodings may be mixed within a file: bytes that are not UTF-8 are read in the old Windows code
// page, where 0xDC is Ü and 0x8A is Š, while a later name is proper UTF-8. The second V X replaces
// the first centre, so the circle of 6 nautical miles has its first point 0.1 degrees north of the
// equator. TO and TC begin terrain shapes, which become no elements, so two airspaces and one
// airport remain.
TEST_F(Packager, ReadsOlderFiles) {
    const std::string corners = "DP 47:00 N 008:00 E\nDP 47:10 N 008:00 E\nDP 47:00 N 008:10 E\n";
    // The D of SÜD is written as \x44 because a hexadecimal escape goes on over all hex digits
    // that follow, so a plain D would become part of it.
    const std::string file =
        addSource("a.txt",
                  "AC R\nAN GR\xDCNSTADT S\xDC\x44\nV X=10:00 N 010:00 E\nV X = 00:00 N 000:00 E\nDC 6\n"
                  "TO Rhine\nSP 0,1,0,0,255\n" +
                      corners + "TC Lake\n" + corners + "AC R\nAN Łódź\n" + corners +
                      "DB 47:00 N 008:10 E 47:00 N 008:20 E\nV X nowhere\nDC 6\n");
    const std::string table =
        addSource("a.csv", "ident,name,municipality,longitude_deg,latitude_deg\nAAAA,\x8Atrbsk\xE9,,1,0\n");
    makePackages({data, {file, table}}, report);
    std::string complaints;
    for (const char* line : {"20", "21", "22"})
        complaints += file + ":" + line + ": not understood, skipped\n";
    EXPECT_THAT(report.str(), HasSubstr("Reading " + file + "\n" + complaints + "Reading"));
    const std::vector<IniFile> chart = readChart();
    ASSERT_EQ(chart.size(), 3u);
    EXPECT_EQ(chart[0].get("", "name"), "GRÜNSTADT SÜD");
    EXPECT_NEAR(convertStringTo<double>(chart[0].get("0", "Lat")), 0.1, 0.01);
    EXPECT_EQ(chart[1].get("", "name"), "Łódź");
    EXPECT_EQ(chart[1].get("", "VCount"), "3");
    EXPECT_EQ(chart[2].get("", "Name"), "Štrbské");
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

TEST_F(Packager, NamesAnAirspaceWithoutAreaByItsLineWhateverEndsThat) {
    const std::string line = "DP 47:00 N 008:00 E\r\nDP 47:10 N 008:00 E";
    makePackages({data,
                  {addSource("a.txt", "AC Q\r\n" + line + "\r\nAC D\r\n" + line +
                                          "\rDP 47:00 N 008:10 E\r\nAC R\r\nAN Without points\r\n")}},
                 report);
    for (const char* complaint : {"a.txt:1: an airspace of fewer", "a.txt:8: an airspace of fewer"})
        EXPECT_THAT(report.str(), HasSubstr(complaint));
    const std::vector<IniFile> chart = readChart();
    ASSERT_EQ(chart.size(), 1u);
    EXPECT_EQ(chart[0].get("", "VCount"), "3");
}

// A river without a width gets one from its scalerank: 3200 for rank 2 and 200 for rank 12 or no
// rank at all. A width that is given stays, even 0. Altitudes are metres in the source and feet in
// the chart, so 467 becomes 1532, while an altitude of 0 counts as unknown and becomes 32767.
TEST_F(Packager, GivesWatersTheSizeThatTheirSourceLeavesOut) {
    // A Polygon takes a list of rings where a LineString takes the positions themselves, hence the
    // additional brackets for an area.
    const auto describe = [](const std::string& properties, bool isArea) {
        const std::string line = "[[1, 1], [2, 1], [2, 2], [1, 1]]";
        return R"({"properties": {)" + properties + R"(}, "geometry": {"type": ")" +
               (isArea ? "Polygon" : "LineString") + R"(", "coordinates": )" +
               (isArea ? "[" + line + "]" : line) + "}}";
    };
    makePackages(
        {data,
         {addSource("w.geojson", R"({"features": [)" +
                                     describe(R"("featurecla": "River", "scalerank": 2.0)", false) + "," +
                                     describe(R"("featurecla": "Lake Centerline", "scalerank": 12)", false) +
                                     "," + describe(R"("kind": "River")", false) + "," +
                                     describe(R"("kind": "River", "width": 0)", false) + "," +
                                     describe(R"("featurecla": "Lake", "altitude": 467)", true) + "," +
                                     describe(R"("featurecla": "Lake", "altitude": 0)", true) + "]}")}},
        report);
    const std::vector<IniFile> chart = readChart();
    ASSERT_EQ(chart.size(), 6u);
    for (const auto& [index, key, value] :
         std::vector<std::tuple<int, const char*, const char*>>{{0, "additionalData", "3200"},
                                                                {1, "additionalData", "200"},
                                                                {2, "additionalData", "200"},
                                                                {3, "additionalData", "0"},
                                                                {4, "altitude", "1532"},
                                                                {5, "altitude", "32767"}})
        EXPECT_EQ(chart[index].get("", key), value) << index;
}

// Keys come in either case and classes with additions such as (Intermittent) or (please verify),
// and they still have to be recognised. Countries as areas, inner boundaries and coastlines become
// no elements. These three stand last, so the elements that remain have the same indices as their
// cases.
TEST_F(Packager, KnowsWatersAndBordersOfNaturalEarth) {
    // The raw strings have a dash in their delimiter because some contain a closing bracket
    // followed by a quote, which would end a plain one.
    const struct {
        const char *properties, *shape, *kind;
    } cases[] = {
        {R"-("FEATURECLA": "Alkaline Lake", "NAME": "Natron")-", "Polygon", "Lake"},
        {R"-("FEATURECLA": "Reservoir")-", "Polygon", "Lake"},
        {R"-("FEATURECLA": "River (Intermittent)", "SCALERANK": 2)-", "LineString", "River"},
        {R"-("featurecla": "Intermittent River")-", "LineString", "River"},
        {R"-("FEATURECLA": "International boundary (verify)")-", "LineString", "Country Border"},
        {R"-("featurecla": "Line of control (please verify)", "adm0_left": "A")-", "LineString",
         "Country Border"},
        {R"-("FEATURECLA": "Admin-0 country")-", "Polygon", nullptr},
        {R"-("featurecla": "Admin-1 boundary")-", "LineString", nullptr},
        {R"-("featurecla": "Coastline")-", "LineString", nullptr},
    };
    std::string features;
    for (const auto& [properties, shape, kind] : cases) {
        const std::string line = "[[1, 1], [2, 1], [2, 2], [1, 1]]";
        features += std::string(features.empty() ? "" : ",") + R"({"properties": {)" + properties +
                    R"(}, "geometry": {"type": ")" + shape + R"(", "coordinates": )" +
                    (shape == std::string("Polygon") ? "[" + line + "]" : line) + "}}";
    }
    makePackages({data, {addSource("NE.GEOJSON", R"({"features": [)" + features + "]}")}}, report);
    // The number behind the file name counts features here, not lines, as the whole source is a
    // single line.
    EXPECT_THAT(report.str(), AllOf(HasSubstr("NE.GEOJSON:7: "), HasSubstr("NE.GEOJSON:9: ")));
    const std::vector<IniFile> chart = readChart();
    ASSERT_EQ(chart.size(), std::size(cases) - 3);
    for (std::size_t i = 0; i < chart.size(); ++i)
        EXPECT_EQ(GroundGeometryElement::defaultLabel.at(chart[i].getInt("", "type")), cases[i].kind)
            << cases[i].properties;
    EXPECT_EQ(chart[0].get("", "name"), "Natron");
    EXPECT_EQ(chart[2].get("", "additionalData"), "3200");
}

// An element has a single list of vertices, so the islands have to be joined to the shore within
// one outline. The points tested lie on one line at 4.1: those beside and between the islands must
// be in the water, and 2.5, 4.5 and 7.1, each on an island, must not. The same rings as an apron
// give an area that is filled throughout.
TEST_F(Packager, LeavesIslandsInLakes) {
    // Each ring may run either way. The outer island lies west of the other two, at their height.
    const std::string rings =
        "[[[0, 0], [9, 0], [9, 9], [0, 9], [0, 0]], [[6, 4], [7, 5], [8, 4], [6, 4]],"
        "[[2, 3], [3, 3], [3, 5], [2, 5], [2, 3]], [[4, 3], [4, 5], [5, 5], [5, 3], [4, 3]]]";
    std::string features;
    for (const char* kind : {"Lake", "Apron"})
        features += std::string(features.empty() ? "" : ",") + R"({"properties": {"kind": ")" + kind +
                    R"("}, "geometry": {"type": "Polygon", "coordinates": )" + rings + "}}";
    makePackages({data, {addSource("l.geojson", R"({"features": [)" + features + "]}")}}, report);
    const auto chart = openChart();
    for (const int id : {0, 1}) {
        std::vector<irr::core::vector2d<double>> outline;
        for (const auto& [longitude, latitude] :
             elementCast<GroundGeometryElement>(chart->getChartElement(id))->vertices)
            outline.emplace_back(longitude, latitude);
        for (const double x : {1.1, 3.6, 5.4, 8.6}) EXPECT_TRUE(isInsidePolygon(outline, {x, 4.1})) << x;
        const bool isFull = id == 1;  // its rim would show the way to the islands
        for (const double x : {2.5, 4.5, 7.1}) EXPECT_EQ(isInsidePolygon(outline, {x, 4.1}), isFull) << x;
    }
}

// A source that cannot be read stops the run, unlike a bad line in a good file, which is reported
// and passed over. The message must hold both the path and the reason. Contents count as well as
// names: a web page is recognised under a .gz name and a zip under a .csv name.
TEST_F(Packager, EndsAtWhatItCannotRead) {
    std::filesystem::create_directory(folder.path("none"));
    addSource("none/N47E010.hgt.zip", "PK\x03\x04");
    // The gzip header is built with a length of 4 because its last byte is zero, where a plain
    // literal would end.
    for (const auto& [source, why] :
         {std::pair{folder.path("missing.csv"), "no file"},
          {addSource("other.csv", "a,b\n"), "no table"},
          {addSource("cut.geojson", "{\"features\": ["), "no features"},
          {addSource("N47E010.hgt", "short"), "3601 x 3601"},
          {addSource("alps.hgt", "short"), "south-west corner"},
          {addSource("airports.csv", ""), "is empty"},
          {addSource("N47E011.hgt.gz", "\n<!doctype html>"), "is a web page"},
          {addSource("navaids.csv", "PK\x03\x04"), "is a .zip file"},
          {addSource("cut.txt.gz", std::string("\x1F\x8B\x08\0", 4)), "Can't read the whole"},
          {folder.path("none/N47E010.hgt.zip"), "Unpack a .zip"},
          {folder.path("none"), "no source in"}}) {
        const auto make = [&] { makePackages({data, {source}}, report); };
        EXPECT_THAT(make,
                    testing::ThrowsMessage<std::runtime_error>(AllOf(HasSubstr(source), HasSubstr(why))));
    }
    for (const bool asMirror : {false, true}) {
        const auto make = [&] {
            makePackages(
                {.folder = data, .sources = {addSource("readme.txt", "Hello\n")}, .asMirror = asMirror},
                report);
        };
        EXPECT_THAT(make, testing::ThrowsMessage<std::runtime_error>(HasSubstr("hold nothing")));
    }
}

// A folder given as a source is searched at its top level, so the inner folder france.txt is
// reported and skipped, and the airport alone arrives. Given by its own path as well, it is
// searched too. The second run writes into the same data and leaves two elements, not three, so it
// replaces the earlier chart.
TEST_F(Packager, PassesOverAFolderNamedLikeTheFileThatWasUnpackedInIt) {
    std::filesystem::create_directories(folder.path("alps/france.txt"));
    addSource("alps/france.txt/france.txt",
              "AC D\nAN Alps\nAL GND\nAH FL 100\n"
              "V X=45:00:00 N 006:00:00 E\nDC 5\n");
    addSource("alps/airports.csv", "ident,name,municipality,longitude_deg,latitude_deg\nAAAA,Field,,6,45\n");
    makePackages({data, {folder.path("alps")}}, report);
    EXPECT_THAT(report.str(), HasSubstr("Skipping " + folder.path("alps/france.txt") + ": a folder"));
    EXPECT_EQ(readChart().size(), 1u);
    makePackages({data, {folder.path("alps"), folder.path("alps/france.txt")}}, report);
    EXPECT_EQ(readChart().size(), 2u) << "once it is named";
}

// An old and a new download of one source would put everything on the chart twice, so files that
// mostly agree are refused. Another name, a changed frequency or an additional column does not
// make an entry a different one.
TEST_F(Packager, RefusesASecondDownload) {
    // The number i is the latitude of the southern side, so equal numbers give equal shapes and
    // overlapping ranges share airspaces.
    const auto makeAirspaces = [](int first, int last, const std::string& frequency = "") {
        std::string airspaces;
        for (int i = first; i < last; ++i) {
            const std::string south = "DP " + std::to_string(i) + ":00 N ";
            airspaces += "AC D\nAN Field " + frequency + "\n" + south + "008:00 E\n" + south + "008:10 E\n" +
                         "DP 89:00 N 008:00 E\n";
        }
        return airspaces;
    };
    const auto makeTable = [](const std::string& columns, const std::string& rest) {
        std::string table = columns + "\n";
        for (int i = 0; i < 9; ++i) table += std::to_string(i) + ",1,A" + rest + "\n";
        return table;
    };
    const std::string land = makeAirspaces(0, 9), heights(sizeof(HeightGrid), 0),
                      airports = "id,airport_ref,ident,name,longitude_deg,latitude_deg,municipality",
                      frequencies = makeTable("id,airport_ref,airport_ident,frequency_mhz", ",118");
    // The map sorts by name, capitals first, which settles the two files that are compared. Shapes
    // 0 to 8 and 4 to 19 share five of nine and are refused; 0 to 7 and 4 to 19 share four of
    // eight, just half, and pass. A single airspace of one's own passes although its shape is in
    // the other file. Different tables with equal ids, two tiles of one place, texts that hold
    // nothing and a ._ file of macOS pass as well.
    const struct {
        std::map<std::string, std::string> files;  // the first two are compared
        bool isRefused;
    } cases[] = {
        {{{"france.txt", land}, {"france.txt.1", land}}, true},
        {{{"FRANCE (1).txt", land}, {"france.air", land}}, true},
        {{{"luftraum_2025.txt", makeAirspaces(0, 9, "118.1")},
          {"luftraum_2026.txt", makeAirspaces(4, 20, "118.305")}},
         true},
        {{{"airports.csv", makeTable(airports, ",Old,1,2,")},
          {"airports2.csv", makeTable(airports + ",icao_code", ",New,1,2,,")}},
         true},
        {{{"north.txt", makeAirspaces(0, 8)}, {"south.txt", makeAirspaces(4, 20)}}, false},
        {{{"land.txt", land}, {"own.txt", makeAirspaces(0, 1, "mine")}}, false},
        {{{"land.txt", land}, {"own.txt", makeAirspaces(0, 1, "mine")}}, false},
        {{{"frequencies.csv", frequencies},
          {"navaids.csv", makeTable("id,airport_ref,airport_ident,frequency_khz", ",300")},
          {"runways.csv", makeTable("id,airport_ref,airport_ident,le_ident", ",09")},
          {"sea.txt", land}},
         false},
        {{{"N47E008 (1).hgt", heights}, {"N47E008.hgt", heights}, {"a.txt", land}}, false},
        {{{"about.txt", "Hello\n"}, {"readme.txt", "Hello\n"}, {"a.txt", land}}, false},
        {{{"._a.csv", std::string("\0\5\x16\7", 4)}, {"a.txt", land}}, false},
    };
    for (const auto& [files, isRefused] : cases) {
        const TemporaryFolder sources;
        for (const auto& [name, bytes] : files) writeBytes(sources.path(name), bytes);
        const std::string first = sources.path(files.begin()->first),
                          second = sources.path(std::next(files.begin())->first);
        // The second file is given by itself and found again in its folder, and must not count as
        // a repetition of itself. Being given first, it is also the one that the message names
        // first.
        const auto make = [&] { makePackages({data, {second, sources.path()}}, report); };
        if (isRefused)
            EXPECT_THAT(make,
                        testing::ThrowsMessage<std::runtime_error>(
                            second + " and " + first + " hold mostly the same. Keep only the newer one"));
        else
            EXPECT_NO_THROW(make()) << first;
    }
}

// An id keeps the ASCII letters and digits of a name and puts a hyphen for each other byte. As
// that can make names alike, an id that is taken, too long or without a letter left gets eight
// hexadecimal digits at its end. A package made again under its old name has to keep the id it has
// in the catalogue.
TEST_F(Packager, GivesEachPackageAnIdOfItsOwn) {
    const std::string source =
        addSource("a.txt", "AC D\nDP 47:00 N 008:00 E\nDP 47:10 N 008:00 E\nDP 47:00 N 008:10 E\n");
    std::filesystem::create_directories(data + "/--land");
    writeBytes(data + "/catalogue.json",
               R"({"packages": [{"id": "--land", "kind": "chart", "name": "Öland"}]})");
    // The first name fits with 30 characters. The next two have 32, are cut to 21 and come to 30
    // again with a hyphen and eight digits. Greek letters take two bytes each, so both Greek names
    // turn into twelve hyphens and differ by their digits alone. Åland comes before Öland in the
    // map but finds --land already taken in the catalogue.
    const std::map<std::string, std::string> ids{
        {"Alps, the west of 2026 (north)", "Alps--the-west-of-2026--north-"},
        {"Alps, the west of 2026 (north) 1", "Alps--the-west-of-202-69cc520c"},
        {"Alps, the west of 2026 (north) 2", "Alps--the-west-of-202-d04e8f10"},
        {"Ελλάδα", "-------------e6f7401e"},
        {"Κύπρος", "-------------7f8ef8a3"},
        {"Åland", "--land-fdf50c31"},
        {"Öland", "--land"},  // as when it was first made
    };
    for (const auto& [name, id] : ids)
        makePackages({.folder = data, .sources = {source}, .name = name, .asMirror = true}, report);
    std::map<std::string, std::string> offered;
    const auto packages = parseCatalogue(readBytes(data + "/catalogue.json"));
    ASSERT_TRUE(packages);
    for (const Package& package : *packages) offered.emplace(package.name, package.id);
    EXPECT_EQ(offered, ids);
}

// Three source samples make one step. Column 599 lies nearest to step 200, so its 3000 must appear
// there and not at 199. The 3400 and 12000 stand in one row alone and are dropped as faults. The
// 4000 beside the edge goes to step 1199, because the edge belongs to the next tile too and has to
// be the same in both.
TEST_F(Packager, KeepsTheSummitsOfFinerTilesAndTheirCommonEdge) {
    std::string west(std::size_t{2} * fineSide * fineSide, 0), east = west;
    for (const int row : {300, 301}) {
        setHeight(west, row, 599, 3000);
        setHeight(west, row, fineSide - 2, 4000);  // beside the edge
    }
    setHeight(west, 300, 600, 3400);  // faults of the tile
    setHeight(west, 300, 601, 12000);
    // Source row 3000 is step 1000. The polder at -7 surrounds step 499, source column 1497, and
    // the depth of -40 surrounds step 501, which has to come out as 0.
    for (int row = 2999; row < 3002; ++row)
        for (int column = 1496; column < 1505; ++column)
            setHeight(west, row, column, column < 1499 ? -7 : -40);
    for (int row = 2996; row < 3005; ++row) setHeight(west, row, 1494, 1);  // a dike
    for (int row = 0; row < fineSide; ++row) {
        const int height = row >= 900 && row <= 1200 ? voidHeight : 500 + row / 3;
        setHeight(west, row, fineSide - 1, height);
        setHeight(east, row, 0, height);
    }
    makePackages({data, {addSource("n45e006.hgt", west), addSource("N45E007.HGT", east)}}, report);
    const std::string terrain = data + "/Terrain/";
    const auto readAt = [&](int row, int column) {
        return readHeight(terrain, {6 + static_cast<double>(column) / tileSteps,
                                    46 - static_cast<double>(row) / tileSteps});
    };
    EXPECT_EQ(readAt(100, 200), 3000);
    EXPECT_EQ(readAt(100, 199), 0);
    EXPECT_EQ(readAt(100, tileSteps - 1), 4000);
    EXPECT_EQ(readAt(1000, 499), -7) << "a polder";
    EXPECT_EQ(readAt(1000, 501), 0) << "the sea, which has a depth there";
    const auto readTileAt = [&](int westDeg) {
        auto heights = std::make_unique<HeightGrid>();
        EXPECT_EQ(readTile(getTilePath(terrain, getLeafId(westDeg, 45)), *heights), TileState::Loaded);
        return heights;
    };
    const auto left = readTileAt(6), right = readTileAt(7);
    for (int row = 0; row < tileSide; ++row) {
        // The voids from step 300 to 400 must be filled alike in both tiles, or a crack would open
        // along the edge. The edge rises by one for each step, so a gap filled from either rim
        // stays within the 110.
        const int height = (*left)[row * tileSide + tileSteps];
        ASSERT_EQ(height, (*right)[row * tileSide]) << row;
        ASSERT_NEAR(height, 500 + row, 110) << row;
    }
}

// Water has to come out as 0 and low fields as 1, though the sources hold both at or below 0. A
// depth shows where the sea is, and from there it spreads to the shallow parts that touch it,
// across the edges of tiles as well. Dikes and voids hold it back. Water without a depth can still
// be recognised.
TEST_F(Packager, TellsTheSeaFromLandThatLiesAsLow) {
    // An area is given as north, west, south, east and height; south and east are not included,
    // and later areas cover earlier ones. An end of 1201 becomes 3603 in source samples and is
    // held at 3601.
    const auto makeTile = [](const std::vector<std::array<int, 5>>& areas) {
        std::string tile(std::size_t{2} * fineSide * fineSide, 0);
        for (const auto& [north, west, south, east, height] : areas)  // in the program's steps
            for (int row = 3 * north; row < std::min(3 * south, fineSide); ++row)
                for (int column = 3 * west; column < std::min(3 * east, fineSide); ++column)
                    setHeight(tile, row, column, height);
        return tile;
    };
    // Raises a single sample at each third step in both directions, so that the ground between
    // them at 0 is not one even surface as water would be.
    const auto makeUneven = [](std::string& tile, int west) {
        for (int row = 0; row < fineSide; row += 9)
            for (int column = 3 * west; column < fineSide; column += 9) setHeight(tile, row, column, 1);
    };
    std::string coast = makeTile({{0, 0, 1200, 200, -20},
                                  {0, 200, 1200, 400, -1},
                                  {400, 400, 800, 600, -5},  // a polder
                                  {0, 400, 599, 402, 3},     // its dike, with a gap
                                  {601, 400, 1200, 402, 3}}),
                fields = makeTile({}),
                fjord = makeTile({{0, 0, 1201, 1201, 500},
                                  {0, 0, 1201, 300, -400},
                                  {0, 300, 1201, 305, 0},
                                  {600, 305, 604, 1000, 0},
                                  {800, 600, 820, 620, 0},
                                  {100, 600, 200, 700, 0},
                                  {110, 610, 190, 690, -5},
                                  {1000, 305, 1005, 400, voidHeight},
                                  {1000, 400, 1005, 405, 0}});
    makeUneven(coast, 600);
    makeUneven(fields, 0);
    setHeight(fjord, 900, 300, 60);
    const std::string sound = makeTile({{0, 0, 1201, 1201, -4},  // with a polder in its south
                                        {600, 0, 602, 1201, 3},
                                        {602, 1197, 1201, 1199, 3}}),
                      lagoon = makeTile({{0, 0, 600, 1201, -4},
                                         {600, 0, 1201, 1201, 5},
                                         {700, 400, 900, 800, 0},
                                         {1000, 400, 1005, 405, 0}}),
                      mine = makeTile(
                          {{0, 0, 1201, 1201, 5}, {400, 400, 420, 420, -60}, {420, 400, 425, 405, 0}}),
                      pit = makeTile(
                          {{400, 400, 420, 420, -60}, {500, 500, 700, 600, -5}, {0, 600, 1200, 1200, 5}});
    makePackages(
        {data,
         {addSource("N52E001.hgt", lagoon), addSource("N52E002.hgt", sound), addSource("N52E003.hgt", sound),
          addSource("N52E004.hgt", coast), addSource("N31E035.hgt", coast), addSource("N50E001.hgt", pit),
          addSource("N52E005.hgt", fields), addSource("N60E005.hgt", fjord), addSource("N51E012.hgt", mine)}},
        report);
    // The coast tile is used twice. At 52 north its deep part becomes 0 and its polder 1, while at
    // 31 north, 35 east the deep part keeps -20 as a basin. Along 52 north the depth of -20 is in
    // tile 4 alone, so tiles 3, 2 and 1 learn of the sea from their neighbours. In the lagoon tile
    // a surface of 200 by 400 steps at 0 is water, and one of 5 by 5 is a field and becomes 1.
    const struct {
        const char* what;
        int longitude, latitude, row, column, height;
    } cases[] = {
        {"deep sea", 4, 52, 600, 100, 0},
        {"shallow sea", 4, 52, 600, 300, 0},
        {"polder", 4, 52, 600, 500, 1},
        {"flat land", 4, 52, 100, 1000, 1},
        {"shallow sea, deep only in the next tile", 3, 52, 300, 600, 0},
        {"shallow sea, deep only in the next tile but one", 2, 52, 300, 600, 0},
        {"polder with its dike along the next tile", 3, 52, 900, 600, 1},
        {"shallow sea beside a lagoon", 1, 52, 300, 600, 0},
        {"lagoon without a depth", 1, 52, 800, 600, 0},
        {"low field beside that", 1, 52, 1002, 402, 1},
        {"basin", 35, 31, 600, 100, -20},
        {"sea without a depth, beside a pit", 1, 50, 600, 100, 0},
        {"polder beside that", 1, 50, 600, 550, -5},
        {"field far from any sea", 5, 52, 601, 601, 1},
        {"water without a depth between the deep sea and its shore", 5, 60, 100, 302, 0},
        {"narrow arm of that", 5, 60, 602, 900, 0},
        {"harbour behind a lock", 5, 60, 810, 610, 0},
        {"shallow middle of a bay whose shore lies at 0", 5, 60, 150, 650, 0},
        {"low field behind a void", 5, 60, 1002, 402, 1},
        {"low field beside a mine", 12, 51, 422, 402, 1},
        {"rock that stands alone in a deep sea", 5, 60, 300, 100, 60},
    };
    for (const auto& [what, longitude, latitude, row, column, height] : cases)
        EXPECT_EQ(readHeight(data + "/Terrain/", {longitude + static_cast<double>(column) / tileSteps,
                                                  latitude + 1 - static_cast<double>(row) / tileSteps}),
                  height)
            << what;
}

// A mirror gets a folder for the chart, another for the terrain, and a catalogue that lists both.
// The tile has the program's own 1201 samples a side, with its peak in row 600 and column 300 and
// a void just east of it. The SHA-512 in the list of files has to fit Elements.dat as it lies on
// disk.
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
    // The void takes the mean of its four neighbours, the peak and three zeros: 4588 / 4 = 1147.
    EXPECT_EQ(readHeight(data + "/My-land-terrain/", {-70.75 + 1.0 / tileSteps, -33.5}), 4588 / 4);
    EXPECT_THAT(readBytes(data + "/catalogue.json"), HasSubstr(R"("id":"My-land-terrain","kind":"terrain")"));
    EXPECT_THAT(readBytes(data + "/My-land/files.json"),
                HasSubstr(sha512(readBytes(data + "/My-land/Elements.dat"))));

    // The package is made twice under one name, and the second time a stray file of macOS lies in
    // its folder. The list of files must still be accepted, the catalogue must hold the package
    // once, and its version has to rise within the same day.
    for (int i = 0; i < 2; ++i) {
        makePackages(
            {.folder = data, .sources = {folder.path("m.geojson")}, .name = "Masts", .asMirror = true},
            report);
        writeBytes(data + "/Masts/._Elements.dat", "left by a Mac");
    }
    EXPECT_TRUE(parseFileList(readBytes(data + "/Masts/files.json"), Package::Kind::Chart));
    const auto offered = parseCatalogue(readBytes(data + "/catalogue.json"));
    ASSERT_TRUE(offered);
    std::map<std::string, int> versions;
    for (const Package& package : *offered) versions[package.id] = convertStringTo<int>(package.version);
    EXPECT_THAT(versions, testing::ElementsAre(testing::Key("Masts"), testing::Key("My-land"),
                                               testing::Key("My-land-terrain")));
    EXPECT_GT(versions["Masts"], versions["My-land"]) << "the second one of that day";
    EXPECT_GT(versions["My-land"], 20000000) << "a date";
}

TEST_F(Packager, InventsTheSampleLand) {
    // The macro is a string literal, which the compiler joins with the path behind it. The fixed
    // seed keeps the invented land, and with it the heights expected below, the same from run to
    // run.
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
