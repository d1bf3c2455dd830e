/*
 * Hands functions to waiting threads and starts another thread when none waits. A thread is either
 * on the idle list or counted as running, and both change under one mutex. After its function it
 * puts itself back on the list. The pool and its threads own the state together, so a thread can
 * still finish once the pool is gone.
 */
#include "foundation/threads/ThreadPool.h"

#include <condition_variable>
#include <mutex>
#include <utility>
#include <vector>

#include "foundation/threads/threads.h"

struct ThreadPool::PooledThread {
    // One for each thread, so that a notification reaches just the thread that was given the
    // function.
    std::condition_variable wake;
    std::function<void()> function;  // empty while idle
};

struct ThreadPool::State : std::enable_shared_from_this<State> {
    bool start(const std::shared_ptr<PooledThread>& thread);
    void run(const std::shared_ptr<PooledThread>& thread);

    std::mutex mutex;  // guards everything here and the functions of the threads
    std::vector<std::shared_ptr<PooledThread>> idle;  // the last one is taken first
    std::size_t running = 0;
    bool closed = false;
};

bool ThreadPool::State::start(const std::shared_ptr<PooledThread>& thread) {
    pthread_t id;
    const auto work = [state = shared_from_this(), thread] { state->run(thread); };
    return createThread(id, work, false);
}

void ThreadPool::State::run(const std::shared_ptr<PooledThread>& thread) {
    std::unique_lock lock(mutex);
    while (true) {
        thread->wake.wait(lock, [&] { return thread->function || closed; });
        // Work comes before closing: a function assigned just before the pool ended still runs,
        // and the thread leaves on its next round.
        if (!thread->function) return;
        std::function<void()> function = std::exchange(thread->function, nullptr);
        lock.unlock();
        function();
        function = nullptr;  // what it holds may take its time to go
        lock.lock();
        --running;
        idle.push_back(thread);
    }
}

ThreadPool::ThreadPool(unsigned count) : state_(std::make_shared<State>()) {
    // New threads block on this lock in run() until the list is filled.
    const std::lock_guard lock(state_->mutex);
    for (unsigned i = 0; i < count; ++i) {
        auto thread = std::make_shared<PooledThread>();
        if (state_->start(thread)) state_->idle.push_back(std::move(thread));
    }
}

ThreadPool::~ThreadPool() {
    const std::lock_guard lock(state_->mutex);
    state_->closed = true;
    for (const auto& thread : state_->idle) thread->wake.notify_one();
}

bool ThreadPool::startThreadedFunction(std::function<void()> function) {
    // Declared before the lock, so that after a failed start the function is destroyed with the
    // mutex free.
    std::shared_ptr<PooledThread> thread;
    const std::lock_guard lock(state_->mutex);
    if (state_->idle.empty()) {
        thread = std::make_shared<PooledThread>();
        thread->function = std::move(function);
        if (!state_->start(thread)) return false;
    } else {
        thread = std::move(state_->idle.back());
        state_->idle.pop_back();
        thread->function = std::move(function);
        thread->wake.notify_one();
    }
    // A new thread can't count down before this, as run() needs the mutex first.
    ++state_->running;
    return true;
}

bool ThreadPool::hasIdleThreads() const {
    const std::lock_guard lock(state_->mutex);
    return !state_->idle.empty();
}

bool ThreadPool::hasRunningThreads() const {
    const std::lock_guard lock(state_->mutex);
    return state_->running > 0;
}
