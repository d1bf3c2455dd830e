// What elements are called on the map and in lists.

#include "charts/elements/AirwayElement.h"
#include "charts/elements/NDBElement.h"
#include "charts/elements/ObstructionElement.h"
#include "charts/elements/VORElement.h"
#include "charts/elements/WaypointElement.h"
#include "charts/elements/remarksEncoding.h"
#include "foundation/text/UnitConverter.h"
#include "renderers/Easel.h"
#include "renderers/POIRenderer.h"
#include "renderers/airport/airportTexts.h"

using Lines = std::vector<std::string>;

// The expected heights further down, such as 2100 ft MSL, are what the renderers write when handed
// this converter.
static const units::UnitConverter inFeet(true);

TEST(AirportTexts, TheStationToCallIsTheOneWithTheBestKeyword) {
    // Pairs an airport's stations with the one to be chosen. The airport is EDDS Stuttgart, so
    // edds beats ATIS and RDO although its letters are small, and Stuttgart Radio beats a bare
    // RADIO. LANGEN INFORMATION loses even to ATIS. Between B INFO and A INFO the alphabet
    // decides, not the order of entry.
    const std::pair<Lines, std::string> cases[] = {
        {{"LANGEN INFORMATION", "TOWER", "ATIS"}, "TOWER"},
        {{"STUTTGART TOWER", "TOWER"}, "TOWER"},
        {{"A Tower", "Main/Twr"}, "Main/Twr"},
        {{"RADIO", "Stuttgart Radio"}, "Stuttgart Radio"},
        {{"ATIS", "edds", "RDO"}, "edds"},
        {{"ATIS", "LANGEN INFORMATION"}, "ATIS"},
        {{"GND", "APPROACH"}, "APPROACH"},
        {{"B INFO", "A INFO"}, "A INFO"},
        {{"CNTR", "RDO", "UNIC"}, "UNIC"},
        {{"ACC", "AFIS"}, "AFIS"},
        {{"ATIS", "MF", "RDO"}, "MF"},
        {{"CNTR", "MULT"}, "MULT"},
    };
    for (const auto& [stations, best] : cases) {
        // Made anew for each case, or the stations of earlier cases would compete too.
        AirportElement airport;
        airport.identifier = "EDDS";
        airport.name = "Stuttgart";
        for (const std::string& station : stations) airport.comFrequencies[station] = {};
        EXPECT_EQ(findBestFrequencyForIndication(airport).first, best);
    }
}

TEST(AirportTexts, LongNamesAreCutBetweenWordsOrLetters) {
    // Fifteen letters still fit, while sixteen are cut to five and two dots. Frankfurt am Main
    // Airport is cut at a space, but Bad Neuenahr-Ahrweiler is not cut after Bad. In UTF-8 an ü
    // takes two bytes: in Oberübelhausenfeld it would be split after the fifth byte, so only four
    // letters stay, whereas Obermühlhausenfeld keeps five.
    const std::pair<std::string, std::string> cases[] = {
        {"Stuttgart", "Stuttgart\nEDDS"},
        {"Frankfurt am Main Airport", "Frankfurt am..\nEDDS"},
        {"ABCDEFGHIJKLMNO", "ABCDEFGHIJKLMNO\nEDDS"},
        {"ABCDEFGHIJKLMNOP", "ABCDE..\nEDDS"},
        {"Bad Neuenahr-Ahrweiler", "Bad N..\nEDDS"},
        {"Obermühlhausenfeld", "Oberm..\nEDDS"},
        {"Oberübelhausenfeld", "Ober..\nEDDS"},
        {"", "\nEDDS"},
    };
    AirportElement airport;
    airport.identifier = "EDDS";
    for (const auto& [name, label] : cases) {
        airport.name = name;
        // At 0.2 the name still has its line, even an empty one. Just above, only the identifier
        // is left.
        EXPECT_EQ(createAirportLabel(airport, 0.2), label);
        EXPECT_EQ(createAirportLabel(airport, 0.21), "EDDS");
    }
}

TEST(PlaceNames, AreBrokenNearTheMiddleOrCut) {
    // A line break replaces the space or hyphen at which a name is broken. Rothenburgoberd am
    // Bachle has 25 characters and spaces at 15 and 18, and the one nearer the middle is taken.
    // Thirty-five x offer no such place and are cut to 18 and two dots. In the last case the first
    // word stays whole and the second shrinks to the dots.
    const std::pair<std::wstring, std::wstring> cases[] = {
        {L"Bad Wurzach-A", L"Bad Wurzach-A"},
        {L"Rothenburgoberd am Bachle", L"Rothenburgoberd\nam Bachle"},
        {L"Garmisch-Partenkirchen", L"Garmisch\nPartenkirchen"},
        {L"abcdefghijkl m_opq", L"abcdefghijkl\nm_opq"},
        {std::wstring(35, L'x'), std::wstring(18, L'x') + L".."},
        {std::wstring(27, L'x') + L" yyyyyy", std::wstring(27, L'x') + L"\n.."},
    };
    for (const auto& [name, fitted] : cases) EXPECT_EQ(POIRenderer::fitName(name), fitted);
}

