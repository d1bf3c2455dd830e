// What the 3D view shows of chart elements.

#include "charts/IChart.h"
#include "charts/elements/AirportElement.h"
#include "charts/elements/NDBElement.h"
#include "charts/elements/ObstructionElement.h"
#include "charts/elements/VORElement.h"
#include "charts/elements/WaypointElement.h"
#include "renderers/airport/RunwayModel.h"
#include "support/chartPackages.h"
#include "view3d/ViewProgram.h"

using namespace irr;

class ElementsAhead : public ViewProgram {
protected:
    void install(const IChartElement& element) {
        // Tests install changed copies of an element one after another and rely on the earlier
        // copy being gone after the reload.
        installChartPackage(home, {element});
        context.chart->reloadPackages();
    }
    /// Along the middle of the panel, in runs of three pixels: the soft edges of texts have all greys.
    std::optional<core::recti> findColour(video::SColor colour) {
        int run = 0;
        std::optional<core::recti> found = find({260, 150, 340, 400}, [&](video::SColor seen) {
            run = isNear(seen, colour) ? run + 1 : 0;
            return run >= 3;
        });
        // The condition first holds at the third pixel of a run, so the left edge comes out two
        // too far right: a run from 290 is first reported at 292.
        if (found) found->UpperLeftCorner.X -= 2;
        return found;
    }
};

// Two leading digits count modulo 36, so 36 gives plate 0 and 99 gives 27. Other names fall back
// on the bearing, rounded to tens: 355 gives 36 and thus 0, and 5 rounds up to 1.
TEST(RunwayPlates, ShowTheNameOrElseTheDirection) {
    const std::tuple<const char*, double, int> cases[] = {{"09L", 200, 9}, {"36", 0, 0}, {"X9", 90, 9},
                                                          {"9", 200, 20},  {"", 355, 0}, {"", 5, 1},
                                                          {"99", 0, 27}};
    for (const auto& [name, bearing, index] : cases) {
        Runway runway;
        runway.ends[0].name = name;
        EXPECT_EQ(RunwayModel::getPlateIndex(runway, bearing), index) << name << bearing;
    }
}

TEST_F(ElementsAhead, ARunwayLiesBetweenItsThresholdsUnderItsAirportsName) {
    AirportElement airport;
    airport.position = at(0, 1000);
    airport.elevationFt = 0;
    Runway& runway = airport.runways.emplace_back();
    runway.lengthFt = 3281;
    runway.widthFt = 164;
    install(airport);

    // 500 to 1500 m ahead and 100 m wide
    constexpr u32 asphalt = 0xff4d4d4d, labelBox = 0xffc8c8c8;
    fly(300);
    const std::optional<core::recti> seen = findColour(asphalt);
    ASSERT_TRUE(seen);
    // The horizon is at row 200, and a slope of one covers 285.6 pixels. From 300 m up, the far
    // end at 1500 m lies 57 rows below the horizon and the near end at 500 m 171 rows.
    EXPECT_NEAR(seen->UpperLeftCorner.Y, 200 + 285.6 * 300 / 1500, 2);
    EXPECT_NEAR(seen->LowerRightCorner.Y, 200 + 285.6 * 300 / 500, 2);
    EXPECT_NEAR(seen->getWidth(), 285.6 * 90 / 500, 3) << "between its edge lines";
    EXPECT_TRUE(findColour(labelBox));

    // The eye is now 20 m below the runway's elevation, where a runway left at its own height
    // would appear above the horizon.
    fly(-20, 0, 0, 0, at(0, 600));
    const std::optional<core::recti> fromBelow = findColour(asphalt);
    ASSERT_TRUE(fromBelow);
    EXPECT_GE(fromBelow->UpperLeftCorner.Y, 199) << "never above the eye";

    airport.elevationFt = AirportElement::unknownElevation;
    install(airport);
    fly(300, 0, 0, 0, at(0, -4000));  // 6000 ft below the sea would be in sight from here
    EXPECT_FALSE(findColour(asphalt));
    EXPECT_TRUE(findColour(labelBox));

    // A private airport loses both its runway and its label here, although its elevation is known
    // again.
    airport.elevationFt = 0;
    airport.isPrivate = true;
    install(airport);
    fly(300);
    EXPECT_FALSE(findColour(asphalt) || findColour(labelBox));
}

