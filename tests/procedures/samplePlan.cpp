#include "samplePlan.h"

#include "procedures/RouteProgram.h"
#include "routes.h"

namespace {
struct SamplePlan : RouteProgram {};
}  // namespace

TEST_F(SamplePlan, FollowsTheSampleFlightDownToTheThreshold) {
    AirportElement airport = makeAirfield("XSMP", runway, 56);
    airport.elevationFt = 2099;
    install(airport);
    SampleAircraft sample(ownRoute);
    const auto reportSample = [&] {
        report({locate(sample.forward, sample.right), runwayAltitude + sample.height,
                Angle0to360(runwayHeading + sample.heading * degreesPerRadian),
                sample.speed / metresPerSecondPerKnot});
    };
    reportSample();
    ASSERT_TRUE(plan.importData(makeSamplePlan().toString(), false));
    ASSERT_TRUE(plan.retrieveFlightPlan("Sample Flight"));
    const IProcedure& last = *plan.getProcedures().back();
    EXPECT_EQ(last.getName(), "App: RWY 06 XSMP");

    for (int seconds = 0; plan.getCurrentProcedure() != &last || sample.forward < -50; ++seconds) {
        ASSERT_LT(seconds, 900) << "on " << listLegs();
        for (int tick = 0; tick < 10; ++tick) sample.fly(0.1);
        reportSample();
        plan.Update(false);
    }
    EXPECT_LT(last.crossTrackDistance * metresPerNauticalMile, last.positionTolerance);
    EXPECT_NEAR(last.altitudeDeviation, 0, 50);
}
