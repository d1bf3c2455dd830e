/*
 * Times frames in which one mesh buffer is drawn 200 times, with only the world matrix changed
 * between the draws.
 */
#include <benchmark/benchmark.h>

#include "graphics/engine.h"
#include "support.h"

using namespace irr;
using namespace video;

/// 200 blended quads, about what a full panel draws. Needs a display.
static void drawBuffer(benchmark::State& state) {
    IrrlichtDevice* device = benchWindow();
    if (!device) return state.SkipWithError("no display");
    IVideoDriver& driver = *device->getVideoDriver();

    scene::SMeshBuffer quad;
    for (const auto& [x, y] : {std::pair{0.f, 0.f}, {.05f, 0.f}, {.05f, .05f}, {0.f, .05f}})
        quad.Vertices.push_back(S3DVertex(x, y, 0, 0, 0, -1, SColor(128, 255, 255, 255), 0, 0));
    // Two triangles, 0-1-2 and 0-2-3, which share the diagonal from the first corner to the third.
    for (u16 index : {0, 1, 2, 0, 2, 3}) quad.Indices.push_back(index);
    SMaterial material;
    material.MaterialType = EMT_TRANSPARENT_ALPHA_CHANNEL;
    material.Lighting = false;
    material.BackfaceCulling = false;

    core::matrix4 place;
    for (auto _ : state) {
        engine::beginFrame(driver, SColor(255, 0, 0, 0));
        for (int i = 0; i < 200; ++i) {
            // Sets out 20 columns 0.1 apart and 10 rows 0.2 apart. Quad 57 is in column 17 of row
            // 2, at x = 0.7 and y = -0.6.
            place.setTranslation({static_cast<f32>(i % 20) / 10 - 1, static_cast<f32>(i / 20) / 5 - 1, 0});
            driver.setTransform(ETS_WORLD, place);
            engine::drawBuffer(driver, quad, material);
        }
        driver.endScene();
    }
}
BENCHMARK(drawBuffer)->Unit(benchmark::kMillisecond);
