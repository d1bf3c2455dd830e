// Knowing and joining two descriptions of one thing.

#include <gtest/gtest.h>

#include "charts/elements/AirportElement.h"
#include "charts/elements/NDBElement.h"
#include "charts/elements/VORElement.h"
#include "charts/elements/WaypointElement.h"
#include "charts/elements/remarksEncoding.h"
#include "foundation/geo/geodesy.h"
#include "foundation/text/strings.h"

namespace {

template <class Element>
Element placed(const char* identifier, double metresNorth) {
    Element element;
    element.identifier = identifier;
    // Moving along a meridian keeps the distance simple, as a degree of latitude has the same
    // length everywhere in this conversion.
    element.position = {8, 49 + metresNorth / metresPerDegree};
    return element;
}

// The limit is 3 km, tried one metre to either side. Letter case matters, and an element of
// another class isn't equal even with the same identifier at the same place.
template <class Element>
void expectEqualByIdentifierAndPlace() {
    const auto element = placed<Element>("ABC", 0);
    EXPECT_TRUE(element.equals(placed<Element>("ABC", 2999)));
    EXPECT_FALSE(element.equals(placed<Element>("ABC", 3001)));
    EXPECT_FALSE(element.equals(placed<Element>("abc", 0)));
    EXPECT_FALSE(element.equals(placed<AirportElement>("ABC", 0)));
}

Runway runwayOf(Accuracy accuracy, int lengthFt) {
    Runway runway;
    runway.accuracy = accuracy;
    runway.lengthFt = lengthFt;
    return runway;
}

/// With '|' for the byte that begins an extension.
std::string remark(std::string_view text) { return replaceString(text, "|", "\x02"); }

}  // namespace

TEST(RemarksExtension, IsReadBehindTheLastMark) {
    // An entry ends at a semicolon only once its equals sign has been seen, so "a;b=c" has the key
    // "a;b". Later equals signs belong to the value, and of two equal keys the first counts. A
    // backslash makes the next character a plain one. An entry without an equals sign, or one
    // ending in a lone backslash, is dropped.
    const struct {
        const char *remark, *text;
        RemarksExtension extension;
    } cases[] = {
        {"", "", {}},
        {"k=v", "k=v", {}},
        {"A|", "A", {}},
        {"ABC|i=XYZ;g=ABCD", "ABC", {{"i", "XYZ"}, {"g", "ABCD"}}},
        {"|k=1;k=2;", "", {{"k", "1"}}},
        {"|a;b=c;k=v=w;=v;e=", "", {{"a;b", "c"}, {"k", "v=w"}, {"", "v"}, {"e", ""}}},
        {R"(|a\=b=c\;d\\\n)", "", {{"a=b", "c;d\\n"}}},
        {"|k", "", {}},
        {"|k=v\\", "", {}},
        {"x|a=1|b=2", "x|a=1", {{"b", "2"}}},
    };
    for (const auto& expected : cases) {
        // Starts with other content to show that the text is overwritten, even by an empty one.
        std::string text = "old";
        RemarksExtension extension;
        parseRemarksExtension(remark(expected.remark), &text, &extension);
        EXPECT_EQ(text, remark(expected.text));
        EXPECT_EQ(extension, expected.extension) << expected.remark;
        // The end is the position of the last mark, or the whole length if there is none.
        EXPECT_EQ(findEndOfRealRemarks(remark(expected.remark)), static_cast<int>(text.size()));
    }
}

TEST(RemarksExtension, IsWrittenAndMerged) {
    // A new extension replaces the old one instead of joining it, but an empty one leaves it in
    // place.
    EXPECT_EQ(addExtensionsToRemark(remark("x|a=1"), {{"b", "2"}}), remark("x|b=2"));
    EXPECT_EQ(addExtensionsToRemark(remark("x|a=1"), {}), remark("x|a=1"));
    // For a key in both remarks the second one wins: i=1 and i=3 become 3, and t=2 stays. An
    // entirely empty remark yields the other unchanged. If it has an extension but no text, the
    // separator is still put in front. Escapes are written back.
    const char* const cases[][3] = {
        {"A", "B", "A B"},       {"", "B|i=1", "B|i=1"},
        {"A|i=1", "", "A|i=1"},  {"A|i=1;t=2", "B|i=3", "A B|i=3;t=2"},
        {"|i=1", "B", " B|i=1"}, {R"(A|a\=b=c\;d\\)", "B", R"(A B|a\=b=c\;d\\)"},
    };
    for (const auto& [first, second, merged] : cases)
        EXPECT_EQ(mergeRemarksWithExtensions(remark(first), " ", remark(second)), remark(merged));
}

