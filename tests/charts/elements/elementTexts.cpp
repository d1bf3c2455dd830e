// Labels, details pages, frequency lists and names of all ten kinds.

#include <gmock/gmock.h>

#include <sstream>

#include "charts/elements/AirportElement.h"
#include "charts/elements/AirspaceElement.h"
#include "charts/elements/AirwayElement.h"
#include "charts/elements/GroundGeometryElement.h"
#include "charts/elements/MarkElement.h"
#include "charts/elements/NDBElement.h"
#include "charts/elements/ObstructionElement.h"
#include "charts/elements/POIElement.h"
#include "charts/elements/VORElement.h"
#include "charts/elements/WaypointElement.h"
#include "charts/elements/airspace/airspaceTexts.h"
#include "charts/elements/elementFactories.h"
#include "charts/elements/remarksEncoding.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/UnitConverter.h"
#include "gui/hypertext/Document.h"
#include "support/TestWindow.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// The flag of the converter chooses feet when true and metres when false.
const units::UnitConverter feet(true), metres(false);
// Separates the entries within a stored text. The pages show a line break in its place.
const std::string nextEntry = ";          ";
const std::string noDescription = R"(\T"No detailed description available."\n)";

// The raw strings keep the backslashes, so the \n at the end is two characters, a command of the
// page and not a line break.
std::string text(const std::string& content) { return R"(\T")" + content + R"("\n)"; }
std::string heading(const std::string& content) { return R"(\S1\0\135\255\0\)" + text(content) + R"(\n)"; }

// Each command is followed by a backslash, and the final n turns the last one into \n. One row
// text("a") thus gives \R\T"a"\n\n, and between two rows a double backslash appears.
std::string rows(const std::vector<std::string>& commands) {
    std::string page = R"(\R)";
    for (const std::string& command : commands) page += command + '\\';
    return page + 'n';
}

/// The short and the long one.
std::vector<std::string> labels(const IChartElement& element, const units::UnitConverter& converter = feet) {
    return {element.getIndicatedLabel(false, converter), element.getIndicatedLabel(true, converter)};
}

// The names under which the element can be found, in the order in which it gives them. The list
// may be empty, as for a mark.
std::vector<std::string> names(const IChartElement& element) {
    std::vector<std::string> all;
    for (int i = 0; i < element.getTrieInsertionNameCount(); ++i)
        all.push_back(element.getTrieInsertionName(i));
    return all;
}

}  // namespace

TEST(ElementTexts, OfAMark) {
    MarkElement mark;
    EXPECT_THAT(labels(mark), ElementsAre("unnamed", "unnamed - Mark"));
    EXPECT_THAT(names(mark), ElementsAre());
    EXPECT_EQ(mark.createHTI(feet), noDescription);
    // The description has the same keys as the mark's ini file, in alphabetical order.
    EXPECT_EQ(mark.createDescriptionString(), "Lat = 0\nLong = 0\nName = unnamed\nRem = \nType = MARK\n\n");
    // Both the separator and the two characters \n within the text have to become real line
    // breaks.
    mark.remarks = "one" + nextEntry + "two\\nthree";
    // Spelled out instead of built with rows and heading, so that the helpers are themselves
    // checked against a literal page.
    EXPECT_EQ(mark.createHTI(feet),
              "\\R\\S1\\0\\135\\255\\0\\\\T\"Remarks:\"\\n\\n\\\\T\"one\ntwo\nthree\"\\n\\n");
}

TEST(ElementTexts, OfAWaypoint) {
    WaypointElement waypoint;
    waypoint.identifier = "ABC";
    waypoint.remarks = "R";
    EXPECT_THAT(labels(waypoint), ElementsAre("ABC", "ABC - Waypoint"));
    EXPECT_THAT(names(waypoint), ElementsAre("ABC"));
    EXPECT_EQ(waypoint.createHTI(feet), rows({heading("Remarks:"), text("R")}));
    // A waypoint that is not public loses its identifier in the long label and can no longer be
    // found by name. The short label stays.
    waypoint.isPublic = false;
    EXPECT_THAT(labels(waypoint), ElementsAre("ABC", "Waypoint (non public)"));
    EXPECT_THAT(names(waypoint), ElementsAre());
}

