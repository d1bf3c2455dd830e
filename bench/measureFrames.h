#pragma once

#include <benchmark/benchmark.h>

#include "support.h"

/// Times a frame, after five to warm up, and counts its allocations and draw calls.
template <class Frame>
void measureFrames(benchmark::State& state, const Frame& frame) {
    for (int i = 0; i < 5; ++i) frame();

    const long allocationsBefore = allocations, drawCallsBefore = drawCalls;
    for (auto _ : state) frame();
    const long allocated = allocations - allocationsBefore, drawn = drawCalls - drawCallsBefore;
    state.counters["allocations"] = {double(allocated), benchmark::Counter::kAvgIterations};
    state.counters["draws"] = {double(drawn), benchmark::Counter::kAvgIterations};
}
