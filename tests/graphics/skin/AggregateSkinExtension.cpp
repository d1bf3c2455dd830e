// The looks of toolkit elements.

#include "graphics/skin/AggregateSkinExtension.h"

#include "graphics/skin/RectangularAggregation.h"
#include "graphics/skin/ScrollBarImageSkinExtension.h"
#include "graphics/skin/SkinWindow.h"

using namespace irr;
using video::SColor;

// Whatever differs from the ground counts as drawn, so nothing under test may be drawn in exactly
// this blue.
static const SColor Ground = 0xFF0000FF, White = 0xFFFFFFFF;

class ToolkitLooks : public SkinWindow {
protected:
    /// The smallest rectangle around everything that was drawn.
    core::recti drawn(const std::function<void()>& draws) {
        draw(draws);
        core::recti found;
        // The search leaves 40 pixels around the place on each side. Anything drawn farther out
        // goes unnoticed.
        for (s32 y = 60; y < 240; ++y)
            for (s32 x = 60; x < 240; ++x)
                if (window.pixel(x, y) != Ground) {
                    const core::recti pixel(x, y, x + 1, y + 1);
                    // An empty rectangle lies at the origin, and adding points to it would stretch
                    // it from there. It is therefore replaced by the first pixel found. Right and
                    // bottom are exclusive, and if nothing was drawn the result stays 0 0 0 0.
                    if (found.getArea() == 0) found = pixel;
                    found.addInternalPoint(pixel.UpperLeftCorner);
                    found.addInternalPoint(pixel.LowerRightCorner);
                }
        return found;
    }

    static std::string text(const core::recti& r) {
        return std::to_string(r.UpperLeftCorner.X) + " " + std::to_string(r.UpperLeftCorner.Y) + " " +
               std::to_string(r.LowerRightCorner.X) + " " + std::to_string(r.LowerRightCorner.Y);
    }

    video::ITexture* const white = window.driver.getTexture(home("media/white.png").c_str());
    const core::recti place{100, 100, 200, 200};
};

TEST_F(ToolkitLooks, BordersReachOutOfTheElementButNotFarOutOfTheClip) {
    AggregateSkinExtension pane(*skin, {.sunkenPane = true, .texture = white});  // 3.1 pixels of border
    EXPECT_EQ(text(drawn([&] { pane.drawSunkenPane(nullptr, place, nullptr); })), "97 97 203 203");

    // The clip is widened by the border too: from 150 it moves up to 146.9, and drawing starts in
    // row 146. That must not bring back an element that is itself outside: with a clip from 201
    // the border would still reach to 203, but the element ends at 200, so nothing is drawn.
    const std::pair<core::recti, const char*> cases[] = {
        {{0, 150, 800, 480}, "97 146 203 203"},
        {{0, 0, 800, 480}, "97 97 203 203"},
        {{0, 201, 800, 480}, "0 0 0 0"},  // scrolled out by a pixel
    };
    for (const auto& [clip, expected] : cases)
        EXPECT_EQ(text(drawn([&, c = &clip] { pane.drawSunkenPane(nullptr, place, c); })), expected);
}

TEST_F(ToolkitLooks, FramesAreCutToTheClip) {
    RectangularAggregation frame(*skin);
    const core::recti clip(0, 150, 800, 480), beside(0, 300, 800, 480);
    // Unlike the pane above, the frame doesn't reach over the clip's edge. Its rectangle is cut
    // first and then outlined, so there is a line along row 150, where the clip begins, and the
    // inside stays empty.
    EXPECT_EQ(text(drawn([&] { frame.drawSunkenPane(nullptr, place, &clip); })), "100 150 201 201");
    EXPECT_EQ(window.pixel(150, 150), SColor(0xFF40465B));
    EXPECT_EQ(window.pixel(150, 175), Ground);
    EXPECT_EQ(text(drawn([&] { frame.drawSunkenPane(nullptr, place, &beside); })), "0 0 0 0");
    // An element without any width has no frame, not even a line.
    EXPECT_EQ(text(drawn([&] { frame.drawSunkenPane(nullptr, {100, 100, 100, 200}, nullptr); })), "0 0 0 0");
}

TEST_F(ToolkitLooks, OnlyThoseThatHaveAHighlightDrawIt) {
    for (const unsigned id : {0u, 2u, 3u, 4u, 5u, 6u, 7u, 8u}) {
        // The extension comes back as its general type and static_cast checks nothing, so whatever
        // is registered under this name has to be an IAggregatableSkinExtension.
        auto* look =
            static_cast<IAggregatableSkinExtension*>(skin->getExtension(aggregatableSkinExtensionName, id));
        const bool expected = id == 0 || id == 2 || (id >= 5 && id <= 7);
        draw([&] { look->drawHighlight(nullptr, place, nullptr); });
        EXPECT_TRUE(isNear(window.pixel(150, 150), expected ? SColor(0xFF0092D1) : Ground)) << id;
        draw([&] { look->drawPressedHighlight(nullptr, place, nullptr); });
        EXPECT_EQ(window.pixel(150, 150), Ground) << id;
    }
}

TEST_F(ToolkitLooks, ScrollBarsFillTheirPlace) {
    // The pictures are plain white, so they take on exactly these colours, and track and thumb can
    // be told apart by a single pixel.
    const ScrollBarSkinExtension::Look colors{.thumbColor = 0xFFFF0000, .trackColor = 0xFF00FF00};
    const core::recti bar(100, 100, 120, 200), thumb(100, 140, 120, 170), clip(100, 100, 120, 150);
    const struct {
        ScrollBarImageSkinExtension::Boxes boxes;
        const core::recti* clip;
        const char* expected;
    } cases[] = {
        {{.thumb = white, .track = white, .cornerFraction = 0.33f, .cornerSize = 6},
         nullptr,
         "100 100 120 200"},
        {{.thumb = white, .track = white, .cornerFraction = 0.33f, .cornerSize = 6},
         &clip,
         "100 100 120 150"},
        {{.thumb = white, .track = white, .cornerFraction = 0.33f, .cornerSize = 60},
         nullptr,
         "100 100 120 200"},
        {{.thumb = white, .track = white, .cornerFraction = 0.33f, .cornerSize = 6, .thumbWidening = 0.25f},
         &clip,
         "95 100 125 170"},
        {{.thumb = white}, &clip, "100 100 120 150"},
    };
    // Corners of 60 pixels don't fit into a bar 20 wide, yet the bar must fill its place and no
    // more. A widening of 0.25 adds 5 pixels on either side, from 95 to 125, and such a thumb is
    // drawn down to its own end at 170 although the clip ends at 150. Without a picture for the
    // track, its place is still filled with the track's colour.
    for (const auto& c : cases) {
        ScrollBarImageSkinExtension look(*skin, colors, c.boxes);
        EXPECT_EQ(text(drawn([&] { look.drawScrollbar(nullptr, thumb, bar, c.clip); })), c.expected);
        EXPECT_EQ(window.pixel(110, 120), colors.trackColor);
        // Row 145 lies in the thumb, which starts at 140, and still within the clip that ends at
        // 150, so it suits all the cases.
        EXPECT_EQ(window.pixel(110, 145), colors.thumbColor);
    }
}
