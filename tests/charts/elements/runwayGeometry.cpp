/*
 * Checks the runway geometry behind the airport sketches. The fixture holds one airport and one
 * runway; a test changes the runway, may survey its ends in metres from the airport, and then asks
 * the free functions, a RunwaySketch or an AirportSketch for the result. Surveyed thresholds win
 * over what is estimated from the airport's position and the runway's direction, length and name.
 * In the vectors X points east, Z north and Y up.
 */
#include "charts/elements/airport/runwayGeometry.h"

#include <gtest/gtest.h>

#include "charts/elements/AirportElement.h"
#include "foundation/geo/geodesy.h"

namespace {

/// An airport with a runway to the east of which nothing else is known.
class RunwayGeometry : public testing::Test {
protected:
    RunwayGeometry() {
        airport.position = {8, 49};
        airport.elevationFt = 400;
        runway.directionDeg = 90;
    }

    void survey(int end, double metresEast, double metresNorth) {
        // The metres are turned into degrees around airport.position, so the airport must have its
        // place before an end is surveyed.
        runway.ends[end].threshold =
            Vector3df642ChartPosition(airport.position, {metresEast, 0, metresNorth});
        runway.ends[end].hasThreshold = true;
    }

    AirportElement airport;
    Runway runway;
};

}  // namespace

TEST_F(RunwayGeometry, CentresAnUnsurveyedRunwayOnItsAirport) {
    ChartPosition end0, end1;
    EXPECT_FALSE(selectThreshholdPosition(airport, runway, true, end0));
    runway.ends[0].name = "09L";
    runway.widthFt = 100;
    selectAndCorrectThresholdPositions(airport, runway, end0, end1);
    // With no length set the runway counts as 600 m long: 0.004112° of longitude at 49° N are 300
    // m to either side.
    EXPECT_NEAR(end0.longitude, 7.995888, 1e-6);
    EXPECT_NEAR(end1.longitude, 8.004112, 1e-6);
    EXPECT_NEAR(end0.latitude, 49.000822, 1e-6);
    EXPECT_NEAR(end1.latitude, 49.000822, 1e-6);

    // Half of 20 ft would be 3.05 m. The expected 5 m show that a sketch is at least 10 m long.
    runway.lengthFt = 20;
    EXPECT_NEAR(RunwaySketch(airport, runway).end1.X, 5, 1e-3);
}

TEST_F(RunwayGeometry, PutsParallelRunwaysSideBySide) {
    // The shift is 100 ft plus twice a known width: 300 ft (91.44 m) for 100, 200 ft for 50. A
    // width of -1 gives 120 ft, while a width of 0, a "C" or a small "r" gives none.
    const struct {
        const char* name;
        int widthFt;
        double metresNorth;
    } cases[] = {{"09L", 100, 91.44}, {"09L", 50, 60.96}, {"09R", 50, -60.96}, {"09R", -1, -36.576},
                 {"09R", 0, 0},       {"09r", 50, 0},     {"09C", 50, 0}};
    for (const auto& [name, widthFt, metresNorth] : cases) {
        runway.ends[0].name = name;
        runway.widthFt = widthFt;
        const RunwaySketch sketch(airport, runway);
        EXPECT_NEAR(sketch.end0.Z, metresNorth, 1e-3) << name << ' ' << widthFt;
        EXPECT_NEAR(sketch.end1.Z, metresNorth, 1e-3);
    }
}

TEST_F(RunwayGeometry, MeasuresFromASurveyedThreshold) {
    runway.ends[0].name = "09L";
    runway.widthFt = 100;
    runway.lengthFt = 1000;
    runway.ends[1].elevationFt = 410;
    runway.ends[1].hasElevation = true;
    survey(1, 100, 20);
    const RunwaySketch sketch(airport, runway);
    // 1000 ft are 304.8 m, and 100 - 304.8 = -204.8. The survey also overrules the shift for "L".
    // Heights stay in feet, and the end without its own takes the airport's 400.
    EXPECT_TRUE(sketch.end0.equals({-204.8, 400, 20}, 0.01));
    EXPECT_TRUE(sketch.end1.equals({100, 410, 20}, 0.01));
}

