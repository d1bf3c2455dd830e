/*
 * Checks the watch that decides when a new screen size calls for a rebuild. A change must have
 * rested for more than a second and no lock may be held; until then it stays pending. The watch
 * also keeps callbacks under reusable ids. Times are passed in as numbers, so no test has to wait.
 */
#include "shell/ScreenWatch.h"

#include <gtest/gtest.h>

using Size = irr::core::dimension2du;

class ScreenWatches : public testing::Test {
protected:
    const Size landscape{1280, 720}, portrait{720, 1280};
    ScreenWatch watch{landscape};
};

TEST_F(ScreenWatches, RebuildOnceForEachSettledChange) {
    const struct {
        double secs;
        Size size;
        int state;
        const char* why;
    } steps[] = {
        {5, landscape, 0, "no change yet"},
        {6, portrait, 2, "rotated"},
        {7, portrait, 2, "exactly a second is not enough"},
        {7.01, portrait, 1, "settled"},
        {7.05, portrait, 0, "done"},
        {9, {800, 600}, 2, "dragged at its border"},
        {9.9, {810, 600}, 2, "dragged on"},
        {10.5, {810, 600}, 2, "the last change counts"},
        {10.8, portrait, 2, "dragged back"},
        {11.9, portrait, 1, "which is a change as well"},
        {13, portrait, 0, "done again"},
    };
    // The steps share one watch and build on each other. The change back at 10.8 starts the second
    // anew, although portrait is the size of the last rebuild, so 11.9 is the first step late
    // enough.
    for (const auto& [secs, size, state, why] : steps) EXPECT_EQ(watch.update(size, secs), state) << why;
}

TEST_F(ScreenWatches, WaitForEverybodyWhoHoldsTheLock) {
    watch.grabLock();
    watch.grabLock();
    EXPECT_EQ(watch.update(portrait, 1), ScreenWatch::ChangePending);
    EXPECT_EQ(watch.update(portrait, 100), ScreenWatch::ChangePending);
    watch.dropLock();
    EXPECT_TRUE(watch.isLocked());
    EXPECT_EQ(watch.update(portrait, 200), ScreenWatch::ChangePending);
    watch.dropLock();
    EXPECT_FALSE(watch.isLocked());
    // The time is the same as before: the change settled long ago under the lock, so no further
    // second is needed.
    EXPECT_EQ(watch.update(portrait, 200), ScreenWatch::Rebuild);
}

TEST_F(ScreenWatches, UseIdsAgainInTheOrderOfTheirReturn) {
    const auto add = [this] { return watch.addCallback([] {}); };
    EXPECT_EQ(add(), 0);
    EXPECT_EQ(add(), 1);
    EXPECT_EQ(add(), 2);
    watch.removeCallback(1);
    watch.removeCallback(0);
    // Returning an id twice, or one never given, must not put it in line again, or two callbacks
    // could share it.
    watch.removeCallback(0);
    watch.removeCallback(77);
    EXPECT_EQ(add(), 1);
    EXPECT_EQ(add(), 0);
    EXPECT_EQ(add(), 3);
}

TEST_F(ScreenWatches, CallBackByIdEvenWhenCallbacksGoMeanwhile) {
    std::string calls;
    watch.addCallback([&] { calls += 'a'; });
    const int own = watch.addCallback([&] {
        // The callback removes itself and its successor while it runs, then still uses its
        // captures. The first round gives a, b, d and the second a, d.
        watch.removeCallback(own);
        watch.removeCallback(2);
        calls += 'b';
    });
    watch.addCallback([&] { calls += 'c'; });
    watch.addCallback([&] { calls += 'd'; });
    watch.callCallbacks();
    watch.callCallbacks();
    EXPECT_EQ(calls, "abdad");
}
