/*
 * Tests how a magnetometer offset is found and kept. Ransac thins the samples and looks for a
 * sphere among them, EllipsoidModel refines a sphere, and MagnetometerFit turns a stream of
 * samples into an offset and hands out samples from which a new fit can start. CalibrationFile
 * stores such samples with the sensor bias and the installation angles, and is checked both by
 * loading and by reading the plain keys.
 */
#include "ahrs/calibration/CalibrationFile.h"
#include "ahrs/calibration/EllipsoidModel.h"
#include "ahrs/calibration/MagnetometerFit.h"
#include "ahrs/near.h"
#include "foundation/text/IniFile.h"
#include "support/TemporaryFolder.h"

using testing::UnorderedElementsAre;

TEST(SphereModel, NeedsFourSamplesThatAreNotInOnePlane) {
    const Vector3d centre(5, -3, 12);
    const Vector3d x(40, 0, 0), y(0, 40, 0), z(0, 0, 40);
    SphereModel sphere;
    EXPECT_TRUE(sphere.calculateParameters({centre + x, centre + y, centre + z, centre - x}));
    // These four lie in the plane z = 12, the next four in z = 0. Both calls fail and must leave
    // the centre and radius of the first call as they were.
    EXPECT_FALSE(sphere.calculateParameters({centre + x, centre + y, centre - x, centre - y}));
    EXPECT_FALSE(sphere.calculateParameters({x, x * 2, x * 3, y}));
    EXPECT_THAT(sphere.centre, IsNear(centre));
    EXPECT_NEAR(sphere.radius, 40, 1e-9);
}

TEST(EllipsoidModel, GrowsFromASphereToTheSamplesNearIt) {
    const Vector3d centre(5, -3, 12), semiAxes(41, 40, 38.5);
    std::vector<Vector3d> samples{centre + Vector3d(90, 0, 0)};  // a disturbed one
    for (const double x : {-1, 0, 1})
        for (const double y : {-1, 0, 1})
            for (const double z : {-1, 1}) samples.push_back(centre + directionOf({x, y, z}) * semiAxes);
    SphereModel sphere;
    sphere.centre = {6, -3, 11};
    sphere.radius = 40;

    const EllipsoidModel unrefined(sphere, samples, 0, 0.1);
    // Seen from the centre {6, -3, 11} the point is at {40, 20, 0}, and divided by the radius 40
    // that is {1, 0.5, 0}.
    EXPECT_THAT(unrefined.transformToUnitSphere({46, 17, 11}), IsNear({1, 0.5, 0}));
    // The errors keep their signs: lengths of 2 and 0.75 give +1 and -0.25, which partly cancel.
    EXPECT_DOUBLE_EQ(unrefined.evaluateCosts({{86, -3, 11}, {6, 27, 11}}), 1 - 0.25);

    const EllipsoidModel refined(sphere, samples, 300, 0.1);
    EXPECT_THAT(refined.centre, IsNear(centre, 0.4));
    EXPECT_THAT(refined.semiAxes, IsNear(semiAxes, 0.05));

    EXPECT_THAT(EllipsoidModel(SphereModel(), samples, 5, 0.1).centre, IsNear({})) << "no sphere was found";
}

TEST(Ransac, ThinsCrowdsBeforeItForgets) {
    Ransac ransac(10, 3);
    for (const double x : {100, 200, 300, 101}) ransac.addSample({x, -50, 0});
    // 308 replaces 300, which is 8 away, as 101 replaced 100. The later 1e30 has no such
    // neighbour, so the oldest sample, 200, has to go.
    ransac.addSample({308, -50, 0});
    const auto at = [](double x) { return Vector3d(x, -50, 0); };
    EXPECT_THAT(ransac.getMeasurements(), UnorderedElementsAre(at(101), at(200), at(308)));
    ransac.addSample(at(1e30));
    EXPECT_THAT(ransac.getMeasurements(), UnorderedElementsAre(at(101), at(308), at(1e30)));

    SphereModel sphere;
    EXPECT_TRUE(ransac.detectModel(sphere, 1, 100).empty());
}

TEST(MagnetometerFit, FindsTheOffsetAmongDisturbedSamplesAndAgainAfterARestart) {
    const Vector3d iron(20, -35, 8);
    MagnetometerFit fit({});
    for (int i = 0; i < 200; ++i) {
        const Vector3d field = magIn(makeAttitude(i * 37, i * 11, i * 23));
        fit.add(iron + field * (i % 5 == 0 ? 1.5 : 1));
    }
    EXPECT_THAT(fit.getOffset(), IsNear(-iron, 1));
    EXPECT_EQ(fit.getSamples().size(), 100u);
    EXPECT_THAT(MagnetometerFit(fit.getSamples()).getOffset(), IsNear(-iron, 1));
}

TEST(CalibrationFile, KeepsVectorsInTheNaturalOrientationAndOtherKeysAsTheyAre) {
    const TemporaryFolder folder;
    const std::string path = folder.path("calibration.ini");
    const CalibrationFile file(path, createRollMatrix(halfTurnRadians / 2));
    ASSERT_TRUE(file.save({{0, 0.01, 0}, 0.2}, {{1, 2, 3}}));
    ASSERT_TRUE(file.save({.pitch = 1, .yaw = 2, .roll = 3}));
    // An empty list leaves the stored samples alone, so magCount stays 1.
    ASSERT_TRUE(file.save(file.load().bias, {}));

    const IniFile ini(path);
    // With the quarter roll (x, y) is filed as (y, -x): the bias 0.01 moves from Y to X, and the
    // sample's x = 1 becomes Y = -1.
    for (const auto& [key, value] : {std::pair{"GyroBias.X", "0.01"},
                                     {"AccLenBias", "0.2"},
                                     {"Yaw", "2"},
                                     {"magCount", "1"},
                                     {"mag[0].Y", "-1"}})
        EXPECT_EQ(ini.get("", key), value) << key;
    EXPECT_THAT(file.load().magSamples, testing::ElementsAre(IsNear({1, 2, 3})));
}

TEST(CalibrationFile, SurvivesNonsense) {
    const TemporaryFolder folder;
    writeBytes(folder.path("file"),
               "magCount = 4000000000\nGyroBias.X = nan\nGyroBias.Y = 1e999\nRoll = 7\n");
    const CalibrationFile::Contents contents = CalibrationFile(folder.path("file"), {}).load();
    EXPECT_EQ(contents.magSamples.size(), 100u);
    EXPECT_THAT(contents.bias.gyro, IsNear({}));
    EXPECT_EQ(contents.angles.roll, 7);
}
