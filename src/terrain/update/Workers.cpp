/*
 * Bounds and counts the threads of one step. A task that gets no thread runs on its caller, so a
 * walk goes on even at the limit.
 */
#include "terrain/update/Workers.h"

#include <algorithm>

#include "foundation/threads/ThreadPool.h"

Workers::Workers(ThreadPool& pool, int maxThreadCount)
    : pool_(pool), maxThreadCount_(std::max(maxThreadCount, 1)) {}

Workers::~Workers() {
    std::unique_lock lock(mutex_);
    ended_.wait(lock, [this] { return threadCounter_ == 0; });
}

void Workers::run(const std::function<void()>& task) {
    // Counted before it starts, so that waitForEnd can't see 0 in between.
    if (reserveThread()) {
        const bool started = pool_.startThreadedFunction([this, task] {
            task();
            releaseThread();
        });
        if (started) return;
        // Otherwise the count would never return to 0, and the destructor would wait forever.
        releaseThread();
    }
    task();
}

bool Workers::waitForEnd(std::chrono::milliseconds limit) {
    std::unique_lock lock(mutex_);
    return ended_.wait_for(lock, limit, [this] { return threadCounter_ == 0; });
}

int Workers::getThreadCount() const {
    const std::lock_guard lock(mutex_);
    return threadCounter_;
}

bool Workers::reserveThread() {
    const std::lock_guard lock(mutex_);
    if (threadCounter_ >= maxThreadCount_) return false;
    ++threadCounter_;
    return true;
}

/// A thread's last use of this object, which may be gone as soon as the lock is free.
void Workers::releaseThread() {
    const std::lock_guard lock(mutex_);
    --threadCounter_;
    // Under the lock, so that no waiter can destroy ended_ before this call is done.
    ended_.notify_all();
}
