/*
 * Feeds a scroll with finger positions and times of its own choosing, without any window, and
 * checks the offset that results. Drags move the content directly, updates measure the speed, and
 * a lift turns that speed into a coast which later updates carry on. Offsets run from 0 down to
 * the negative overflow.
 */
#include "gui/toolkit/KineticScroll.h"

#include <gtest/gtest.h>

#include <utility>
#include <vector>

/// A flick over 40 pixels in 0.04 s, lifted right then: 1000 pixels per second, away from the start.
static KineticScroll flicked(int overflow) {
    KineticScroll scroll(12);
    scroll.setOverflow(overflow);
    scroll.press(300, 5);
    scroll.drag(260);
    scroll.update(5.04);
    // At the time of the last update, so that the finger has had no time to rest.
    scroll.lift(5.04);
    return scroll;
}

TEST(KineticScroll, GoesOnSlowerAndSlowerForASecond) {
    KineticScroll scroll = flicked(10000);
    std::vector<int> steps;
    for (double time = 5.08; scroll.isCoasting(); time += 0.04) {
        const int before = scroll.getOffset();
        EXPECT_TRUE(scroll.update(time));
        steps.push_back(before - scroll.getOffset());
    }
    // After 0.04 s, 0.96 of the second is left. The product is 35.4, cut to whole pixels.
    EXPECT_EQ(steps.front(), 35);  // 1000 · 0.96³ · 0.04
    EXPECT_TRUE(std::is_sorted(steps.rbegin(), steps.rend()));
    EXPECT_GT(steps.size(), 15u);
    EXPECT_LE(steps.size(), 25u);
    EXPECT_FALSE(scroll.update(7));
}

TEST(KineticScroll, DoesNotJumpWhenTheFingerIsLifted) {
    KineticScroll scroll(12);
    scroll.setOverflow(10000);
    scroll.press(300, 5);
    scroll.drag(260);
    scroll.update(5.04);
    scroll.drag(225);  // what the finger has done since is no matter for the momentum
    scroll.lift(5.075);
    scroll.update(5.08);
    // Both ways lead here: the finger went 300 - 225 = 75, and the coast adds its first 35 to the
    // 40 of the last update.
    EXPECT_EQ(scroll.getOffset(), -75);
}

TEST(KineticScroll, StopsAtTheEnd) {
    KineticScroll scroll = flicked(60);
    scroll.update(5.08);
    // 40 + 35 would be 75, beyond the end.
    EXPECT_EQ(scroll.getOffset(), -60);
    EXPECT_FALSE(scroll.isCoasting());
}

TEST(KineticScroll, StaysWhereAFingerHasRested) {
    KineticScroll scroll(12);
    scroll.setOverflow(1000);
    scroll.press(300, 5);
    scroll.drag(260);
    scroll.update(5.04);
    // No drag since the last update, so the speed is now zero.
    scroll.update(5.08);
    scroll.lift(5.1);
    EXPECT_FALSE(scroll.isCoasting());
    EXPECT_EQ(scroll.getOffset(), -40);
}

TEST(KineticScroll, FollowsTheFingerWithinTheContent) {
    KineticScroll scroll(12);
    scroll.setOverflow(100);
    scroll.press(300, 5);
    // The offset is counted from the press and not from where the content stopped: after 150 was
    // cut to -100, a finger at 230 gives -70.
    const std::pair<int, int> cases[] = {{290, -10}, {150, -100}, {230, -70}, {350, 0}};
    for (const auto& [finger, offset] : cases) {
        scroll.drag(finger);
        EXPECT_EQ(scroll.getOffset(), offset) << finger;
    }
}

TEST(KineticScroll, StaysInContentThatBecomesShorter) {
    KineticScroll scroll(12);
    scroll.setOverflow(100);
    scroll.setPosition(1);
    scroll.setOverflow(30);
    EXPECT_EQ(scroll.getOffset(), -30);
    // Without overflow there is nothing to divide by, and the position has to be 0.
    scroll.setOverflow(0);
    EXPECT_EQ(scroll.getPosition(), 0);
}
