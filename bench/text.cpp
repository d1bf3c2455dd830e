/*
 * Compares two ways of drawing the same label 200 times in a frame, and times measuring its size.
 * With the argument 1 the text is laid out once into a mesh buffer, which each draw uses again;
 * with 0 the font gets the text itself each time. Both benchmarks load the font anew through a
 * manager of their own and are skipped when the window or the font is missing.
 */
#include <benchmark/benchmark.h>

#include "graphics/engine.h"
#include "graphics/fonts/BMFontLoader.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "measureFrames.h"
#include "support.h"

using namespace irr;

static const core::stringw label = L"Frankfurt/Main EDDF 118.780";

/// A frame with 200 texts, drawn from buffers that are kept or from the text itself.
static void drawTexts(benchmark::State& state) {
    IrrlichtDevice* device = benchWindow();
    if (!device) return state.SkipWithError("no display");
    video::IVideoDriver& driver = *device->getVideoDriver();
    FlexibleFontManager manager(*device);
    // The loader has to be there before getFont() is called, as the manager is given no other
    // here.
    manager.addFontLoader(std::make_unique<BMFontLoader>(manager));
    FlexibleFont* font = manager.getFont(AURILON_HOME "/media/sdff/Roboto.fnt");
    if (!font) return state.SkipWithError("no font");
    font->setDefaultMaterialType(manager.getSDFFMaterialType());
    font->setDefaultScale({0.5f, 0.5f});
    scene::SMeshBuffer buffer;
    font->fillMeshBuffer(buffer, label.c_str(), 4, false, video::SColor(0xFFFFFFFF));
    // The size is taken from the filled buffer, so this must follow fillMeshBuffer(). It is
    // computed once, like the buffer, and is not part of a frame.
    const core::dimension2du size = get2DDimensionFromMeshBuffer(buffer);

    const auto frame = [&] {
        engine::beginFrame(driver, video::SColor(0));
        for (int i = 0; i < 200; ++i) {
            // Each text stands one pixel further right and three further down: the last begins at
            // 199, 597 and still fits into the window's height of 720.
            const core::recti place(i, 3 * i, i + 300, 3 * i + 20);
            // Both branches draw the same label at the same place, so the difference in time comes
            // from how the text is supplied.
            if (state.range(0))
                font->drawFontMeshBuffer(buffer, size, place, false, true, nullptr);
            else
                font->draw(label, place, video::SColor(0xFFFFFFFF), false, true);
        }
        driver.endScene();
    };
    measureFrames(state, frame);
}
BENCHMARK(drawTexts)->ArgName("kept")->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond);

static void measureText(benchmark::State& state) {
    // Nothing is drawn here, but the font manager needs a device.
    IrrlichtDevice* device = benchWindow();
    if (!device) return state.SkipWithError("no display");
    FlexibleFontManager manager(*device);
    manager.addFontLoader(std::make_unique<BMFontLoader>(manager));
    const FlexibleFont* font = manager.getFont(AURILON_HOME "/media/sdff/Roboto.fnt");
    if (!font) return state.SkipWithError("no font");
    for (auto _ : state) benchmark::DoNotOptimize(font->getDimension(label.c_str()));
}
BENCHMARK(measureText);
