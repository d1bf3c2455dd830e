#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>

class ThreadPool;

/// The threads that walk the tree for one step of an update. Each hands subtrees to further threads while
/// there may be more, and does them itself otherwise.
class Workers {
public:
    /// One thread runs even where the limit is 0.
    Workers(ThreadPool& pool, int maxThreadCount);
    /// Waits for all threads.
    ~Workers();

    /// Runs the task on a thread of its own, or else on this one.
    void run(const std::function<void()>& task);
    /// Whether all threads have ended, within that time.
    bool waitForEnd(std::chrono::milliseconds limit);
    int getThreadCount() const;

    void countNodes(int finished) { nodeCounter_ += finished; }
    int getNodeCount() const { return nodeCounter_; }

    void cancel() { cancelled_ = true; }
    bool isCancelled() const { return cancelled_; }

private:
    bool reserveThread();
    void releaseThread();

    ThreadPool& pool_;
    const int maxThreadCount_;
    std::atomic<int> nodeCounter_ = 0;
    std::atomic<bool> cancelled_ = false;

    mutable std::mutex mutex_;
    std::condition_variable ended_;
    int threadCounter_ = 0;
};
