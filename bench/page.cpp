/*
 * Times frames of the whole program on three of its pages, each in two sizes of the window. The
 * receiver sends a report before each frame, outside the timing. A case resizes the window, lets
 * its flight settle and run, and gives the window its former size back.
 */
#include <benchmark/benchmark.h>

#include "SampleFlight.h"
#include "app/frame.h"
#include "support.h"
#include "support/resizeWindow.h"

/// A whole frame of the program in flight. It waits for its time, so only the processor's time counts, that
/// of software rendering included.
static void drawPage(benchmark::State& state, SampleFlight::Page page) {
    irr::IrrlichtDevice* device = benchWindow();
    if (!device) return state.SkipWithError("no display");
    const irr::core::dimension2du formerSize = device->getVideoDriver()->getScreenSize();
    resizeWindow(*device, {irr::u32(state.range(0)), irr::u32(state.range(1))});
    {
        const bool withLand = page != SampleFlight::Instruments;
        // Destroyed at the end of this block, so the program is gone before the window is resized.
        SampleFlight flight(*device, page, withLand);
        const auto frame = [&] {
            // Irrlicht handles the window's events and its timer here.
            device->run();
            runFrame(flight.getContext());
        };
        const int framesToSettle = withLand ? 150 : 30;  // until meshes and map are there
        for (int i = 0; i < framesToSettle; ++i) {
            flight.report();
            frame();
        }
        long allocated = 0, drawn = 0;
        for (auto _ : state) {
            state.PauseTiming();
            flight.report();
            // Read after the report, so that what it allocates is left out of the frame's figures.
            const long allocationsBefore = allocations, drawCallsBefore = drawCalls;
            state.ResumeTiming();
            frame();
            allocated += allocations - allocationsBefore;
            drawn += drawCalls - drawCallsBefore;
        }
        const auto perFrame = benchmark::Counter::kAvgIterations;
        state.counters["allocations"] = {double(allocated), perFrame};
        state.counters["draws"] = {double(drawn), perFrame};
    }
    resizeWindow(*device, formerSize);
}

static void onBothScreens(benchmark::internal::Benchmark* benchmark) {
    benchmark->Args({800, 480})->Args({1920, 1080})->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
    // Fixed, so that the library doesn't choose a count by the speed of a page.
    benchmark->Iterations(200);
}
BENCHMARK_CAPTURE(drawPage, instruments, SampleFlight::Instruments)->Apply(onBothScreens);
BENCHMARK_CAPTURE(drawPage, viewAndMap, SampleFlight::ViewAndMap)->Apply(onBothScreens);
BENCHMARK_CAPTURE(drawPage, viewMapAndSideView, SampleFlight::ViewMapAndSideView)->Apply(onBothScreens);
