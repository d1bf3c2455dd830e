// The chart at real size. AURILON_DATA names a data folder with ChartData/, as the packager makes it.

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "app/Application.h"
#include "app/frame.h"
#include "charts/ChartDatabase.h"
#include "charts/elements/elementFactories.h"
#include "support.h"
#include "support/prepareHome.h"

namespace fs = std::filesystem;

namespace {

constexpr ChartPosition frankfurt{8.57, 50.03};

/// Empty for a benchmark without data, and when there are none: then it is skipped.
std::string getChartFolder(benchmark::State& state, bool withData = true) {
    if (!withData) return {};
    // Absolute, because startWithChart makes this the target of a symbolic link, and a relative
    // target would be looked up from the link's own directory.
    if (const char* folder = std::getenv("AURILON_DATA")) return fs::absolute(folder) / "ChartData/";
    // This doesn't leave the calling benchmark, which goes on with an empty folder; its timed loop
    // then makes no pass.
    state.SkipWithError("AURILON_DATA names no data folder");
    return {};
}

std::unique_ptr<ChartDatabase> openChart(const std::string& folder) {
    auto chart = std::make_unique<ChartDatabase>(getElementFactories(),
                                                 ChartDatabase::Folders{folder, folder}, 100000);
    chart->loadSCIs("");
    return chart;
}

// Adds what malloc has handed out from its arenas and what it has mapped apart for large blocks,
// as either alone would miss a part. 30,000,000 and 20,000,000 bytes give 50.
double getHeapMB() {
    const auto heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd) / 1e6;
}

void loadChart(benchmark::State& state, bool withData) {
    const std::string folder = getChartFolder(state, withData);
    openChart(folder);  // the first time computes what later ones read
    for (auto _ : state) {
        const double before = getHeapMB();
        const auto chart = openChart(folder);
        // Taken while the chart still exists, so the difference is what it holds. Each pass
        // overwrites the counter, and the last one's value is reported.
        state.counters["heapMB"] = getHeapMB() - before;
        state.counters["elements"] = chart->getStaticElementCount();
    }
}
BENCHMARK_CAPTURE(loadChart, empty, false)->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(loadChart, data, true)->Iterations(3)->Unit(benchmark::kMillisecond);

/// The whole program, from its window to its first frame.
void startWithChart(benchmark::State& state, bool withData) {
    const std::string folder = getChartFolder(state, withData);
    irr::IrrlichtDevice* const device = benchWindow();
    const fs::path home = fs::temp_directory_path() / ("aurilon-start-" + std::to_string(getpid()));
    if (!device || prepareHome(home) != 0) return state.SkipWithError("No window, or no home");
    if (!folder.empty()) {
        // Outside the timing, as in loadChart, so that the start finds what the first opening
        // computes.
        openChart(folder);
        fs::create_directories(home / ".Aurilon");
        // Frees the name, since create_directory_symlink throws if it is taken; remove accepts
        // that nothing is there.
        fs::remove(home / ".Aurilon/ChartData");
        fs::create_directory_symlink(folder, home / ".Aurilon/ChartData");
    }
    for (auto _ : state) {
        Application program(device, (home / "aurilon").c_str(), true);
        drawFrame(program);
    }
    // The device outlives the program, so what is left in its GUI is taken out here.
    device->getGUIEnvironment()->clear();
    // Removes the link to the charts but doesn't follow it, so the data folder stays whole.
    fs::remove_all(home);
}
BENCHMARK_CAPTURE(startWithChart, empty, false)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(startWithChart, data, true)->Iterations(1)->Unit(benchmark::kMillisecond);

void findInChartWithin50NM(benchmark::State& state) {
    const auto chart = openChart(getChartFolder(state));
    const auto find = [&chart] { return chart->findChartElementsInVicinity(frankfurt, 50, false, true); };
    state.counters["found"] = static_cast<double>(find().size());  // and warms the cache
    for (auto _ : state) benchmark::DoNotOptimize(find());
}
BENCHMARK(findInChartWithin50NM)->Iterations(1000)->Unit(benchmark::kMillisecond);

/// Letter by letter, as it is typed.
void findInChartByName(benchmark::State& state) {
    const auto chart = openChart(getChartFolder(state));
    const std::string name = "FRANKFURT";
    // One pass is nine searches, from F and FR up to FRANKFURT, and looks up each element found.
    for (auto _ : state)
        for (std::size_t length = 1; length <= name.size(); ++length)
            for (const int id : chart->getMatchingChartElements(name.substr(0, length), 100))
                benchmark::DoNotOptimize(chart->getChartElement(id));
}
BENCHMARK(findInChartByName)->Iterations(1000)->Unit(benchmark::kMillisecond);

}  // namespace
