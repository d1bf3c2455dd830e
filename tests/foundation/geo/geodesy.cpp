/*
 * Checks distances, bearings, a flat frame of metres around a reference, direction vectors from
 * the centre of the globe, and areas. Tables hold results worked out beforehand, while random
 * places are sent through a conversion and its inverse. In the metre frame X points east, Y up and
 * Z north. Many cases sit on the antimeridian, at the poles or on coinciding points, where
 * longitudes jump or lose their meaning.
 */
#include "foundation/geo/geodesy.h"

#include <gtest/gtest.h>

#include <random>

#include "foundation/math/angles.h"

using Vector = irr::core::vector3d<double>;

namespace {

/// The same places and distances in every run.
class Random {
public:
    // The standard leaves the algorithm of the distribution to the library, so another standard
    // library may draw other numbers from the same seed.
    double upTo(double most) { return std::uniform_real_distribution(-most, most)(random_); }
    ChartPosition place(double highestLatitude) { return {upTo(180), upTo(highestLatitude)}; }

private:
    // Each test makes its own generator, so an extra draw in one does not shift the places of
    // another.
    std::mt19937 random_{1};
};

}  // namespace

TEST(Geodesy, MeasuresFarAndNear) {
    // At latitude 60 a degree of longitude is half as long as at the equator, so the 0.02 degrees
    // across the antimeridian measure as much as 0.01 degrees of latitude, 1111.95 m. For two
    // equal places the bearing is 90 by convention.
    struct {
        ChartPosition from, to;
        double metres, bearing;
    } const cases[] = {
        {{8.5, 47.4}, {13.4, 52.5}, 666362.94, 29.8716},
        {{139.8, 35.5}, {-122.4, 37.6}, 8287089.88, 54.5357},
        {{0, 0}, {0, 1}, 111194.94, 0},
        {{0, 0}, {1, 0}, 111194.94, 90},
        {{0, 0}, {0, -1}, 111194.94, 180},
        {{0, 0}, {-1, 0}, 111194.94, 270},
        {{0, 0}, {0, 0.01}, 1111.95, 0},
        {{0, 0}, {0.01, 0}, 1111.95, 90},
        {{0, 0}, {0, -0.01}, 1111.95, 180},
        {{0, 0}, {-0.01, 0}, 1111.95, 270},
        {{179.99, 60}, {-179.99, 60}, 1111.95, 90},
        {{8.5, 47.4}, {8.5, 47.4}, 0, 90},
    };
    for (const auto& [from, to, metres, bearing] : cases) {
        EXPECT_NEAR(calcDistance2(from, to), metres, 0.01) << "to " << to.longitude << ' ' << to.latitude;
        // The difference is folded, so a bearing of 359.99999 passes for an expected 0.
        EXPECT_NEAR(Angle180(calcBearing2(from, to) - bearing), 0, 1e-4)
            << "to " << to.longitude << ' ' << to.latitude;
    }
}

TEST(Geodesy, NeverGivesABearingOf360) {
    Random random;
    for (int i = 0; i < 10000; ++i) {
        const ChartPosition from = random.place(80);
        for (double degreesNorth : {0.01, 5.0}) {
            // The target lies a hair west of due north, so its bearing is a hair below 0 and has
            // to fold to just under 360. Starting from 80 at most, 5 degrees more stay short of
            // the pole.
            const double bearing = calcBearing2(from, {from.longitude - 1e-13, from.latitude + degreesNorth});
            ASSERT_LT(bearing, 360) << from.longitude << ' ' << from.latitude;
        }
    }
}