TEST(ElementTexts, OfAnObstruction) {
    ObstructionElement mast;
    mast.topMslFt = 1200;
    mast.heightAglFt = 300;
    // 1200 ft are 365.8 m, rounded to 366. Just the long label carries the altitude.
    EXPECT_THAT(labels(mast, metres), ElementsAre("Obstruction", "366 MSL - Obstruction"));
    EXPECT_EQ(mast.createHTI(metres), rows({text("No lights available, position may be inaccurate"),
                                            heading("Altitude MSL: 366 m"), heading("Altitude AGL: 91 m")}));
    mast.knownLighting = mast.accuratePosition = true;
    mast.remarks = "R";
    EXPECT_EQ(mast.createHTI(feet), rows({text("Lights available"), heading("Altitude MSL: 1200 ft"),
                                          heading("Altitude AGL: 300 ft"), heading("Remarks:"), text("R")}));
}

TEST(ElementTexts, OfAnAirway) {
    AirwayElement airway;
    airway.name = "UL607";
    // Not available yet, so the first page must not list it although the altitude is set. With
    // neither use flag set, the page speaks of low altitudes.
    airway.mea.altitudeFt = 5000;
    EXPECT_THAT(labels(airway), ElementsAre("UL607", "UL607 - Airway"));
    EXPECT_EQ(airway.createHTI(metres), rows({text("Airway is used for low altitudes.")}));
    airway.mea.available = airway.highAltitudeUse = airway.lowAltitudeUse = true;
    // Altitude and availability. In metres the three become 1524, 305 and 3048, each rounded to
    // whole numbers.
    airway.moca = {1000, true};
    airway.maa = {10000, true};
    EXPECT_EQ(airway.createHTI(metres), rows({text("MEA (min. enroute altitude): 1524 msl"),
                                              text("MOCA (min. obstruction clearence altitude): 305 msl"),
                                              text("MAA (max. authorized altitude): 3048 msl"),
                                              text("Airway is used for high and low altitudes.")}));
}

TEST(AirwayElement, LiesHalfwayAlsoAcrossTheDateLine) {
    AirwayElement airway;
    airway.start = {10, 50};
    airway.end = {12, 52};
    EXPECT_EQ(airway.getPosition(), (ChartPosition{11, 51}));
    // From 177 to -179 it is 4 degrees across the date line, so the middle is 179. The plain
    // average of the two would be -1, on the other side of the earth.
    airway.start.longitude = 177;
    airway.end.longitude = -179;
    EXPECT_EQ(airway.getPosition(), (ChartPosition{179, 51}));
}

TEST(ElementTexts, OfAPointOfInterest) {
    POIElement place;
    place.name = "Hochkamm";
    place.kind = POIElement::PEAK;
    place.altitudeFt = 9718;
    EXPECT_THAT(labels(place), ElementsAre("Hochkamm", "Hochkamm 9718 ft MSL (peak)"));
    EXPECT_EQ(labels(place, metres)[1], "Hochkamm 2962 m MSL (peak)");
    // The marker for a missing altitude removes the number together with its unit and "MSL".
    place.altitudeFt = POIElement::noAltitude;
    // A number outside the enumeration has to give an empty kind between the brackets, not a read
    // beyond the names.
    place.kind = static_cast<POIElement::POIType>(200);
    EXPECT_EQ(labels(place)[1], "Hochkamm ()");
    EXPECT_EQ(POIElement::getTypeFromString("LAKE_10"), 23);
    EXPECT_EQ(POIElement::getTypeFromString(""), 25);
}

