/*
 * Checks the text and level of the traffic warning for targets placed around the own aircraft. A
 * test adds targets, may change the own flight, and calls warn(), which works out the warning
 * afresh from both and leaves its level in the fixture. Targets lie due north at a chosen distance
 * or have no position, so bands, differences and directions can be read off the numbers.
 */
#include "sensors/core/trafficWarning.h"

#include <gtest/gtest.h>

#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/text/UnitConverter.h"
#include "sensors/records/Traffic_Data.h"

namespace {

class TrafficWarningTest : public testing::Test {
protected:
    TrafficWarningTest() {
        own.position = {11, 48};
        own.altitude = 3000 * 0.3048;
        own.seaLevelPressure = standardPressure;
        // Eastwards, so that targets in the north are on the left, at 9 o'clock.
        own.heading = 90;
    }

    // Numbers the targets from 1 by how many there are. Erasing any but the last makes the next
    // number one that is taken, and the old target would be changed instead of a new one added.
    TrafficElement& add(const std::string& name = "") {
        const auto address = static_cast<std::uint32_t>(traffic.targets.size() + 1);
        TrafficElement& target = traffic.targets[address];
        target.icaoAddress = address;
        target.name = name;
        return target;
    }

    // Without an altitude the target has no difference in height, and the text leaves it out.
    TrafficElement& addNorth(double nauticalMiles, int altitudeFt = TrafficElement::invalidInt,
                             const std::string& name = "") {
        TrafficElement& target = add(name);
        target.longitude = own.position->longitude;
        target.latitude = own.position->latitude + nauticalMiles * 1852 / metresPerDegree;
        target.altitude = altitudeFt;
        return target;
    }

    // Returns an empty text if there is no warning. The level belongs to the latest call, so it
    // can be looked at only after this.
    std::wstring warn(int altitudeBandFt = 10000) {
        const auto warning = calcTrafficWarning(traffic, own, altitudeBandFt, unitConverter);
        level = warning ? warning->level : ISensorHost::GREEN;
        return warning ? warning->text : L"";
    }