TEST(MetreFrame, LiesAroundItsReference) {
    // East is scaled by the cosine of the reference latitude and not of the position: 0.1 degrees
    // at reference 60 give 0.1 * 0.5 * 111194.94 = 5559.75 m, though the position is at 59. Near
    // the poles the cosine is held at that of 89.9 degrees: 103.05 degrees of longitude give 20000
    // m at 89.95, where the true cosine would give 10000.
    struct {
        ChartPosition reference, position;
        double east, north;
    } const cases[] = {
        {{8, 60}, {8.1, 59}, 5559.75, -111194.94},
        {{179.9, 0}, {-179.9, 0}, 22238.99, 0},
        {{-179.9, 0}, {179.9, 0}, -22238.99, 0},
        {{350, 0}, {-10, 0}, 0, 0},
        {{0, 60}, {10, 60}, 555974.70, 0},
        {{0, 60}, {-170, 60}, -9451569.93, 0},
        {{0, 89.95}, {103.0547166077968, 89.95}, 20000, 0},
        {{0, -89.95}, {-103.0547166077968, -89.95}, -20000, 0},
    };
    for (const auto& [reference, position, east, north] : cases) {
        // The third argument is a height, which goes into Y as it is.
        const Vector vector = ChartPosition2Vector3df64(reference, position, 7);
        EXPECT_NEAR(vector.X, east, 0.01) << position.longitude;
        EXPECT_EQ(vector.Y, 7);
        EXPECT_NEAR(vector.Z, north, 0.01) << position.longitude;
    }
}

TEST(MetreFrame, LeadsThereAndBack) {
    Random random;
    for (int i = 0; i < 10000; ++i) {
        // References reach up to the poles. At the smallest cosine 10 km are some 52 degrees of
        // longitude, well below the 180 at which the short way round would change sides. Latitudes
        // may run past 90 by up to 0.09 degrees, and folding them back would lose Z.
        const ChartPosition reference = random.place(90);
        const Vector vector(random.upTo(10000), 0, random.upTo(10000));
        const ChartPosition position = Vector3df642ChartPosition(reference, vector);
        const Vector back = ChartPosition2Vector3df64(reference, position);
        ASSERT_NEAR(back.X, vector.X, 1e-6) << reference.longitude << ' ' << reference.latitude;
        ASSERT_NEAR(back.Z, vector.Z, 1e-6) << reference.longitude << ' ' << reference.latitude;

        // Floats near 10000 lie about 0.001 apart, hence the wider tolerance for this pair of
        // functions.
        const irr::core::vector3df single(vector.X, 0, vector.Z);
        const irr::core::vector3df singleBack =
            ChartPosition2Vector3df(reference, Vector3df2ChartPosition(reference, single));
        ASSERT_NEAR(singleBack.X, single.X, 1e-2);
        ASSERT_NEAR(singleBack.Z, single.Z, 1e-2);
    }
}

TEST(MetreFrame, GivesLongitudesAboveZero) {
    // Longitude 0 comes out as 360, unlike with Angle0to360. The first pair is spelled out to give
    // the list its element type.
    for (const auto& [reference, longitude] : {std::pair{0.0, 360.0}, {-10.0, 350.0}, {10.0, 10.0}})
        EXPECT_NEAR(Vector3df642ChartPosition({reference, 45}, Vector()).longitude, longitude, 1e-12);
}

TEST(Directions, LeadToPlacesAndBack) {
    Random random;
    for (int i = 0; i < 10000; ++i) {
        const ChartPosition place = random.place(89);
        ChartPosition back;
        // Only the direction of the vector counts, so it is stretched at random. The added 1 keeps
        // its length away from zero, and latitudes up to 89 keep clear of the poles, where the
        // longitude would be lost.
        calcChartPositionFromVector(calcVectorFromChartPositionf64(place.longitude, place.latitude) *
                                        (1 + std::abs(random.upTo(1e6))),
                                    back.longitude, back.latitude);
        ASSERT_NEAR(back.longitude, Angle0to360(place.longitude), 1e-9);
        ASSERT_NEAR(back.latitude, place.latitude, 1e-9);
    }
}