TEST(ElementTexts, OfAVOR) {
    VORElement vor;
    vor.identifier = "ABC";
    vor.name = "ALPHA";
    vor.frequency = {112, 500};
    vor.kind = VORElement::VORDME;
    EXPECT_THAT(labels(vor), ElementsAre("ABC", "ABC - ALPHA - VORDME"));
    EXPECT_THAT(names(vor), ElementsAre("ABC", "ALPHA"));
    // Without remarks, stations and channel the page still has two rows, the fallback text and an
    // empty one.
    EXPECT_EQ(vor.createHTI(feet), rows({noDescription, text("")}));
    EXPECT_EQ(vor.getNavFrequencies(), (FrequencyMap{{"VOR", {{112, 500}}}}));

    vor.kind = VORElement::VORTAC;
    vor.tacanChannel = "72X";
    vor.flightServiceStations = "A" + nextEntry + "B";
    vor.remarks = "R";
    // The channel stands in the key, and its frequency is the placeholder {0, 0}. The VOR's own
    // frequency keeps a separate entry.
    EXPECT_EQ(vor.getNavFrequencies(), (FrequencyMap{{"TACAN: 72X", {{0, 0}}}, {"VOR", {{112, 500}}}}));
    EXPECT_EQ(vor.createHTI(feet), rows({text("Tacan channel: 72X"), heading("FSS:"), text("A\nB"), text(""),
                                         heading("Remarks:"), text("R")}));

    // An invalid kind is still labelled as a VOR but offers no frequencies, not even the TACAN
    // channel set above.
    vor.kind = static_cast<VORElement::Kind>(-3);
    EXPECT_EQ(labels(vor)[1], "ABC - ALPHA - VOR");
    EXPECT_TRUE(vor.getNavFrequencies().empty());
}

TEST(ElementTexts, OfAnNDB) {
    NDBElement ndb;
    ndb.frequencyKHz = 99;
    EXPECT_THAT(labels(ndb), ElementsAre("0000", "0000 - unnamed - NDB"));
    // The map holds pairs of MHz and kHz. The NDB writes its frequency into the key instead and
    // leaves the pair at {0, 0}.
    EXPECT_EQ(ndb.getNavFrequencies(), (FrequencyMap{{"NDB: 99 khz", {{0, 0}}}}));
    EXPECT_EQ(ndb.getFormattedFrequency(), "099");
    EXPECT_EQ(ndb.createHTI(feet), noDescription);
}

TEST(ElementTexts, OfGroundGeometry) {
    GroundGeometryElement ground;
    ground.kind = GroundGeometryElement::LAKE;
    EXPECT_THAT(labels(ground), ElementsAre("Lake", "Lake"));
    EXPECT_EQ(ground.createHTI(feet), text("Lake"));
    // A number without a name of its own, so the label falls back to the name of the element
    // alone.
    ground.kind = static_cast<GroundGeometryElement::Kind>(21);
    ground.name = "09/27";
    EXPECT_THAT(labels(ground), ElementsAre("09/27", "09/27"));

    ground.kind = GroundGeometryElement::RUNWAY;
    ground.description = "D";
    ground.altitudeFt = 1000;
    // Weights are stored in units of 100 kg: 57 is shown as 5700 kg, and 12 as 1200 kg.
    ground.maxWeight = 57;
    ground.maxWeightPerTire = 12;
    // The description prints the whole number, 65538, but takes the width from the lower 16 bits:
    // 2 * 15258 = 30516 square metres.
    ground.additionalData = 0x10002;
    EXPECT_THAT(labels(ground), ElementsAre("09/27", "Runway: 09/27"));
    EXPECT_EQ(ground.createHTI(metres),
              text("Runway: 09/27\n\nRemarks: D\n\nElevation: 305\n\nMax. weight: 5700 kg\n\n"
                   "Max. weight per tire: 1200 kg"));
    EXPECT_EQ(ground.createDescriptionString(),
              "type: 19\ngeotype: 0\naltitude (ft): 1000\nadditionalData: 65538\nmaxWeight (kg): 5700\n"
              "maxWeightPerTire (kg): 1200\nname: 09/27\ndescription: D\n#vertices: 0\nbbArea (m^2): 0\n"
              "polyArea (m^2): 0\nwidth as area (m^2): 30516");
}