TEST_F(RunwayGeometry, PrefersTheSurveyedDirectionAndChecksTheLengthAgainstIt) {
    double bearing = 0;
    runway.directionDeg = 350;
    survey(0, 0, 0);
    EXPECT_FALSE(selectRunwayDirection(runway, false, bearing));
    // A single threshold gives no direction, so the published 350 is used, and false asks for its
    // reverse.
    EXPECT_EQ(bearing, 170);
    survey(1, 1000, 1000);
    EXPECT_TRUE(selectRunwayDirection(runway, false, bearing));
    EXPECT_NEAR(bearing, 225, 0.05);

    // The thresholds are 1414 m or 4640 ft apart, which 4600 matches and 3000 and 8500 do not. A
    // length of 0 is unknown and proves nothing.
    for (const auto& [lengthFt, accuracy] :
         {std::pair{0, GOOD_ACCURACY}, {4600, GOOD_ACCURACY}, {3000, LOW_ACCURACY}, {8500, LOW_ACCURACY}}) {
        runway.lengthFt = lengthFt;
        runway.accuracy = GOOD_ACCURACY;
        checkPosLengthAccuracy(runway);
        EXPECT_EQ(runway.accuracy, accuracy) << lengthFt;
    }
}

TEST_F(RunwayGeometry, IgnoresThresholdsInOnePlace) {
    runway.directionDeg = 110;
    survey(0, 700, 0);
    // Half a metre is too little for a direction, so both thresholds are dropped and the estimate
    // of 300 m from the airport returns.
    survey(1, 700, 0.5);
    double bearing = 0;
    ChartPosition threshold;
    EXPECT_FALSE(selectRunwayDirection(runway, true, bearing));
    EXPECT_EQ(bearing, 110);
    EXPECT_FALSE(selectThreshholdPosition(airport, runway, true, threshold));
    EXPECT_NEAR(calcDistance2(threshold, airport.position), 300, 0.1);
}

TEST_F(RunwayGeometry, NamesDirections) {
    // Degrees are rounded to the nearest ten, halves upwards, and north is "36" here but "00" from
    // RunwayDir.
    for (const auto& [degrees, label] :
         {std::pair{0.0, "36"}, {4.9, "36"}, {5, "01"}, {94, "09"}, {95, "10"}, {359, "36"}, {-90, "27"}})
        EXPECT_EQ(dir2Label(degrees), label);
    EXPECT_EQ(RunwayDir(0), "00");
    EXPECT_EQ(RunwayDir(94), "09");
}

TEST_F(RunwayGeometry, SketchesNoPadsAndNoEstimatedWaterAtLargerAirports) {
    // A length of 150 ft or less is a pad, but -1 is unknown and is sketched. Water is left out
    // beside two grass runways of 2000 ft, yet stays where there is nothing but water.
    const struct {
        std::vector<std::pair<Runway::Surface, int>> runways;
        int sketched;
    } cases[] = {
        {{{Runway::GRASS, 150}, {Runway::GRASS, 0}}, 0},
        {{{Runway::GRASS, -1}, {Runway::WATER, 151}}, 2},
        {{{Runway::GRASS, 2000}, {Runway::GRASS, 2000}, {Runway::WATER, 5000}}, 2},
        {{{Runway::WATER, 2000}, {Runway::WATER, 2000}, {Runway::WATER, 5000}}, 3},
    };
    for (const auto& [runways, sketched] : cases) {
        airport.runways.clear();
        for (const auto& [surface, lengthFt] : runways) {
            runway.surface = surface;
            runway.lengthFt = lengthFt;
            airport.runways.push_back(runway);
        }
        EXPECT_EQ(AirportSketch(airport).getRunwaySketchCount(), sketched);
        // One surveyed end is enough to have even pads and water sketched.
        for (Runway& each : airport.runways) each.ends[1].hasThreshold = true;
        EXPECT_EQ(AirportSketch(airport).getRunwaySketches().size(), runways.size());
    }
}

TEST_F(RunwayGeometry, FitsTheSketchIntoARectangle) {
    AirportSketch sketch(airport);
    EXPECT_EQ(sketch.calculatePositionFactor({0, 0, 200, 100}), 1);
    EXPECT_EQ(sketch.getEastPoint(), airport.position);
    survey(0, -500, -100);
    survey(1, 500, 100);
    sketch.addRunwaySketch({airport, runway});
    survey(0, 0, 0);
    survey(1, 10, 10);
    sketch.addRunwaySketch({airport, runway});
    // The runways span 1000 m by 200 m. The tighter side decides and 0.7 of it is used: 200 / 1000
    // * 0.7 = 0.14, and below 100 / 200 * 0.7 = 0.35.
    EXPECT_NEAR(sketch.calculatePositionFactor({0, 0, 200, 100}), 0.14, 1e-6);
    EXPECT_NEAR(sketch.calculatePositionFactor({0, 0, 2000, 100}), 0.35, 1e-6);
    EXPECT_NEAR(sketch.getBCRadius(), 509.9, 0.01);
    EXPECT_NEAR(calcDistance2(airport.position, sketch.getEastPoint()), 509.9, 0.1);
}
