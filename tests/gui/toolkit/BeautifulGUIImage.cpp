/*
 * Draws a texture with one red quarter into a blue window and reads single pixels back, which
 * tells apart where an image lies, how it is stretched, clipped and turned. The fixture makes the
 * textures and takes them out of the driver again after each test. Layout is checked through
 * relative positions as well, where rounding matters more than colour.
 */
#include "gui/toolkit/BeautifulGUIImage.h"

#include "gui/ToolkitWindow.h"
#include "gui/toolkit/SpinningGUIImage.h"

using namespace irr;
using namespace gui;

class Image : public ToolkitWindow {
protected:
    /// White, but for a red upper left corner.
    video::ITexture* texture(core::dimension2du size) {
        // The image belongs to the caller and is dropped once the texture has been made from it.
        video::IImage* image = window.driver.createImage(video::ECF_A8R8G8B8, size);
        image->fill(0xFFFFFFFF);
        for (u32 y = 0; y < size.Height / 2; ++y)
            for (u32 x = 0; x < size.Width / 2; ++x) image->setPixel(x, y, 0xFFFF0000);
        video::ITexture* texture = window.driver.addTexture("test", image);
        image->drop();
        return texture;
    }

    ~Image() override {
        // Textures of several calls share one name, so the search goes on until none is found.
        // This runs before the base class is destroyed, while the window still has its driver.
        while (video::ITexture* texture = window.driver.findTexture("test"))
            engine::removeTexture(window.driver, texture);
    }

    static constexpr u32 blue = 0xFF0000FF, white = 0xFFFFFFFF, red = 0xFFFF0000;
    // 64 wide and 128 high, twice as high as a square texture needs. With its ratio kept, the
    // image covers y from 132 to 196, so 104 shows the ground and 140 the image. Stretched, it
    // covers both. The column 150 is right of the red quarter either way.
    const core::recti place{100, 100, 164, 228};
};

TEST_F(Image, FillsItsPlaceOrKeepsItsRatio) {
    for (const bool keepsRatio : {false, true}) {
        auto* image =
            new BeautifulGUIImage(gui, drawer, texture({64, 64}),
                                  {.maintainAspectRatio = keepsRatio, .parent = dialog, .rectangle = place});
        frame();
        EXPECT_TRUE(isNear(window.pixel(150, 104), keepsRatio ? blue : white));
        EXPECT_TRUE(isNear(window.pixel(150, 140), white));
        image->remove();
    }
}

TEST_F(Image, GivesItsElementTheRatioOfTheTexture) {
    auto* image = new BeautifulGUIImage(gui, drawer, nullptr, {.maintainAspectRatio = true});
    new AggregateGUIElement(gui, Strip::Row, {.parent = dialog, .rectangle = {0, 0, 101, 101}}, {image});
    frame();
    EXPECT_EQ(image->getRelativePosition(), core::recti(0, 0, 100, 100));
    image->setTexture(texture({64, 32}));
    // A ratio of 2 makes 100 pixels of width 50 high, and the other 50 are shared out above and
    // below. Without a texture the element was square.
    EXPECT_EQ(image->getRelativePosition(), core::recti(0, 25, 100, 75));
}

TEST_F(Image, EndsAtTheEdgeOfItsStrip) {
    auto* strip = new AggregateGUIElement(gui, Strip::ScrollingColumn,
                                          {.parent = dialog, .rectangle = {100, 100, 201, 201}});
    for (int i = 0; i < 3; ++i)
        strip->addSubElement(new BeautifulGUIImage(gui, drawer, texture({64, 64}), {}));
    // Three images of 100 pixels in a strip of 100 leave 200 to scroll, and an eighth of that is
    // 25. The first then spans 75 to 175 with red down to 125, and the second starts with red at
    // 175.
    strip->setScrollPosition(0.125f, false);  // the first begins 25 pixels above the strip
    frame();
    const struct {
        core::position2di place;
        u32 color;
    } cases[] = {
        {{110, 98}, blue}, {{110, 110}, red}, {{110, 130}, white}, {{110, 180}, red}, {{110, 203}, blue}};
    for (const auto& c : cases) EXPECT_TRUE(isNear(window.pixel(c.place.X, c.place.Y), c.color)) << c.place.Y;
}

TEST_F(Image, IsNotDrawnElsewhereWhenItIsOutOfSight) {
    auto* strip =
        new CallbackInsertGUIElement(gui, {.parent = dialog, .rectangle = {100, 100, 200, 200}}, {});
    // The rectangle is relative to the strip, so the image begins at y = 300, where the strip has
    // ended at 200.
    new BeautifulGUIImage(gui, drawer, texture({64, 64}), {.parent = strip, .rectangle = {0, 200, 100, 300}});
    frame();
    for (const s32 y : {50, 150, 250, 350}) EXPECT_TRUE(isNear(window.pixel(50, y), blue)) << y;
}

TEST_F(Image, CanSpin) {
    auto* image = new SpinningGUIImage(gui, drawer, texture({64, 64}), 0.25,
                                       {.parent = dialog, .rectangle = {100, 100, 200, 200}});
    const core::position2di corners[] = {
        {120, 120}, {120, 180}, {180, 180}, {180, 120}};  // counter-clockwise
    const auto findRed = [&] {
        for (int i = 0; i < 4; ++i)
            if (isNear(window.pixel(corners[i].X, corners[i].Y), red)) return i;
        return -1;
    };
    now = 100;
    frame(0);
    EXPECT_EQ(findRed(), 0);
    frame(1);
    EXPECT_EQ(findRed(), 1);
    // The numbers fit an angle of time by frequency: 100 s · 0.25 are 25 whole turns, and 101 s
    // add a quarter. Reversing the sign at 101 s therefore shows the quarter turn on the other
    // side at once, without any time passing.
    image->setFrequency(-0.25);
    frame(0);
    EXPECT_EQ(findRed(), 3);
}