    Traffic_Data traffic;
    OwnFlight own;
    units::UnitConverter unitConverter{true};
    ISensorHost::MessageLevel level = ISensorHost::GREEN;
};

TEST_F(TrafficWarningTest, SortsTargetsByDistance) {
    // 3250 ft are 250 above the own 3000.
    addNorth(0.3, 3250, "N10A");
    add().capabilityIndex = 9;
    add().capabilityIndex = 9;
    EXPECT_EQ(warn(),
              L"TRAFFIC WARNING:\n<0.5NM +250ft  ADS-B 1x\n<1.0NM Mode-S/C 2x\n"
              L"Closest: Callsign: N10A (9 o'clock)");
    EXPECT_EQ(level, ISensorHost::RED);
}

TEST_F(TrafficWarningTest, HasABandForEachDistance) {
    // Each limit is tried from both sides, 0.01 NM below and above it.
    struct {
        double nauticalMiles;
        std::wstring line;
        ISensorHost::MessageLevel level;
    } cases[] = {
        {0.49, L"<0.5NM ADS-B 1x", ISensorHost::RED},    {0.51, L"<1.0NM ADS-B 1x", ISensorHost::YELLOW},
        {0.99, L"<1.0NM ADS-B 1x", ISensorHost::YELLOW}, {1.01, L"<2.0NM ADS-B 1x", ISensorHost::GREY},
        {1.99, L"<2.0NM ADS-B 1x", ISensorHost::GREY},   {2.01, L"", ISensorHost::GREEN}};
    for (const auto& c : cases) {
        traffic.targets.clear();
        addNorth(c.nauticalMiles);
        EXPECT_EQ(warn(), c.line.empty() ? L"" : L"TRAFFIC WARNING:\n" + c.line + L"\nClosest: (9 o'clock)");
        EXPECT_EQ(level, c.level) << c.nauticalMiles;
    }
}

TEST_F(TrafficWarningTest, GuessesTheDistanceOfTargetsWithoutPosition) {
    // Of these, 8 to 10 stand for a distance, the higher the nearer. With neither name nor
    // direction there is no line for the closest, so the expected text loses its last line break
    // below.
    struct {
        int capabilityIndex;
        std::wstring line;
    } cases[] = {{7, L""},
                 {8, L"<2.0NM Mode-S/C 1x\n"},
                 {9, L"<1.0NM Mode-S/C 1x\n"},
                 {10, L"<0.5NM Mode-S/C 1x\n"},
                 {11, L""}};
    for (const auto& c : cases) {
        traffic.targets.clear();
        add().capabilityIndex = c.capabilityIndex;
        EXPECT_EQ(warn(), c.line.empty() ? L"" : L"TRAFFIC WARNING:\n" + c.line.substr(0, c.line.size() - 1));
    }
}

TEST_F(TrafficWarningTest, WithoutAnOwnPositionLeavesOutThoseThatHaveOne) {
    addNorth(0.1, 3000);
    own.position.reset();
    EXPECT_EQ(warn(), L"");
    // Its distance comes from the index and needs no own position, but without one there is no
    // direction to tell.
    add("N10A").capabilityIndex = 10;
    EXPECT_EQ(warn(), L"TRAFFIC WARNING:\n<0.5NM Mode-S/C 1x\nClosest: Callsign: N10A");
}

TEST_F(TrafficWarningTest, ShowsTheLeastDifferenceInAltitude) {
    addNorth(1.5, 3400);
    // 2804 - 3000 = -196 ft is shown as -200ft and wins over the +400 of the nearer target. In
    // metres it is -59.7, shown as -60m.
    addNorth(1.6, 2804);
    EXPECT_EQ(warn(), L"TRAFFIC WARNING:\n<2.0NM -200ft  ADS-B 2x\nClosest: (9 o'clock)");
    unitConverter = units::UnitConverter(false);
    EXPECT_EQ(warn(), L"TRAFFIC WARNING:\n<2.0NM -60m  ADS-B 2x\nClosest: (9 o'clock)");
    // Its altitude is unknown, so the whole band no longer shows a difference.
    addNorth(1.7);
    EXPECT_EQ(warn(), L"TRAFFIC WARNING:\n<2.0NM ADS-B 3x\nClosest: (9 o'clock)");
}

// In a straight line the three are about 6031, 4862 and 1919 ft away, so each one added is closer
// than those before, although LINER is the nearest on the map.
TEST_F(TrafficWarningTest, NamesNobodyFarOverheadWhileAnotherIsNear) {
    addNorth(0.1, 9000, "LINER");
    EXPECT_TRUE(warn().ends_with(L"LINER (9 o'clock)"));
    addNorth(0.8, 3100, "DEABC");
    EXPECT_TRUE(warn().ends_with(L"DEABC (9 o'clock)"));
    addNorth(0.3, 3600, "D1234");
    EXPECT_TRUE(warn().ends_with(L"D1234 (9 o'clock)")) << "a little higher, but much nearer";
}

TEST_F(TrafficWarningTest, LeavesOutTargetsFarAboveAndBelow) {
    addNorth(0.3, 23000);
    addNorth(1.5, 2999, "  LOW ");
    EXPECT_EQ(warn(), L"TRAFFIC WARNING:\n<2.0NM +0ft  ADS-B 1x\nClosest: Callsign: LOW (9 o'clock)");
    // The sign of the band doesn't count.
    EXPECT_EQ(warn(-100), warn(100));
    traffic.targets.erase(2);
    EXPECT_EQ(warn(), L"");
    // The target left is 23000 - 3000 = 20000 ft above, just within this band.
    EXPECT_NE(warn(20100), L"");
    EXPECT_NE(warn(0), L"") << "no limit";
    own.altitude.reset();
    EXPECT_NE(warn(), L"") << "it may be anywhere";
    // 900 m are about 2953 ft, so the target is some 20047 ft higher. A band of 10000 leaves it
    // out but 18000 doesn't: a height that isn't from pressure gets a margin, and no difference is
    // shown for it.
    own.heightAboveSea = 900;
    EXPECT_EQ(warn(), L"") << "by no pressure that near";
    EXPECT_EQ(warn(18000), L"TRAFFIC WARNING:\n<0.5NM ADS-B 1x\nClosest: (9 o'clock)");
}

TEST_F(TrafficWarningTest, LeavesOutNobodyByAPressureSetByHand) {
    own.heightAboveSea = own.altitude;
    own.isPressureSetByHand = true;
    // 1400 ft above and thus beyond the band of 1000, yet kept as long as the pressure was set by
    // hand.
    addNorth(0.3, 4400);
    EXPECT_EQ(warn(1000), L"TRAFFIC WARNING:\n<0.5NM +1400ft  ADS-B 1x\nClosest: (9 o'clock)");
    own.isPressureSetByHand = false;
    EXPECT_EQ(warn(1000), L"");
}

TEST_F(TrafficWarningTest, CoversTheEdgeOfItsBand) {
    own.altitude = 1000 * metresPerFoot;
    // Exactly 1000 ft below. The same edge can count as outside for isOutsideBand() and still
    // belong to the warning.
    const TrafficElement& target = addNorth(0.3, 0);
    EXPECT_TRUE(isOutsideBand(target, own, 1000, BandEdge::Outside)) << "as on the map";
    EXPECT_NE(warn(1000), L"");
    EXPECT_EQ(warn(999), L"");
}

TEST_F(TrafficWarningTest, LeavesOutTheOwnAircraft) {
    addNorth(0, 3000, "d-EABC").icaoAddress = 4711;
    EXPECT_NE(warn(), L"");
    // Capitals and small letters count as the same, and below so do names with and without hyphen
    // or trailing blanks.
    own.aircraft.callsign = "D-EABC";
    EXPECT_EQ(warn(), L"");
    traffic.targets.begin()->second.name = "DEABC   ";
    EXPECT_EQ(warn(), L"") << "as transponders send it";
    // Now the address alone fits. It is the one inside the target that counts, as its key in the
    // map is still 1.
    own.aircraft = {4711, ""};
    EXPECT_EQ(warn(), L"");
    traffic.targets.begin()->second.icaoAddress = 1;
    for (const char* nothing : {"", "-"}) {
        traffic.targets.begin()->second.name = "";
        own.aircraft.callsign = nothing;
        EXPECT_NE(warn(), L"") << "a nameless target isn't a nameless own aircraft";
    }
}

TEST_F(TrafficWarningTest, TellsTheDirectionLikeAClock) {
    // The target is due north, so it is seen at 360 less the heading, rounded to steps of 30
    // degrees: 14 gives 346 and thus 12 o'clock, 16 gives 344 and thus 11. Without heading or name
    // the last line is missing.
    struct {
        std::optional<double> heading;
        std::wstring direction;
    } cases[] = {{0, L" (12 o'clock)"},
                 {355, L" (12 o'clock)"},
                 {14, L" (12 o'clock)"},
                 {16, L" (11 o'clock)"},
                 {270, L" (3 o'clock)"},
                 {180, L" (6 o'clock)"},
                 {{}, L""}};
    addNorth(1.5);
    for (const auto& c : cases) {
        own.heading = c.heading;
        EXPECT_EQ(warn(), L"TRAFFIC WARNING:\n<2.0NM ADS-B 1x" +
                              (c.direction.empty() ? L"" : L"\nClosest:" + c.direction));
    }
}

}  // namespace