TEST_F(Easel, EachKindHasItsTitlesAndListEntry) {
    // Checks the four texts of one element. The details are asked for with true, the longer form;
    // the shorter one is checked separately where it differs.
    const auto expectTexts = [&](const IChartElement& element, const std::wstring& title,
                                 const std::wstring& subtitle, const std::string& label,
                                 const Lines& details) {
        IChartElementRenderer& renderer = rendererOf(element);
        EXPECT_EQ(renderer.getTitles(element, inFeet).title, title);
        EXPECT_EQ(renderer.getTitles(element, inFeet).subtitle, subtitle);
        EXPECT_EQ(renderer.getSelectionListLabel(element, inFeet), label);
        EXPECT_EQ(renderer.getSelectionListDetails(element, inFeet, true), details);
    };

    AirportElement airport;
    // Emptied by hand because a new element may bring texts of its own, as the NDB below does with
    // 0000 and unnamed. Without either text the title is put together from the two flags.
    airport.identifier = airport.name = "";
    airport.heliport = airport.isPrivate = true;
    expectTexts(airport, L"Private Heliport", L"", "", {});
    airport.identifier = "EDDN";
    airport.name = "Nürnberg";
    // The second number counts thousandths and is padded to three digits, so 121 and 50 give
    // 121.050.
    airport.comFrequencies = {{"TOWER", {{118, 800}, {121, 50}}}};
    expectTexts(airport, L"EDDN Nürnberg", L"118.800, 121.050 TOWER\n", "EDDN",
                {"Nürnberg", "TOWER", "118.800, 121.050"});
    // Two entries remain of the three above.
    EXPECT_EQ(rendererOf(airport).getSelectionListDetails(airport, inFeet, false).size(), 2u);

    AirspaceElement airspace;
    // The title shows this class, but the list label is TMZ, which occurs only in the name. The
    // lower limit is not set and reads SFC.
    airspace.airspaceClass = "RAS";
    airspace.name = "North TMZ";
    airspace.topFt = 4500;
    // The entries t, fn and fr come back as the last three details, after the name and the limits.
    airspace.remarks = addExtensionsToRemark("", {{"t", "7000"}, {"fn", "Info"}, {"fr", "118.000"}});
    expectTexts(airspace, L"Airspace RAS [SFC - 4500 MSL]", L"North TMZ", "TMZ",
                {"North TMZ", "SFC - 4500 MSL", "Code: 7000", "Info: ", "118.000"});
    // The short form drops the name and what the remarks hold.
    EXPECT_EQ(rendererOf(airspace).getSelectionListDetails(airspace, inFeet, false), Lines{"SFC - 4500 MSL"});

    VORElement vor;
    vor.identifier = "ERL";
    vor.name = "Erlangen";
    vor.frequency = {113, 50};
    vor.kind = VORElement::VORDME;
    vor.tacanChannel = "85X";
    expectTexts(vor, L"ERL Erlangen", L"VORDME: 113.050 / 85X", "VOR/DME: ERL", {"113.050 / 85X"});
    // The frequency is still set, but a TACAN shows its channel alone.
    vor.kind = VORElement::TACAN;
    expectTexts(vor, L"ERL Erlangen", L"TACAN: 85X", "TACAN: ERL", {"85X"});
    // This kind is called a plain VOR, yet keeps both frequency and channel.
    vor.kind = VORElement::Kind(9);
    expectTexts(vor, L"ERL Erlangen", L"VOR: 113.050 / 85X", "VOR: ERL", {"113.050 / 85X"});

    NDBElement ndb;
    ndb.frequencyKHz = 415;
    expectTexts(ndb, L"0000 unnamed", L"NDB: 415 kHz ", "NDB: 0000", {"415 kHz"});
    expectTexts(WaypointElement(), L"0000", L"Waypoint", "WPT: 0000", {});
    EXPECT_EQ(rendererOf(AirwayElement()).getTitles(AirwayElement(), inFeet).subtitle, L"Airway");

    ObstructionElement mast;
    // The title gives both heights, the list label only the one above sea level.
    mast.topMslFt = 2100;
    mast.heightAglFt = 600;
    expectTexts(mast, L"Altitude MSL: 2100 ft AGL: 600 ft", L"Obstacle", "2100 ft MSL", {});

    POIElement peak;
    peak.name = "Zugspitze";
    peak.kind = POIElement::PEAK;
    peak.altitudeFt = 9718;
    expectTexts(peak, L"Zugspitze", L"", "Peak: Zugspitze\n(9718ft)", {});
    peak.kind = POIElement::NONE;
    peak.name = "";
    // With this value the label has no height in brackets, and without kind and name nothing is
    // left of it.
    peak.altitudeFt = POIElement::noAltitude;
    expectTexts(peak, L"", L"", "", {});
}