TEST(ElementMerging, KnowsRadioAidsAndWaypointsByIdentifierAndPlace) {
    expectEqualByIdentifierAndPlace<VORElement>();
    expectEqualByIdentifierAndPlace<NDBElement>();
    expectEqualByIdentifierAndPlace<WaypointElement>();
    // Both are as constructed, so the class alone may decide.
    EXPECT_FALSE(VORElement().equals(NDBElement()));
}

TEST(ElementMerging, CompletesAVOR) {
    VORElement vor, other = placed<VORElement>("ABC", 0);
    other.name = "ALPHA";
    other.frequency = {113, 500};
    other.remarks = "X";
    other.tacanChannel = "72X";
    other.lowAltitudeUse = true;
    other.magneticVariationDeg = 2.5;
    vor.flightServiceStations = other.flightServiceStations = "F";
    // The first merge fills gaps. The separator goes before the X even though there were no own
    // remarks.
    vor.merge(other);
    // Now the VOR has values of its own, and different ones must not replace them. Equal remarks
    // must not be appended a second time.
    other.frequency = {112, 300};
    other.magneticVariationDeg = 4;
    other.remarks = vor.remarks;
    vor.merge(other);
    // The default identifier isn't a gap to be filled, unlike the name.
    EXPECT_EQ(vor.identifier, "0000");
    EXPECT_EQ(vor.name, "ALPHA");
    EXPECT_EQ(vor.frequency, (Frequency{113, 500}));
    EXPECT_EQ(vor.remarks, " X");
    EXPECT_EQ(vor.flightServiceStations, "F");
    EXPECT_EQ(vor.tacanChannel, "72X");
    EXPECT_TRUE(vor.lowAltitudeUse && !vor.highAltitudeUse);
    EXPECT_EQ(vor.magneticVariationDeg, 2.5);

    // Rows are the own kind, columns the other's. Equal kinds stay, 0 and 2 give 2 in either
    // order, and the remaining pairs give 1.
    const int mergedKinds[4][4] = {{0, 1, 2, 1}, {1, 1, 1, 1}, {2, 1, 2, 1}, {1, 1, 1, 3}};
    for (int own = 0; own < 4; ++own) {
        for (int others = 0; others < 4; ++others) {
            // Set anew for each pair, because the merge before may have changed it.
            vor.kind = static_cast<VORElement::Kind>(own);
            other.kind = static_cast<VORElement::Kind>(others);
            vor.merge(other);
            EXPECT_EQ(vor.kind, mergedKinds[own][others]) << own << " with " << others;
        }
    }
}

TEST(ElementMerging, CompletesAnNDBButKeepsItsName) {
    NDBElement ndb, other;
    other.name = "BRAVO";
    other.frequencyKHz = 350;
    // A frequency of 0 or below counts as unknown and is filled in, while 415 stays.
    for (const auto& [own, merged] : {std::pair{0, 350}, {-1, 350}, {415, 415}}) {
        ndb.frequencyKHz = own;
        ndb.merge(other);
        EXPECT_EQ(ndb.frequencyKHz, merged);
    }
    // The default name counts as a name. It has to be emptied before another can take its place.
    EXPECT_EQ(ndb.name, "unnamed");
    ndb.name.clear();
    // An element of another class must leave the name empty, or BRAVO couldn't fill it.
    ndb.merge(VORElement());
    ndb.merge(other);
    EXPECT_EQ(ndb.name, "BRAVO");
}