TEST(ElementTexts, OfAnAirspace) {
    AirspaceElement airspace;
    airspace.airspaceClass = "C";
    airspace.name = "ALPHA";
    airspace.excludes = true;
    airspace.topFt = AirspaceElement::noLimit;
    // A bottom of 0 ft reads SFC and the missing limit UNL. The exclusion shows in the long label
    // only.
    EXPECT_THAT(labels(airspace), ElementsAre("Class C", "EXCLUDED from Class: C\n[SFC - UNL]\nALPHA"));

    airspace.excludes = false;
    airspace.bottomFt = 1500;
    airspace.topFt = 4500;
    airspace.topReference = AirspaceElement::FL;
    // The character 2 starts the hidden part of the remarks, pairs of key and value between
    // semicolons. The page turns them into rows, joins fn and fr to "Tower: 118.1", and shows no
    // remarks heading because nothing stands before the character.
    airspace.remarks = "\x02t=7000;m=123.45;fr=118.1;fn=Tower";
    // With metres even a flight level is converted: 4500 ft become 1372 and keep the FL.
    EXPECT_EQ(airspace.createAltitudeLabel(metres), "[457MSL - 1372 FL]");
    EXPECT_EQ(airspace.createHTI(feet),
              rows({text("Airspace Class: C\n[1500MSL - 4500 FL]\nALPHA"), text("Transponder Code: 7000"),
                    text("Monitor Frequency: 123.45"), text("Tower: 118.1"), heading("Class description:"),
                    text("Class C airspace:"),
                    text("Please check the applicable laws and official publications to get detailed "
                         "informations for a safe and lawful airspace usage.\n")}));
    EXPECT_THAT(airspace.createDescriptionString(),
                testing::EndsWith("\nTop: 4500FL\nBottom: 1500MSL\n#Vertices: 0\n"));

    airspace.airspaceClass = "OTA";
    // The literal is split because f is a hexadecimal digit and would otherwise be taken into the
    // \x02 escape. Without fr the name in fn has nothing to announce, so "Tower" must not appear.
    airspace.remarks =
        "\x02"
        "fn=Tower";
    // An unknown reference leaves the number without a suffix, as in "[1500 - 4500 FL]".
    airspace.bottomReference = static_cast<AirspaceElement::AltitudeReference>(3);
    EXPECT_THAT(airspace.createHTI(feet), HasSubstr(text("Oceanic transition area.")));
    EXPECT_THAT(airspace.createHTI(feet), Not(HasSubstr("Tower")));
    EXPECT_EQ(airspace.createAltitudeLabel(feet), "[1500 - 4500 FL]");
}

TEST(ElementTexts, OfATrafficPattern) {
    AirspaceElement pattern;
    pattern.airspaceClass = "TP";
    pattern.name = "ALPHA";
    // The top is still 0 ft here, so the long label leaves the altitude out.
    EXPECT_THAT(labels(pattern), ElementsAre("TP", "Traffic Pattern"));
    pattern.topFt = 1800;
    pattern.remarks =
        "R\x02"
        "fr=122.5";
    EXPECT_EQ(labels(pattern)[1], "Traffic Pattern\n1800 MSL");
    // The text before the character 2 comes under the remarks heading, and a frequency without fn
    // gets the plain word "Frequency".
    EXPECT_EQ(pattern.createHTI(feet), rows({text("Traffic Pattern: 1800 MSL"), heading("Remarks:"),
                                             text("R"), text("Frequency: 122.5")}));
}

TEST(AirspaceTexts, LimitsAreInTheUsersUnit) {
    AirspaceElement airspace;
    airspace.topFt = AirspaceElement::noLimit;
    EXPECT_EQ(createLimitsLine(airspace, feet), "SFC - UNL");
    airspace.bottomFt = 2500;
    airspace.topFt = 6500;
    airspace.topReference = AirspaceElement::FL;
    // In feet a flight level is given in hundreds, so 6500 becomes FL65. In metres the same limit
    // is written as a converted altitude, 1981 FL.
    EXPECT_EQ(createLimitsLine(airspace, feet), "2500MSL - FL65");
    EXPECT_EQ(createLimitsLine(airspace, metres), "762MSL - 1981 FL");
    airspace.airspaceClass = "TP";
    airspace.topFt = 1000;
    airspace.topReference = AirspaceElement::AGL;
    // A traffic pattern shows its top alone, although the bottom is still at 2500 ft.
    EXPECT_EQ(createLimitsLine(airspace, feet), "1000 AGL");
}

