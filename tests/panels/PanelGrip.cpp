/*
 * Feeds made-up mouse events to a PanelGrip and checks how it moves, resizes or replaces a panel
 * held as fractions of the screen. touch() hands over one event and advances a clock of its own.
 * frame() applies what has gathered to the panel and then forgets taps, so that a tap counts in
 * one frame only. The tests compare the result in pixels, and their times are exact because the
 * clock stands still between events.
 */
#include "panels/PanelGrip.h"

#include <gtest/gtest.h>

#include "graphics/engine.h"
#include "support/mouseEvent.h"

using namespace irr;

namespace {

/// A panel from (400, 200) to (600, 400) on a screen of 1000 x 1000 pixels, less one at most.
class PanelGrips : public testing::Test {
protected:
    void touch(EMOUSE_INPUT_EVENT kind, core::position2di place, unsigned afterMs = 40) {
        // The += passes on the new time, so the first event of a test comes at 1040 ms.
        grip.processEvent(fingerEvent(kind, place).MouseInput, nowMs += afterMs);
    }
    bool frame() {
        const bool changed = grip.apply(panel);
        grip.forgetTaps();
        return changed;
    }
    core::recti getPixels() const {
        // Fractions such as 0.41 have no exact binary form, and cutting them could give a pixel
        // too few.
        const auto round = [](core::vector2d<double> corner) {
            return core::position2di(core::round32(corner.X * 1000), core::round32(corner.Y * 1000));
        };
        return {round(panel.UpperLeftCorner), round(panel.LowerRightCorner)};
    }

    PanelGrip grip{{1000, 1000}};
    ScreenPart panel{0.4, 0.2, 0.6, 0.4};
    std::uint64_t nowMs = 1000;
};

}  // namespace

TEST_F(PanelGrips, MoveOrResizeByWhereTheyAre) {
    const struct {
        core::position2di place;
        core::recti result;
    } rows[] = {
        {{470, 270}, {410, 220, 610, 420}}, {{500, 300}, {400, 200, 600, 400}},  // the box in the middle
        {{500, 210}, {400, 220, 600, 400}}, {{500, 360}, {400, 200, 600, 420}},
        {{420, 300}, {410, 200, 600, 400}}, {{580, 300}, {400, 200, 610, 400}},
        {{420, 210}, {410, 220, 600, 400}}, {{580, 360}, {400, 200, 610, 420}},
        {{650, 300}, {400, 200, 600, 400}},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.place.X * 1000 + row.place.Y);
        panel = {0.4, 0.2, 0.6, 0.4};
        // Each row drags by (10, 20), and the place of the press decides what follows. For the
        // first row that is (460, 250), inside the panel but outside the middle box, so all four
        // sides move.
        touch(EMIE_LMOUSE_PRESSED_DOWN, row.place - core::vector2di(10, 20));
        EXPECT_FALSE(frame());
        touch(EMIE_MOUSE_MOVED, row.place);
        EXPECT_EQ(frame(), row.result != core::recti(400, 200, 600, 400));
        EXPECT_EQ(getPixels(), row.result);
        EXPECT_FALSE(frame());  // each move counts once
        touch(EMIE_LMOUSE_LEFT_UP, {0, 0});
        frame();
    }
}

TEST_F(PanelGrips, StopAtTheOppositeEdge) {
    touch(EMIE_LMOUSE_PRESSED_DOWN, {500, 100});
    touch(EMIE_MOUSE_MOVED, {500, 240});
    frame();
    // The top edge is at 340 by now, and 100 more would bring it to 440, past the bottom edge at
    // 400.
    touch(EMIE_MOUSE_MOVED, {500, 340});
    frame();
    touch(EMIE_LMOUSE_PRESSED_DOWN, {500, 100});
    touch(EMIE_MOUSE_MOVED, {500, 345});
    frame();
    EXPECT_EQ(getPixels(), core::recti(400, 400, 600, 400));
}

TEST_F(PanelGrips, TakeNotEveryMove) {
    touch(EMIE_LMOUSE_PRESSED_DOWN, {460, 260});
    touch(EMIE_MOUSE_MOVED, {461, 260});
    frame();
    // 32 ms after the last move that counted is too soon. One ms later the whole way from 461 to
    // 466 counts, which with the first pixel makes 6.
    touch(EMIE_MOUSE_MOVED, {465, 260}, 32);
    EXPECT_FALSE(frame());
    touch(EMIE_MOUSE_MOVED, {466, 260}, 1);  // makes up for the one before
    frame();
    EXPECT_EQ(getPixels(), core::recti(406, 200, 606, 400));
}

TEST_F(PanelGrips, TapTheMiddle) {
    // The panel is now 200 wide and 300 high around (500, 350). A tap there makes it about square
    // and keeps its center.
    panel.LowerRightCorner.Y = 0.5;
    touch(EMIE_LMOUSE_PRESSED_DOWN, {500, 350});
    EXPECT_FALSE(frame());
    touch(EMIE_LMOUSE_LEFT_UP, {500, 350});
    EXPECT_TRUE(frame());
    EXPECT_NEAR(panel.getWidth(), panel.getHeight(), 0.0011);
    EXPECT_NEAR(panel.getCenter().Y, 0.35, 0.002);
    EXPECT_FALSE(frame());

    touch(EMIE_LMOUSE_PRESSED_DOWN, {496, 345});
    EXPECT_TRUE(frame()) << "the second tap of two";
    EXPECT_EQ(panel, ScreenPart(0, 0, 1, 1));
    panel = {0.4, 0.3, 0.6, 0.4};
    touch(EMIE_LMOUSE_LEFT_UP, {500, 350});
    EXPECT_FALSE(frame());  // not another tap

    touch(EMIE_LMOUSE_PRESSED_DOWN, {450, 350});
    touch(EMIE_LMOUSE_LEFT_UP, {450, 350});
    EXPECT_FALSE(frame());

    touch(EMIE_LMOUSE_PRESSED_DOWN, {700, 350}, 600);
    touch(EMIE_MOUSE_MOVED, {500, 350});
    frame();
    touch(EMIE_LMOUSE_LEFT_UP, {500, 350});
    EXPECT_FALSE(frame()) << "a stroke that ends there";
}