TEST(Directions, LeaveNothingOpenAtThePolesAndInTheMiddle) {
    struct {
        Vector vector;
        double longitude, latitude;
    } const cases[] = {
        {{0, 0, 0}, 0, 0}, {{0, 1, 0}, 0, 90}, {{0, -5, 0}, 0, -90}, {{0, 0, 1}, 90, 0}, {{0, 0, -1}, 270, 0},
    };
    for (const auto& [vector, expectedLongitude, expectedLatitude] : cases) {
        // No case expects 1, so an output that is left unwritten shows up.
        double longitude = 1, latitude = 1;
        calcChartPositionFromVector(vector, longitude, latitude);
        EXPECT_NEAR(longitude, expectedLongitude, 1e-7);
        EXPECT_NEAR(latitude, expectedLatitude, 1e-7);
    }
}

TEST(Areas, AreMeasuredInSquareMetres) {
    ChartPosition northWest, southEast;
    for (const ChartPosition& center : {ChartPosition{8, 47}, {-180, -60}, {0, 0}}) {
        // The last argument is the full length of a side, not half of it: the western side
        // measures 1000 m.
        calcRectangleAround(northWest, southEast, center, 1000);
        const ChartPosition northEast{southEast.longitude, northWest.latitude};
        const ChartPosition southWest{northWest.longitude, southEast.latitude};
        EXPECT_NEAR(calcPolyLineArea({northWest, northEast, southEast, southWest}), 1e6, 200);
        // This triangle runs anticlockwise and the rectangle above clockwise; both areas must come
        // out positive.
        EXPECT_NEAR(calcPolyLineArea({southWest, southEast, northEast}), 0.5e6, 100);
        EXPECT_NEAR(calcDistance2(southWest, northWest), 1000, 0.1);
    }
    EXPECT_EQ(calcPolyLineArea({}), 0);
    EXPECT_EQ(calcPolyLineArea({northWest, southEast}), 0);
}

TEST(Areas, BoxAllPositions) {
    ChartPosition northWest{1, 2}, southEast{3, 4};
    double area = 5;
    // Without positions the corners keep what they held, but the area is cleared. A single
    // position sets both corners, yet still returns false because it spans no area.
    EXPECT_FALSE(calculateBoundingBox(northWest, southEast, area, {}));
    EXPECT_EQ(area, 0);
    EXPECT_EQ(northWest, (ChartPosition{1, 2}));

    EXPECT_FALSE(calculateBoundingBox(northWest, southEast, area, {{8, 47}}));
    EXPECT_EQ(area, 0);
    EXPECT_EQ(northWest, (ChartPosition{8, 47}));
    EXPECT_EQ(southEast, (ChartPosition{8, 47}));

    // The box runs from 179.8 east across the antimeridian to -179.9, which is 0.3 degrees wide
    // and 3 high. The expected area uses the same length for degrees both ways, without a cosine.
    EXPECT_TRUE(
        calculateBoundingBox(northWest, southEast, area, {{179.9, 0}, {-179.9, -1}, {179.8, 2}, {180, 0}}));
    EXPECT_EQ(northWest, (ChartPosition{179.8, 2}));
    EXPECT_EQ(southEast, (ChartPosition{-179.9, -1}));
    EXPECT_NEAR(area, 0.3 * 3 * metresPerDegree * metresPerDegree, 1);
}

TEST(Areas, OfLongitudeAndLatitudeSpanTheAntimeridian) {
    // This function answers in square kilometres, unlike calcPolyLineArea. It takes the north-west
    // corner first, which tells it to go across the antimeridian in the next case.
    const double tenTimesTen = calcConstrainedArea({0, 10}, {10, 0});
    EXPECT_NEAR(tenTimesTen, 1230163.7, 1);
    EXPECT_NEAR(calcConstrainedArea({170, 10}, {-170, 0}), 2 * tenTimesTen, 1e-3);
    // The eastern edge stops just short of 180, which would be the same meridian as -180 and leave
    // the width open.
    EXPECT_NEAR(calcConstrainedArea({-180, 90}, {179.999999, -90}), 510064596, 1);
}