// In these cases a name ending in TMZ shows t and m and ignores fr, while one ending in RMZ shows
// fn with fr and ignores t. A name without a frequency gives an empty label. The line break at the
// end comes with the monitor frequency.
TEST(AirspaceTexts, TheLabelTellsWhatToSetBeforeEntering) {
    const std::tuple<std::string, RemarksExtension, std::string> cases[] = {
        {"North TMZ", {{"t", "7000"}, {"m", "123.450"}}, "Code: 7000\nMonitor: 123.450\n"},
        {"North TMZ", {{"m", "123.450"}, {"fr", "118.000"}}, "Monitor: 123.450\n"},
        {"North TMZ", {{"t", "7000"}}, "Code: 7000"},
        {"North RMZ", {{"t", "7000"}, {"fn", "Info"}, {"fr", "118.000"}}, "Info:\n118.000"},
        {"North RMZ", {{"fn", "Info"}}, ""},
    };
    AirspaceElement airspace;
    airspace.airspaceClass = "RAS";
    for (const auto& [name, extension, label] : cases) {
        airspace.name = name;
        // The extension replaces the remarks of the case before, so that the shared airspace
        // carries no keys over.
        airspace.remarks = addExtensionsToRemark("", extension);
        EXPECT_EQ(createRadioLabel(airspace), label);
    }
}

TEST(AirspaceElement, PrintsItselfWithoutVertices) {
    AirspaceElement airspace;
    airspace.vertices = {{0, 0}, {1, 1}};
    EXPECT_TRUE(airspace.recalculateBoundingBox());
    testing::internal::CaptureStdout();
    airspace.print();
    const std::string printed = testing::internal::GetCapturedStdout();
    // One degree each way at the equator is about 111.2 km, and its square is 1.236e10 square
    // metres. Since the text ends here, the vertices are not listed.
    EXPECT_THAT(printed, testing::EndsWith("name = \n\nbbAvail: 1 bbArea: 1.23643e+10\n"));
}

// The local type is what follows the last blank. A blank at the very end gives nothing, and so
// does a word of 20 letters, as 19 is the longest accepted.
TEST(AirspaceElement, HasItsLocalTypeAtTheEndOfItsName) {
    const std::string longest(19, 'X');
    const std::pair<std::string, std::string> cases[] = {
        {"XYZ GLIDER", "GLIDER"},  {"A B", "B"},         {"AB ", ""}, {" ", ""},
        {"A " + longest, longest}, {"A X" + longest, ""}};
    for (const auto& [name, localType] : cases) EXPECT_EQ(extractRASLocalType(name), localType) << name;
}

TEST(ElementTexts, OfAnAirportThatTellsLittle) {
    AirportElement airport;
    // A new airport has "0000" as identifier. With an empty one the labels use the name.
    airport.identifier = "";
    airport.heliport = true;
    // The other values stay at their defaults, so the page names the length and the surface as
    // unknown. 45 ft are 13.7 m, shown as 14.
    airport.runways.emplace_back().widthFt = 45;
    EXPECT_THAT(labels(airport), ElementsAre("unnamed", "unnamed - Heliport"));
    EXPECT_EQ(airport.createHTI(metres),
              rows({text("uncontrolled (or no known tower) heliport"), heading("Warning: Unknown accuracy."),
                    heading("Elevation: - "), heading("RWY: 36-18"),
                    text("unknown x 14 m (unknown surface)\nNo known lights available")}));
    // An accuracy outside the enumeration has to give the medium warning instead of reading beyond
    // the texts.
    airport.accuracy = static_cast<Accuracy>(-1);
    airport.trafficPatternAltitudeFt = 1000;
    EXPECT_THAT(airport.createHTI(metres), HasSubstr("Warning: Medium accuracy."));
    // The altitude of the pattern stays in feet even with the metric converter.
    EXPECT_THAT(airport.createHTI(metres), HasSubstr(text("Traffic pattern: 1000 feet; ")));
}

