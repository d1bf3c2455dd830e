/*
 * Checks which threads a pool uses, that it grows on demand, and that its destructor neither drops
 * accepted work nor waits for it. Latches hold the pool's functions at known points, so the checks
 * do not depend on timing. Functions that capture local variables by reference must be finished
 * before the test leaves them.
 */
#include <gtest/gtest.h>

#include <latch>
#include <memory>
#include <thread>

#include "foundation/threads/ThreadPool.h"

static void waitUntilIdle(const ThreadPool& pool) {
    while (pool.hasRunningThreads()) std::this_thread::yield();
}

static std::thread::id threadOfNextFunction(ThreadPool& pool) {
    std::thread::id id;
    EXPECT_TRUE(pool.startThreadedFunction([&] { id = std::this_thread::get_id(); }));
    // The function writes `id` by reference, so it has to end before `id` is read and goes out of
    // scope.
    waitUntilIdle(pool);
    return id;
}

TEST(ThreadPoolThreads, ReusesTheThreadThatBecameIdleLast) {
    ThreadPool pool(3);
    EXPECT_TRUE(pool.hasIdleThreads());
    EXPECT_FALSE(pool.hasRunningThreads());
    const auto first = threadOfNextFunction(pool);
    EXPECT_NE(first, std::this_thread::get_id());
    for (int i = 0; i < 10; ++i) EXPECT_EQ(threadOfNextFunction(pool), first);
}

TEST(ThreadPoolThreads, GrowsWhenAllAreBusy) {
    ThreadPool pool(1);
    std::latch bothRun(3);  // two at once, and this thread has seen it
    std::thread::id ids[2];
    for (auto& id : ids) {
        EXPECT_TRUE(pool.startThreadedFunction([&] {
            id = std::this_thread::get_id();
            // Neither function can end before the count_down() below, so both threads are surely
            // busy when hasIdleThreads() is asked.
            bothRun.arrive_and_wait();
        }));
    }
    EXPECT_FALSE(pool.hasIdleThreads());
    bothRun.count_down();
    waitUntilIdle(pool);
    EXPECT_NE(ids[0], ids[1]);
    const auto reused = threadOfNextFunction(pool);
    EXPECT_TRUE(reused == ids[0] || reused == ids[1]);
}

TEST(ThreadPoolThreads, RunsWhatItTookEvenWhenItGoesFirst) {
    constexpr int rounds = 1000;
    constexpr int perRound = 2;
    // Shared, since the last threads may still hold their functions when the test ends.
    const auto left = std::make_shared<std::latch>(rounds * perRound);
    // The pool goes at the end of each round, when its functions may not even have begun. Any that
    // got lost would leave the latch above zero and the test hanging.
    for (int i = 0; i < rounds; ++i) {
        ThreadPool pool(1);
        for (int n = 0; n < perRound; ++n) {
            ASSERT_TRUE(pool.startThreadedFunction([left] {
                std::this_thread::yield();
                left->count_down();
            }));
        }
    }
    left->wait();
}

TEST(ThreadPoolThreads, DoesNotWaitForRunningWork) {
    std::latch release(1);
    std::latch done(1);
    {
        // Starts without threads, so the first function already makes the pool grow.
        ThreadPool pool(0);
        ASSERT_TRUE(pool.startThreadedFunction([&] {
            release.wait();
            done.count_down();
        }));
    }
    // Comes only after the pool is gone: a destructor that joined its threads would wait forever
    // for this release.
    release.count_down();
    done.wait();
}
