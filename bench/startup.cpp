/*
 * Times a loop that does nothing but keep one ChartPosition from being optimized away.
 */
#include <benchmark/benchmark.h>

#include "foundation/ChartPosition.h"

static void copyPosition(benchmark::State& state) {
    ChartPosition position{8.5, 47.4};
    for (auto _ : state) benchmark::DoNotOptimize(position);
}
BENCHMARK(copyPosition);
