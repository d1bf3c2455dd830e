/*
 * Times the same Drawer2D frame with the automatic reset of transforms switched on and switched
 * off.
 */
#include <benchmark/benchmark.h>

#include <cmath>

#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "measureFrames.h"
#include "support.h"

using namespace irr;

/// A frame as busy as that of a map: 200 quads and 50 polygons of 24 points, every other one filled.
static void drawFrame(benchmark::State& state) {
    IrrlichtDevice* device = benchWindow();
    if (!device) return state.SkipWithError("no display");
    video::IVideoDriver& driver = *device->getVideoDriver();
    Drawer2D drawer(*device);
    drawer.setAutoResetTransformEnabled(state.range(0));
    Drawer2D::Points outline;
    // The points are 0.26 radians apart on a circle of radius 20. The last is at 23 * 0.26 = 5.98,
    // short of the full 6.28, so it doesn't fall on the first.
    for (int i = 0; i < 24; ++i)
        outline.push_back({640 + 20 * std::cos(i * 0.26f), 360 + 20 * std::sin(i * 0.26f)});

    const auto frame = [&] {
        engine::beginFrame(driver, video::SColor(0));
        for (int i = 0; i < 200; ++i) drawer.draw(nullptr, core::recti(i, i, i + 20, i + 20));
        for (int i = 0; i < 25; ++i) {
            drawer.drawFilledPolygon(outline, video::SColor(0x80FFFFFF), {0, 0}, {1280, 720}, nullptr, 1);
            drawer.drawPolygon(outline, video::SColor(0xFFFFFFFF), 3, 0.1f, nullptr, true, 0.5f, true);
        }
        // With the automatic reset off, the frame has to do this itself before the next one
        // starts.
        drawer.reset2DTransforms();
        driver.endScene();
    };
    measureFrames(state, frame);
}
BENCHMARK(drawFrame)->ArgName("resetEachTime")->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond);
