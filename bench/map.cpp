// The moving map around Nuremberg, over the charts of the data folder that AURILON_DATA names.
// GALLIUM_NOOP=1 leaves software rendering out; drawPage is the frame of instruments to compare with.

#include <benchmark/benchmark.h>

#include <cstdlib>

#include "SampleFlight.h"
#include "charts/IChart.h"
#include "foundation/geo/units.h"
#include "graphics/engine.h"
#include "map2d/Map2D.h"
#include "map2d/MapParts.h"
#include "sensors/core/SensorManager.h"
#include "support.h"
#include "support/resizeWindow.h"
#include "terrain/TerrainManager.h"

namespace {

constexpr ChartPosition nuremberg{11.08, 49.5};

// A SampleFlight with a map of its own, both driven by hand: report brings in what the receiver
// sends, frame draws only this map and not the program's page. flight_ is declared first, since
// the context and the map come from it, and so it is destroyed last.
class MapFlight {
public:
    MapFlight(irr::IrrlichtDevice& device, const char* chartData, double radiusNm) : flight_(device) {
        const std::filesystem::path installed = context_.getPath("ChartData/");
        // Links are made absolute, as a relative target would be looked up from the folder of the
        // link.
        for (const auto& entry : std::filesystem::directory_iterator(chartData))
            std::filesystem::create_symlink(absolute(entry.path()), installed / entry.path().filename());
        // The program has started before the links were made, so it has to read its packages
        // again.
        context_.chart->reloadPackages();

        for (int i = 0; i < 30; ++i) {
            report();
            frame();
        }
        MapView& view = parts.scene.view;
        // The offset counts from the place that the view has now: at longitude 10.5 it is 0.58.
        view.settledOffset.set(nuremberg.longitude - view.position.longitude,
                               nuremberg.latitude - view.position.latitude);
        // Pixels per metre that put the radius at half the view's height: 480 pixels and 22.5
        // nautical miles give 240 / 41670 = 0.00576.
        parts.controls.modifyZoom(view.getHeight() / 2.0 / (radiusNm * metresPerNauticalMile), true, false);
        redraw();
        while (!parts.labels.isSolved()) frame();
    }

    void report() {
        flight_.report();
        context_.sensorManager->Update();
        context_.terrainManager->Update();
    }

    void frame() {
        irr::video::IVideoDriver& driver = *context_.device->getVideoDriver();
        engine::beginFrame(driver, 0xff000000);
        map_.render(context_.getPanelArea());
        driver.endScene();
    }

    /// Returns the frames that it took.
    int redraw() {
        // At least one frame is drawn before the test, as the chart may need several to be
        // complete; one that is done in the first returns 1.
        parts.chart.requestRestart();
        int frames = 0;
        do {
            frame();
            ++frames;
        } while (!parts.chart.isComplete());
        return frames;
    }

private:
    SampleFlight flight_;
    Context& context_ = flight_.getContext();
    Map2D map_{context_, MapSetup()};

public:
    MapParts& parts = map_.getParts();
};

template <class Measure>
void inFlight(benchmark::State& state, double radiusNm, Measure measure) {
    irr::IrrlichtDevice* const device = benchWindow();
    const char* const data = std::getenv("AURILON_DATA");
    // Tested before a string is made of it, which must not get a null pointer.
    if (!device || !data) return state.SkipWithError(device ? "no AURILON_DATA" : "no display");
    const std::string chartData = std::string(data) + "/ChartData";
    const irr::core::dimension2du formerSize = device->getVideoDriver()->getScreenSize();
    resizeWindow(*device, {irr::u32(state.range(0)), irr::u32(state.range(1))});
    {
        // The block ends the flight and its map before the window is resized back; the counters
        // are read inside it, while the parts exist.
        MapFlight flight(*device, chartData.c_str(), radiusNm);
        measure(flight);
        state.counters["elements"] = flight.parts.chart.getPass().getElementCount();
        state.counters["labels"] = double(flight.parts.labels.getBoxes().size());
    }
    resizeWindow(*device, formerSize);
}

constexpr auto each = benchmark::Counter::kAvgIterations;

/// At the zoom that a map begins with, which has labels.
void followMap(benchmark::State& state) {
    inFlight(state, 22.5, [&](MapFlight& flight) {
        long allocated = 0, drawn = 0, files = 0;
        for (auto _ : state) {
            state.PauseTiming();
            // Not timed, and done before the totals are read, so that only the frame's own work is
            // counted.
            flight.report();
            const long allocationsBefore = allocations, drawCallsBefore = drawCalls,
                       filesBefore = openedFiles;
            state.ResumeTiming();
            flight.frame();
            allocated += allocations - allocationsBefore;
            drawn += drawCalls - drawCallsBefore;
            files += openedFiles - filesBefore;
        }
        state.counters["allocations"] = {double(allocated), each};
        state.counters["draws"] = {double(drawn), each};
        state.counters["files"] = {double(files), each};
    });
}

/// With the elements in the cache, as far as they fit.
void redrawMap(benchmark::State& state) {
    inFlight(state, 50, [&](MapFlight& flight) {
        long frames = 0;
        // A pass is a whole redraw: 600 frames in 100 passes are shown as 6.
        for (auto _ : state) frames += flight.redraw();
        state.counters["frames"] = {double(frames), each};
    });
}

}  // namespace

BENCHMARK(followMap)->Args({800, 480})->Args({1920, 1080})->Unit(benchmark::kMillisecond);
BENCHMARK(redrawMap)->Args({800, 480})->Args({1920, 1080})->Unit(benchmark::kMillisecond);
