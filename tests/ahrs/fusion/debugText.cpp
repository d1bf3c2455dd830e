/*
 * Checks the text that a FusionLoop writes to its debug stream during a pass. One test drives the
 * loop with a source that has no measurements and compares the whole text; the other replays the
 * end of a model flight and looks for typical parts, whatever their order.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "Replay.h"

namespace {

/// What a pass writes to the debug stream.
std::string tellPass(FusionLoop& loop, double time) {
    std::ostringstream text;
    loop.setDebugStream(&text);
    loop.runPass(time);
    // The stream dies with this function, so the loop must not keep its address.
    loop.setDebugStream(nullptr);
    return text.str();
}

TEST(FusionDebugText, TellsOfAPassWithoutMeasurements) {
    struct Source : IRawSource {
        std::string getName() const override { return "Silent"; }
        void receiveAndLockData(std::uint32_t) override {}
        void unLock() override {}
        bool getGPS(GPS_Data&) override { return false; }
        bool getSamplePeriod(double& period) override {
            period = 0.005;
            return true;
        }
    };
    FusionExchange exchange;
    const RotationEstimations estimators = createRotationEstimations(createRotationEstimationFactories(), 0);
    // The setting is in knots. Dividing by the factor makes it 60 m/s, which the text shows as
    // maxV.
    FusionLoop loop({.fallbackSpeedKnots = 60 / metresPerSecondPerKnot},
                    {nullptr, std::make_unique<Source>()}, estimators, exchange, {}, 0);
    EXPECT_EQ(tellPass(loop, 1),
              "samplePeriod: 0.005\nGPS Sample: new: 0 timestamp: 0\nrState:0 mode: 0\n"
              "using heading\nparticles:50 maxV: 60\naccDotHorizontal: 0\nfactor: 1\nfactorFilter: 1\n");
}

TEST(FusionDebugText, FollowsTheFixesOfATurn) {
    Replay replay({.estimationMode = EstimationMode::EstimatorOnly,
                   .estimatorType = IRotationEstimationFactory::DELTA_ROTATIONS});
    std::string text;
    for (const FlightSample& sample : computeModelFlight(1, 0.1, 140)) {
        // Skipped samples are not played at all, so the loop starts in the middle of the flight
        // and the text covers its last 10 s.
        if (sample.time < 130) continue;
        replay.source.play(sample);
        text += tellPass(replay.loop, sample.time);
    }
    for (const char* part :
         {"GPS Sample: new: 1 timestamp: ", "GPS Sample: old; extrapolationState: 1\n",
          "GPS Sample: extrapolated dt:", "rState:1 mode: 2\n", " correction: 1\nUsing groundvec\n",
          "single refrot slerpPerSecond: 0.7\nnormal convergence forced\n", "Mode: only refRot\n"})
        EXPECT_THAT(text, testing::HasSubstr(part));
}

}  // namespace
