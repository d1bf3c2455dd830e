#include <benchmark/benchmark.h>
#include <malloc.h>

#include "Replay.h"
#include "ahrs/series/ticks.h"

constexpr double passSecs = 0.00105;
constexpr double fillingSecs = 62;  // the longest lists hold a minute
constexpr int passes = 28000;

/// The model flight up to the end of its turn.
static std::vector<FlightSample> computeTurn() { return computeModelFlight(5, passSecs, phase::turn.end); }

/// Its rest, three times over: once is too short to fill the lists.
static std::vector<FlightSample> computeLongRest() {
    const std::vector<FlightSample> rest = computeModelFlight(5, passSecs, phase::rest.end - 1);
    std::vector<FlightSample> samples;
    for (int round = 0; round < 3; ++round)
        for (FlightSample sample : rest) {
            const double shift = round * rest.back().time;
            sample.time += shift;
            if (sample.newFix) sample.newFix->timeStamp += tickOf(shift);
            samples.push_back(sample);
        }
    return samples;
}

/// One pass of the fusion thread, which has a millisecond, from some time of a flight on. The heap is
/// measured before and after 30 s of them.
static void fusionPass(benchmark::State& state, EstimationMode mode,
                       std::vector<FlightSample> (*computeFlight)(), double start) {
    const std::vector<FlightSample> flight = computeFlight();
    Replay replay({.estimationMode = mode});
    auto sample = std::ranges::lower_bound(flight, start - fillingSecs, {}, &FlightSample::time);
    while (sample->time < start) replay.play(*sample++);

    const double heapBefore = mallinfo2().uordblks;
    for (auto _ : state) replay.play(*sample++);
    state.counters["heapGrowthKiB"] = (mallinfo2().uordblks - heapBefore) / 1024;
}

BENCHMARK_CAPTURE(fusionPass, atRest, EstimationMode::Automatic, computeLongRest, 70)->Iterations(passes);
BENCHMARK_CAPTURE(fusionPass, inATurn, EstimationMode::Automatic, computeTurn, 130)->Iterations(passes);
BENCHMARK_CAPTURE(fusionPass, particleGrid, EstimationMode::ParticleGrid, computeTurn, 130)
    ->Iterations(passes);
BENCHMARK_CAPTURE(fusionPass, speedParticles, EstimationMode::SpeedParticles, computeTurn, 130)
    ->Iterations(passes);