TEST(ElementMerging, JoinsTheRemarksAndFlagsOfWaypoints) {
    // Different texts are joined by a line break, equal ones appear once, and an empty one adds no
    // break.
    const char* const cases[][3] = {{"A", "B", "A\nB"}, {"A", "A", "A"}, {"", "B", "B"}, {"A", "", "A"}};
    for (const auto& [own, others, merged] : cases) {
        WaypointElement waypoint, other;
        waypoint.remarks = own;
        other.remarks = others;
        other.isPublic = false;
        other.reportingPoint = true;
        waypoint.merge(other);
        EXPECT_EQ(waypoint.remarks, merged);
        // A flag is set if either waypoint has it: public from the own, reporting point from the
        // other.
        EXPECT_TRUE(waypoint.isPublic && waypoint.reportingPoint && !waypoint.usedByAirways);
    }
}

TEST(ElementMerging, KnowsAirportsByIdentifierNameAndPlace) {
    const struct {
        const char *own, *others;
        bool heliports;
        // The order matters: an empty own identifier allows 1500 m against "A", but "A" allows an
        // empty one just 100 m.
        double limitMetres;
    } cases[] = {{"A", "B", true, 5},   {"A", "A", true, 100},  {"A", "A", false, 9000},
                 {"", "", false, 1500}, {"", "A", false, 1500}, {"A", "", false, 100}};
    for (const auto& [own, others, heliports, limitMetres] : cases) {
        // Half a metre inside the limit has to match, half a metre outside must not.
        for (const double beyond : {-0.5, 0.5}) {
            auto airport = placed<AirportElement>(own, 0),
                 other = placed<AirportElement>(others, limitMetres + beyond);
            airport.heliport = other.heliport = heliports;
            EXPECT_EQ(airport.equals(other), beyond < 0) << own << " and " << others << " at " << limitMetres;
        }
    }
    // Apart from being closed, the two are the same.
    AirportElement closed;
    closed.closed = true;
    EXPECT_FALSE(closed.equals(AirportElement()));
}

TEST(ElementMerging, CompletesAnAirport) {
    AirportElement airport, other;
    airport.name = "";
    airport.comFrequencies = {{"INFO", {{122, 500}}}};
    airport.runways = {runwayOf(LOW_ACCURACY, 1000)};
    // Makes a sketch of one runway before the merge, so that a stale one would be noticed at the
    // end.
    airport.rebuildSketch();
    ASSERT_EQ(airport.getTrieInsertionNameCount(), 1);
    other.name = "Other";
    other.elevationFt = 1200;
    other.accuracy = GOOD_ACCURACY;
    other.closed = other.towered = true;
    other.comFrequencies = {{"TWR", {{122, 500}, {118, 100}}}, {"RADIO", {{122, 500}}}};
    other.runways = {runwayOf(GOOD_ACCURACY, 2000), runwayOf(LOW_ACCURACY, 3000)};

    airport.merge(other);
    EXPECT_EQ(airport.elevationFt, 1200);
    EXPECT_EQ(airport.accuracy, GOOD_ACCURACY);
    EXPECT_TRUE(airport.towered && !airport.closed);
    // 122.5 is already known as INFO and isn't taken over again under other names. TWR therefore
    // brings just 118.1, and RADIO, with nothing left, doesn't appear.
    EXPECT_EQ(airport.comFrequencies, (FrequencyMap{{"INFO", {{122, 500}}}, {"TWR", {{118, 100}}}}));
    EXPECT_EQ(airport.getTrieInsertionName(1), "Other");
    EXPECT_EQ(airport.runways.size(), 1u);

    // With a LOW_ACCURACY runway among them, the other's runways left the own one in place. Now
    // both replace it, giving 2 rather than 3.
    other.runways[1].accuracy = MEDIUM_ACCURACY;
    airport.merge(other);
    const AirportElement moved = std::move(airport);
    ASSERT_EQ(moved.getSketch()->getRunwaySketchCount(), 2);
    // The sketch points into the vector of runways, so these pointers must still be right after
    // the airport is moved.
    EXPECT_EQ(moved.getSketch()->getRunwaySketch(1).runway, &moved.runways[1]);
}
