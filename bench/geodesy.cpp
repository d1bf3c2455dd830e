/*
 * Times distance, bearing and conversion to a metre frame between two fixed places.
 */
#include "foundation/geo/geodesy.h"

#include <benchmark/benchmark.h>

// Longitude first, then latitude, in degrees.
static constexpr ChartPosition zurich{8.55, 47.46};
static constexpr ChartPosition berlin{13.5, 52.36};

static void measureDistance(benchmark::State& state) {
    ChartPosition from = zurich;
    for (auto _ : state) {
        // Makes the compiler assume that from may have changed; otherwise it could compute the
        // constant result once and move it out of the loop.
        benchmark::DoNotOptimize(from);
        benchmark::DoNotOptimize(calcDistance2(from, berlin));
    }
}
BENCHMARK(measureDistance);

static void measureBearing(benchmark::State& state) {
    ChartPosition from = zurich;
    for (auto _ : state) {
        benchmark::DoNotOptimize(from);
        benchmark::DoNotOptimize(calcBearing2(from, berlin));
    }
}
BENCHMARK(measureBearing);

static void enterMetreFrame(benchmark::State& state) {
    ChartPosition position = berlin;
    for (auto _ : state) {
        benchmark::DoNotOptimize(position);
        benchmark::DoNotOptimize(ChartPosition2Vector3df64(zurich, position));
    }
}
BENCHMARK(enterMetreFrame);
