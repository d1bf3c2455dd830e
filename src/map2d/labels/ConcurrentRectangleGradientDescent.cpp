/*
 * Steps the descent on a thread of its own. start() sets the flags and hands over the task, the
 * worker clears `running_` when it is done, and the owner learns of that by asking isRunning() or
 * by waiting in abort().
 */
#include "map2d/labels/ConcurrentRectangleGradientDescent.h"

#include <cstdio>

#include "foundation/clock.h"
#include "foundation/threads/ThreadPool.h"

static ThreadPool& getSolverPool() {
    // Shared by all instances, and made when the first of them starts.
    static ThreadPool pool(1);
    return pool;
}

bool ConcurrentRectangleGradientDescent::start(unsigned maxIterations, double angleStep, double threshold,
                                               bool anchorsAsObstacles, double timeLimitSecs) {
    if (isRunning()) return false;
    running_ = true;  // no worker is there to lock against
    abortRequested_ = false;
    const Task task{maxIterations, angleStep, threshold, anchorsAsObstacles, timeLimitSecs};
    // The task is copied, because start() returns while the worker still needs it.
    active_ = getSolverPool().startThreadedFunction([this, task] { threadMain(task); });
    if (!active_) running_ = false;
    return active_;
}

bool ConcurrentRectangleGradientDescent::isRunning() {
    if (!active_) return false;
    const std::lock_guard lock(mutex_);
    active_ = running_;
    return active_;
}

void ConcurrentRectangleGradientDescent::abort() {
    if (!active_) return;
    std::unique_lock lock(mutex_);
    abortRequested_ = true;
    // The destructor relies on this wait: the worker uses members until it has finished.
    ended_.wait(lock, [this] { return !running_; });
    active_ = false;
}

bool ConcurrentRectangleGradientDescent::isAbortRequested() {
    const std::lock_guard lock(mutex_);
    return abortRequested_;
}

void ConcurrentRectangleGradientDescent::threadMain(const Task& task) {
    // Time counts from the first step, not from start(), and is checked after each step, so a late
    // step can overrun the limit.
    const double startSecs = getSecs();
    for (unsigned i = 0; i < task.maxIterations; ++i) {
        if (descent_.step(task.angleStep, task.threshold, task.anchorsAsObstacles)) break;
        if (isAbortRequested() || getSecs() - startSecs >= task.timeLimitSecs) break;
    }
    std::puts("CRGD finished");
    const std::lock_guard lock(mutex_);
    running_ = false;
    ended_.notify_all();  // under the lock: after it the owner may be gone
}
