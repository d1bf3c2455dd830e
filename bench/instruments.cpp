/*
 * Draws five instruments into the window without the program's own frame around them. A temporary
 * home, a context and a sensor manager are put together by hand, and one position value is set so
 * that there is data to show. The counters of allocations and draw calls are running totals, so
 * their growth over the timed frames is averaged.
 */
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <filesystem>

#include "../tests/sensors/core/RecordingHost.h"
#include "app/Context.h"
#include "foundation/IniFile.h"
#include "graphics/Drawer2D.h"
#include "graphics/engine.h"
#include "panels/instruments/Altimeter.h"
#include "panels/instruments/AttitudeIndicator.h"
#include "panels/instruments/Compass.h"
#include "panels/instruments/SpeedIndicator.h"
#include "panels/instruments/VerticalSpeedIndicator.h"
#include "sensors/core/Position_Data.h"
#include "sensors/core/SensorDataFactory.h"
#include "sensors/core/SensorManager.h"
#include "support.h"

using namespace irr;

namespace {

/// An installation whose user has chosen where all data goes.
struct Home {
    Home() {
        std::filesystem::create_directories(path / "data");
        // A link, so remove_all takes away only the link and leaves the media where they are.
        std::filesystem::create_directory_symlink(AURILON_HOME "/media", path / "media");
        IniFile places;
        for (const char* key : {"Backgrounds", "Terrain", "Data", "Logs"}) places.set("", key, path / "");
        places.save(path / "data/data.ini");
    }
    ~Home() { std::filesystem::remove_all(path); }

    // Initialised before the constructor's body, which needs it, though it stands below. The
    // process number keeps runs at the same time apart.
    const std::filesystem::path path =
        std::filesystem::temp_directory_path() / ("aurilon-bench-" + std::to_string(getpid()));
};

}  // namespace

/// A page with the five instruments of 400 × 400 pixels and less.
static void drawInstruments(benchmark::State& state) {
    IrrlichtDevice* device = benchWindow();
    if (!device) return state.SkipWithError("no display");
    video::IVideoDriver& driver = *device->getVideoDriver();
    // The locals go in reverse order: first the instruments, then the context with its sensor
    // manager, then the host that the manager was given, and the directory last.
    const Home home;
    RecordingHost host;
    Context context(device, (home.path / "aurilon").c_str(), false);
    context.sensorManager = std::make_unique<SensorManager>(host, *context.unitConverter);
    SensorManager& sensors = *context.sensorManager;
    addSensorDataFactories(sensors);
    sensors.loadSensorSettingsFromIni({});
    // A simulated place is enough to move the needles.
    dynamic_cast<Position_Data&>(*sensors.getSensorInterface(0).getData(ISensorData::POSITION)).longitude =
        11;

    AttitudeIndicator attitude(context);
    Altimeter altimeter(context, nullptr);
    Compass compass(context, [] { return std::optional(45.0); });
    VerticalSpeedIndicator verticalSpeed(context);
    SpeedIndicator speed(context, SpeedIndicatorFactory::getDial(nullptr));
    const auto frame = [&] {
        engine::beginFrame(driver, video::SColor(0));
        attitude.render({0, 0, 400, 400});
        altimeter.render({400, 0, 800, 400});
        compass.render({800, 0, 1200, 400});
        verticalSpeed.render({0, 400, 300, 700});
        speed.render({400, 400, 700, 700});
        driver.endScene();
    };
    // Leaves work done only in the first frames out of the figures.
    for (int i = 0; i < 5; ++i) frame();

    const long allocationsBefore = allocations, drawCallsBefore = drawCalls;
    for (auto _ : state) frame();
    const auto perFrame = benchmark::Counter::kAvgIterations;
    // 12000 allocations in 400 frames are shown as 30.
    state.counters["allocations"] = {double(allocations - allocationsBefore), perFrame};
    state.counters["draws"] = {double(drawCalls - drawCallsBefore), perFrame};
}
BENCHMARK(drawInstruments)->Unit(benchmark::kMillisecond);
