#include <benchmark/benchmark.h>
#include <malloc.h>

#include "Replay.h"

/// One pass of the fusion thread, which has a millisecond, from some time of the model flight on. The heap is
/// measured before and after 30 s of them.
static void fusionPass(benchmark::State& state, EstimationMode mode, double start) {
    constexpr double stepSecs = 0.00105;
    static const std::vector<FlightSample> flight = computeModelFlight(5, stepSecs, phase::turn.end);
    const auto first = std::ranges::lower_bound(flight, start, {}, &FlightSample::time);

    // Until all lists are full.
    Replay replay({.estimationMode = mode});
    auto sample = first - std::min<std::ptrdiff_t>(first - flight.begin(), 62 / stepSecs);
    while (sample != first) replay.play(*sample++);

    const double heapBefore = mallinfo2().uordblks;
    for (auto _ : state) replay.play(*sample++);
    state.counters["heapGrowthKiB"] = (mallinfo2().uordblks - heapBefore) / 1024;
}

constexpr int passes = 28000;
BENCHMARK_CAPTURE(fusionPass, atRest, EstimationMode::Automatic, 10)->Iterations(passes);
BENCHMARK_CAPTURE(fusionPass, inATurn, EstimationMode::Automatic, 130)->Iterations(passes);
BENCHMARK_CAPTURE(fusionPass, particleGrid, EstimationMode::ParticleGrid, 130)->Iterations(passes);
BENCHMARK_CAPTURE(fusionPass, speedParticles, EstimationMode::SpeedParticles, 130)->Iterations(passes);