TEST(ElementTexts, OfAnAirportThatTellsAll) {
    AirportElement airport;
    airport.identifier = "EDXX";
    airport.name = "Bad Musterstadt-Nord";
    airport.isPrivate = airport.towered = airport.military = airport.closed = airport.glider = true;
    airport.accuracy = GOOD_ACCURACY;
    airport.elevationFt = 1200;
    airport.fuel = "100LL";
    // The hidden part adds XYZ and GPS1 to the names by which the airport is found, but the page
    // shows just the first, as IATA code.
    airport.remarks = "A" + nextEntry + "B\x02i=XYZ;g=GPS1";
    Runway& runway = airport.runways.emplace_back();
    runway.surface = Runway::GRASS;
    // The second end gets no name, so it is called 27 after the opposite direction, 90 + 180 = 270
    // degrees.
    runway.directionDeg = 90;
    runway.lengthFt = 2000;
    runway.widthFt = 100;
    runway.lighted = true;
    // A quote would close the text command of the page, so it is shown as an apostrophe.
    runway.ends[0].name = "09\"L";
    runway.ends[0].trafficPattern = RunwayEnd::LEFT_HAND;
    // Approaches of the same name at one end share an entry, which then holds both frequencies in
    // order.
    runway.ends[1].approaches = {{"ILS", {110, 300}}, {"ILS", {111, 100}}};

    EXPECT_THAT(labels(airport), ElementsAre("EDXX", "EDXX - Bad Musterstadt-Nord - Airport"));
    EXPECT_THAT(names(airport),
                ElementsAre("EDXX", "Bad Musterstadt-Nord", "Bad", "Musterstadt", "Nord", "XYZ", "GPS1"));
    EXPECT_EQ(airport.getNavFrequencies(), (FrequencyMap{{"RWY 27 ILS", {{110, 300}, {111, 100}}}}));
    EXPECT_EQ(
        airport.createHTI(feet),
        rows({text("private towered military closed airport (special e.g. glider/ultralight activities)"),
              heading("Elevation: 1200 ft "), heading("RWY: 09'L-27"),
              text("2000 x 100 ft (grass)\nLights available"),
              text("Traffic pattern: RWY 09'L: left, RWY 27: unknown"), heading("Fuel: 100LL"),
              heading("Remarks:"), text("A\nB\nIATA Code: XYZ")}));
}

// Names are also split into words. A single letter counts only as the last word: "C" and "Y" are
// found, "X" is not. The backslash separates words as well.
TEST(AirportElement, IsFoundBySingleLettersOnlyAtTheEnd) {
    AirportElement airport;
    airport.identifier = "AB\\C";
    airport.name = "X Y";
    EXPECT_THAT(names(airport), ElementsAre("AB\\C", "X Y", "AB", "C", "Y"));
}

TEST(ElementTexts, CannotBreakTheirPage) {
    TestWindow window;
    Document document(window.device);
    IniFile ini;
    ini.set("", "RunCnt", "1");
    // Each kind picks the keys it knows from this one file. The value is set directly and not
    // parsed, so the real line break in it reaches the element.
    for (const char* key : {"Rem", "description", "name", "Class", "Fuel", "FSS", "Tacan"})
        ini.set("", key, "5\" high\n#2 \\n\\F and more\\");
    for (const IChartElementFactory* factory : getElementFactories()) {
        const auto element = factory->Create();
        element->setFromIni(ini);
        document.setHTI(element->createHTI(feet));
        std::ostringstream shown;
        document.print(shown);
        if (element->getType() == IChartElement::POI) {
            EXPECT_THAT(shown.str(), HasSubstr("n/A"));
        } else {
            // The quote becomes an apostrophe, a backslash becomes a slash, and a # at the start
            // of a line gets a blank before it, so none of them acts as a command when the
            // document parses the page.
            EXPECT_THAT(shown.str(), HasSubstr("5' high\n #2 ")) << factory->getStringDescriptor();
            EXPECT_THAT(shown.str(), HasSubstr("/F and more/")) << factory->getStringDescriptor();
        }
    }
}
