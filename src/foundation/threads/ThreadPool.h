#pragma once

#include <functional>
#include <memory>

/// Threads that are kept for further work. Has no upper limit: work never waits for a free thread.
class ThreadPool {
public:
    /// Starts `count` idle threads at once.
    explicit ThreadPool(unsigned count);

    /// Waits for nobody. Running work ends undisturbed, without the pool.
    ~ThreadPool();
    ThreadPool(const ThreadPool&) = delete;
    ThreadPool& operator=(const ThreadPool&) = delete;

    /// Runs the function on the thread that became idle last, or on a new one when none is idle.
    /// False when no thread could be started; otherwise the function runs, even when the pool goes first.
    bool startThreadedFunction(std::function<void()> function);

    bool hasIdleThreads() const;
    bool hasRunningThreads() const;

private:
    struct PooledThread;
    struct State;

    std::shared_ptr<State> state_;  // shared with the threads, which may outlive the pool
};
