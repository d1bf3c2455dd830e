#include "foundation/math/SampleList.h"

#include <benchmark/benchmark.h>

/// What the attitude reference does with each of its sensors every millisecond.
static void addAndBlurSample(benchmark::State& state) {
    using Vector = irr::core::vector3d<double>;
    SampleList<Vector> list({.resolution = 0.0005, .sigma = 0.5}, {}, 0);
    double time = 0;
    for (auto _ : state) {
        time += 0.001;
        list.addSample({1, 2, 3}, time);
        benchmark::DoNotOptimize(list.calcLastValueBlured());
    }
}
BENCHMARK(addAndBlurSample);
