/*
 * Measures frames in which the GUI environment draws a window full of widgets with the program's
 * own Skin. The benchmark's argument turns the drawer's automatic reset of transforms on or off,
 * so the two runs compare both ways of drawing. The window is shared with other benchmarks, so the
 * skin and the widgets are taken out again at the end.
 */
#include <benchmark/benchmark.h>

#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "graphics/skin/Skin.h"
#include "measureFrames.h"
#include "support.h"

using namespace irr;
using namespace gui;

/// A frame with a dialog of 40 buttons, as many edit boxes and check boxes, and a list.
static void drawDialog(benchmark::State& state) {
    IrrlichtDevice* device = benchWindow();
    if (!device) return state.SkipWithError("no display");
    video::IVideoDriver& driver = *device->getVideoDriver();
    IGUIEnvironment& gui = *device->getGUIEnvironment();
    Drawer2D drawer(*device);
    drawer.setAutoResetTransformEnabled(state.range(0));
    const auto home = [](const std::string& path) { return AURILON_HOME "/" + path; };
    const Counted<Skin> skin(new Skin(Counted<IGUISkin>(gui.createSkin(EGST_WINDOWS_CLASSIC)), *device,
                                      drawer, {home, [](video::SColor) {}}, Skin::Dark));
    gui.setSkin(skin.get());

    IGUIWindow* window = gui.addWindow({10, 10, 1270, 710});
    window->setDrawTitlebar(false);
    for (s32 i = 0; i < 40; ++i) {
        // Ten places to a column: i = 23 gives column 2 and row 3, thus an offset of 280, 180.
        const core::recti place = core::recti(10, 10, 130, 50) + core::position2di(i / 10 * 140, i % 10 * 60);
        gui.addButton(place, window);
        // The edit boxes repeat the pattern 560 pixels further right, just past the four button
        // columns of 140 each.
        gui.addEditBox(L"", place + core::position2di(560, 0), true, window);
        gui.addCheckBox(true, core::recti(10, 620, 30, 640) + core::position2di(i * 30, 0), window);
    }
    const auto frame = [&] {
        engine::beginFrame(driver, skin->getBackgroundColor());
        gui.drawAll();
        // The transforms are reset at the end of each frame under either argument, so none is
        // carried into the next frame.
        drawer.reset2DTransforms();
        driver.endScene();
    };
    measureFrames(state, frame);
    // The GUI environment outlives this function, but skin and drawer do not. The widgets go and a
    // classic skin takes over before those two are destroyed.
    gui.clear();
    gui.setSkin(Counted<IGUISkin>(gui.createSkin(EGST_WINDOWS_CLASSIC)).get());
}
BENCHMARK(drawDialog)->ArgName("resetEachTime")->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond);