TEST_F(ElementsAhead, ARidgeHidesTheRunwayBehindItButNotTheGroundBeneath) {
    // The runway lies 30 m below the terrain, from 6 to 7 km north; a ridge of 300 m stands half way there.
    addTerrain(*context.terrainManager, 10, 47, [](ChartPosition position) {
        const double north = ChartPosition2Vector3df64(start, position).Z;
        // The ridge reaches from 2400 to 3600 m north.
        return std::abs(north - 3000) < 600 ? 300 : 30;
    });
    AirportElement airport;
    airport.position = at(0, 6500);
    airport.elevationFt = 0;
    airport.runways.emplace_back().lengthFt = 3281;
    airport.runways[0].widthFt = 300;
    install(airport);

    constexpr u32 asphalt = 0xff4d4d4d;
    fly(250);
    // Without the ridge's mesh nothing would stand before the runway, so the check has to wait for
    // it.
    waitForNewMeshes();
    EXPECT_FALSE(findColour(asphalt));
    // From 1000 m the sight line to the near end at 6000 m is still 400 m high where the ridge
    // ends, well above its 300 m.
    fly(1000);
    EXPECT_TRUE(findColour(asphalt));
    // These places are past the ridge, 30 m above the terrain, and the last is over the middle of
    // the runway.
    for (const double north : {4400, 4900, 5800, 6500}) {
        fly(60, 0, 0, 0, at(0, north));
        EXPECT_TRUE(findColour(asphalt)) << north;
    }
}

TEST_F(ElementsAhead, AnObstacleIsSeenUpToItsTop) {
    for (const int heightFt : {328, 1000, 1001, 1640}) {
        ObstructionElement mast;
        mast.position = at(0, 1000);
        mast.heightAglFt = heightFt;
        mast.topMslFt = 1640;  // 500 m
        install(mast);
        fly(400);
        // Accepts dim reds too and needs no run of three pixels, so that the narrow tip counts.
        const auto isMast = [](video::SColor colour) {
            return colour.getRed() > 20 && colour.getGreen() < 10;
        };
        const std::optional<core::recti> seen = find({260, 0, 340, 400}, isMast);
        ASSERT_TRUE(seen);
        // The top is 100 m above the eye at a distance of 1000 m, hence 28.6 rows above the
        // horizon, whatever the height above ground.
        EXPECT_NEAR(seen->UpperLeftCorner.Y, 200 - 28.6, 1) << heightFt;
    }
}

TEST_F(ElementsAhead, AnObstacleStandsBeforeTheRunwayBehindIt) {
    ObstructionElement mast;
    mast.position = at(0, 800);
    mast.heightAglFt = mast.topMslFt = 131;  // 40 m
    AirportElement airport;
    airport.position = at(0, 1500);
    airport.elevationFt = 0;
    airport.runways.emplace_back().lengthFt = 3281;
    airport.runways[0].widthFt = 164;
    installChartPackage(home, {mast, airport});
    context.chart->reloadPackages();
    fly(60);
    // From 60 m up, the runway covers rows 209 to 217 and the mast rows 207 to 221. Red within
    // these rows therefore means that the mast is drawn over the runway.
    const core::recti nearHalf(290, 212, 310, 216);  // of the runway
    EXPECT_TRUE(find(nearHalf, [](video::SColor colour) { return isNear(colour, 0xffff0000); }));
}

TEST_F(ElementsAhead, AnObstacleStandsInTheColourOfTheClearance) {
    ObstructionElement mast;
    mast.position = at(0, 1000);
    mast.heightAglFt = 328;
    mast.topMslFt = 1640;  // 400 to 500 m
    install(mast);

    constexpr u32 red = 0xffff0000, green = 0xff00ff00;
    fly(500);
    const std::optional<core::recti> seen = findColour(red);
    ASSERT_TRUE(seen);
    // The top is level with the eye, so nothing of the mast may rise above the horizon.
    EXPECT_GT(seen->UpperLeftCorner.Y, 200);
    // The foot is 100 m below the eye, at row 228.6, but runs of three pixels end before the
    // points do.
    EXPECT_NEAR(seen->LowerRightCorner.Y, 200 + 28.6 * 0.85, 4) << "its legs end in points";
    EXPECT_NEAR(seen->getCenter().X, 300, 2);
    fly(800);
    EXPECT_TRUE(findColour(green));
    // The clearance is now 340 m, or 1115 ft. At 800 m it was 300 m, or 984 ft.
    fly(840);
    EXPECT_FALSE(findColour(green)) << "more than 1100 ft below";
}

TEST_F(ElementsAhead, FixesAreNamedWhenTheirAirwaysOrAllAreAskedFor) {
    VORElement vor;
    NDBElement ndb;
    WaypointElement waypoint;
    // Only the NDB belongs to an airway, so it alone is named while standAlone is off.
    ndb.usedByAirways = ndb.lowAltitudeUse = true;
    const std::pair<PointElement*, u32> boxes[] = {
        {&vor, 0xff0076ec}, {&ndb, 0xffc900d0}, {&waypoint, 0xff646464}};
    for (const auto& [fix, box] : boxes) {
        fix->position = at(0, 5000);
        install(*fix);
        for (const bool standAlone : {false, true}) {
            parts.setup.options.standAlone = standAlone;
            fly(1000);
            EXPECT_EQ(findColour(box).has_value(), standAlone || fix == &ndb) << fix->getType();
        }
    }
    // standAlone is still on from the loop, so only isPublic can keep this waypoint out of sight.
    waypoint.isPublic = false;
    install(waypoint);
    draw();
    EXPECT_FALSE(findColour(0xff646464));
}
