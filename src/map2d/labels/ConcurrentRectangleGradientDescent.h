#pragma once

#include <condition_variable>
#include <mutex>

#include "map2d/labels/RectangleGradientDescent.h"

/// Runs the descent on a worker. All operations are for one thread, its owner's.
class ConcurrentRectangleGradientDescent {
public:
    explicit ConcurrentRectangleGradientDescent(const RectangleGradientDescent::Box& spaceLimit)
        : descent_(spaceLimit) {}
    ~ConcurrentRectangleGradientDescent() { abort(); }

    /// Only while it isn't running: from start() until then the rectangles are the worker's.
    RectangleGradientDescent& getRectangleGradientDescent() { return descent_; }

    /// False while it still runs, or when there is no thread for it.
    bool start(unsigned maxIterations, double angleStep, double threshold, bool anchorsAsObstacles,
               double timeLimitSecs);
    bool isRunning();
    /// Waits for the end of the step under way. The boxes stay where they have got to.
    void abort();

private:
    struct Task {
        unsigned maxIterations;
        double angleStep;
        double threshold;
        bool anchorsAsObstacles;
        double timeLimitSecs;
    };

    void threadMain(const Task& task);
    bool isAbortRequested();

    RectangleGradientDescent descent_;
    bool active_ = false;  // what the owner last saw of `running_`; spares it the lock

    std::mutex mutex_;
    std::condition_variable ended_;
    bool running_ = false;
    bool abortRequested_ = false;
};
