/*
 * Measures frames with a table of texts in a scrolling column, drawn with the program's own Skin.
 * The arguments give the number of rows and whether the table scrolls; all four combinations run,
 * which shows what rows out of sight cost. Fonts, drawer and skin are local while the window is
 * shared, so the GUI is emptied and given another skin before the function ends.
 */
#include <benchmark/benchmark.h>

#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "graphics/fonts/BMFontLoader.h"
#include "graphics/fonts/FlexibleFontManager.h"
#include "graphics/skin/Skin.h"
#include "gui/toolkit/AggregateGUIElement.h"
#include "gui/toolkit/BeautifulGUIText.h"
#include "measureFrames.h"
#include "support.h"

using namespace irr;
using namespace gui;

/// A frame with a table of 11 columns, of whose rows 16 are seen.
static void drawTable(benchmark::State& state) {
    IrrlichtDevice* device = benchWindow();
    if (!device) return state.SkipWithError("no display");
    video::IVideoDriver& driver = *device->getVideoDriver();
    IGUIEnvironment* gui = device->getGUIEnvironment();
    Drawer2D drawer(*device);
    FlexibleFontManager fonts(*device);
    fonts.addFontLoader(std::make_unique<BMFontLoader>(fonts));
    FlexibleFont* font = fonts.getFont(AURILON_HOME "/media/sdff/Roboto.fnt");
    if (!font) return state.SkipWithError("no font");
    // The font's material and scale are set before the skin and the texts get to use it.
    font->setDefaultMaterialType(fonts.getSDFFMaterialType());
    font->setDefaultScale({0.3f, 0.3f});
    // Used twice: as the base of the program's skin, and at the end as its replacement.
    const auto newClassicSkin = [&] { return Counted<IGUISkin>(gui->createSkin(EGST_WINDOWS_CLASSIC)); };
    const Counted<Skin> skin(new Skin(
        newClassicSkin(), *device, drawer,
        {[](const std::string& path) { return AURILON_HOME "/" + path; }, setAllBeautifulTextStandardColor},
        Skin::Dark));
    skin->setFont(font);
    gui->setSkin(skin.get());

    auto* table =
        new AggregateGUIElement(gui, Strip::ScrollingColumn, {.id = 3, .rectangle = {0, 0, 1280, 720}});
    // With eleven texts in each row, 16 rows make 176 texts and 2000 rows make 22,000.
    for (int i = 0; i < state.range(0); ++i) {
        // A row takes a sixteenth of the height, 45 of 720 pixels. The f matters, as 1 / 16 in
        // whole numbers would be 0. The ids alternate between 7 for even and 6 for odd rows.
        auto* row = new AggregateGUIElement(gui, Strip::Row, {.space = 1 / 16.f, .id = i % 2 ? 6 : 7});
        for (int k = 0; k < 11; ++k) row->addSubElement(new BeautifulGUIText(gui, L"12:34", {}, {}));
        table->addSubElement(row);
    }

    float position = 0;
    const auto frame = [&] {
        // The position grows by 0.001 a frame and returns to 0 once it reaches 0.9, after some 900
        // frames, so the table is moved in every frame.
        if (state.range(1))
            table->setScrollPosition(position = position < 0.9f ? position + 0.001f : 0, false);
        engine::beginFrame(driver, video::SColor(0));
        gui->drawAll();
        driver.endScene();
    };
    measureFrames(state, frame);
    // The widgets go first and then the skin is replaced, since the environment would otherwise
    // keep using a skin whose drawer and fonts are about to be destroyed.
    gui->clear();
    gui->setSkin(newClassicSkin().get());
}
BENCHMARK(drawTable)
    ->ArgNames({"rows", "scrolls"})
    ->ArgsProduct({{16, 2000}, {0, 1}})
    ->Unit(benchmark::kMillisecond);
