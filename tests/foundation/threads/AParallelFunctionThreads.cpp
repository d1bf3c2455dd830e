/*
 * Checks how a function runs on another thread, with a pool or without one, and how its owner
 * waits for it, gives up or goes away first. Echo returns its input with a "!" and can be held
 * back by a latch, which lets a test decide when a call ends. NoNewThreads makes starting threads
 * fail. Since threads may outlive the function object, the tests wait on latches before their own
 * variables go.
 */
#include <gtest/gtest.h>
#include <pthread.h>

#include <latch>
#include <limits>
#include <memory>
#include <string>
#include <thread>

#include "foundation/clock.h"
#include "foundation/threads/AParallelFunction.h"
#include "foundation/threads/ThreadPool.h"

namespace {

/// Answers with its text after an optional wait: how a download looks to its caller.
class Echo : public AParallelFunction {
public:
    struct Text : IValue {
        explicit Text(std::string text, std::latch* wait = nullptr) : text(std::move(text)), wait(wait) {}
        std::string text;
        // Not owned: the latch has to live until the call has passed it.
        std::latch* wait;
    };

    explicit Echo(double timeoutSecs) : AParallelFunction(timeoutSecs, echo) {}

    static std::string textOf(const std::shared_ptr<const IValue>& result) {
        // The cast relies on echo() returning nothing but Text.
        return result ? static_cast<const Text&>(*result).text : "none";
    }

private:
    static std::unique_ptr<IValue> echo(const IValue* input) {
        const auto& text = static_cast<const Text&>(*input);
        if (text.wait) text.wait->wait();
        return std::make_unique<Text>(text.text + "!");
    }
};

/// While it lives, no thread can be started: the usual stack is larger than all memory.
class NoNewThreads {
public:
    NoNewThreads() {
        // Saved first, so that the destructor can restore it; the default attributes hold for the
        // whole process.
        pthread_getattr_default_np(&usual_);
        pthread_attr_t attributes;
        pthread_attr_init(&attributes);
        pthread_attr_setstacksize(&attributes, std::numeric_limits<std::size_t>::max() / 8 * 7);
        EXPECT_EQ(pthread_setattr_default_np(&attributes), 0);
        pthread_attr_destroy(&attributes);
    }
    ~NoNewThreads() {
        pthread_setattr_default_np(&usual_);
        pthread_attr_destroy(&usual_);
    }

private:
    pthread_attr_t usual_;
};

}  // namespace

TEST(AParallelFunctionThreads, RunsOneCallAfterTheOther) {
    ThreadPool pool(1);
    // Null stands for running without a pool; both ways must behave alike.
    for (ThreadPool* place : {static_cast<ThreadPool*>(nullptr), &pool}) {
        Echo echo(10);
        EXPECT_TRUE(echo.isFinished());
        EXPECT_EQ(echo.getResult(), nullptr);

        std::latch release(1);
        EXPECT_TRUE(echo.execute(place, std::make_unique<Echo::Text>("one", &release)));
        EXPECT_FALSE(echo.isFinished());
        // A second call is refused while the first is running, which the latch guarantees until it
        // is counted down below.
        EXPECT_FALSE(echo.execute(place, std::make_unique<Echo::Text>("refused")));
        release.count_down();
        const auto first = echo.waitForFinish(10);
        EXPECT_EQ(Echo::textOf(first), "one!");
        EXPECT_TRUE(echo.isFinished());

        EXPECT_TRUE(echo.execute(place, std::make_unique<Echo::Text>("two")));
        while (!echo.isFinished()) std::this_thread::yield();
        EXPECT_EQ(Echo::textOf(echo.getResult()), "two!");
        EXPECT_EQ(Echo::textOf(first), "one!");  // still there for who took it
    }
}

TEST(AParallelFunctionThreads, GivesUpAfterTheTimeout) {
    std::latch release(1);
    std::latch done(1);
    testing::internal::CaptureStdout();
    const double start = getSecs();
    {
        // Two waits time out here: waitForFinish(0) at once, and the destructor after the
        // function's own 0.1 seconds. That is why the message is expected twice.
        LambdaParallelFunction function(0.1, [&] {
            release.wait();
            done.count_down();
        });
        ASSERT_TRUE(function.execute(nullptr));
        EXPECT_EQ(function.waitForFinish(0), nullptr);
    }
    EXPECT_GE(getSecs() - start, 0.1);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "timoutOccured in parallel function.\ntimoutOccured in parallel function.\n");
    release.count_down();
    // The thread still uses both latches by reference, so the test may not end before it is done
    // with them.
    done.wait();
}

TEST(AParallelFunctionThreads, IsNotRunningWhenNoThreadCouldBeStarted) {
    LambdaParallelFunction function(10, [] {});
    {
        // Declared before the pool and therefore destroyed after it, so the limit holds for the
        // pool's whole life.
        const NoNewThreads limit;
        ThreadPool pool(1);
        EXPECT_FALSE(pool.hasIdleThreads());
        EXPECT_FALSE(function.execute(&pool));
        EXPECT_FALSE(function.execute(nullptr));
        EXPECT_TRUE(function.isFinished());
        EXPECT_FALSE(pool.hasRunningThreads());
    }
    // The failed attempts left the function ready for use, and once the limit is gone it starts.
    EXPECT_TRUE(function.execute(nullptr));
}

TEST(AParallelFunctionThreads, WaitsForEverWhenAskedTo) {
    // 1e300 seconds fit no integer clock type, so a plain conversion into a time point would
    // overflow.
    LambdaParallelFunction function(1e300, [] { delay(20); });
    ASSERT_TRUE(function.execute(nullptr));
    function.waitForFinish(1e300);
    EXPECT_TRUE(function.isFinished());
}

TEST(AParallelFunctionThreads, NeverTouchesAnOwnerThatIsGone) {
    constexpr int rounds = 1000;
    const auto left = std::make_shared<std::latch>(2 * rounds);
    testing::internal::CaptureStdout();
    for (int i = 0; i < rounds; ++i) {
        ThreadPool pool(1);
        for (ThreadPool* place : {static_cast<ThreadPool*>(nullptr), &pool}) {
            // With a timeout of 0 the destructor does not wait, so the owner is often gone before
            // its thread gets to run. The latch is captured as a shared pointer because the thread
            // may hold it last.
            LambdaParallelFunction function(0, [left] { left->count_down(); });
            ASSERT_TRUE(function.execute(place));
        }
    }
    // Returns only when all 2,000 functions have run, two in each round.
    left->wait();
    testing::internal::GetCapturedStdout();
}
