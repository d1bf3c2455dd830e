/*
 * Runs a function on another thread, one call at a time, and keeps the latest result. execute()
 * sets `running`, hands over the input and starts call(), which stores the result, clears
 * `running` and wakes those in waitForFinish(). The state is in FunctionParams, which the running
 * call owns jointly, so it outlives an object whose destructor has stopped waiting.
 */
#include "foundation/threads/AParallelFunction.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <utility>

#include "foundation/files/Logger.h"
#include "foundation/threads/ThreadPool.h"
#include "foundation/threads/threads.h"

struct AParallelFunction::FunctionParams {
    explicit FunctionParams(Function function) : actualFunction(std::move(function)) {}
    void call();

    const Function actualFunction;
    std::unique_ptr<IValue> input;  // belongs to the call while one runs

    std::mutex mutex;  // guards what follows
    std::condition_variable finished;
    std::shared_ptr<const IValue> result;
    bool running = false;
};

void AParallelFunction::FunctionParams::call() {
    // Runs without the lock, so that isFinished() and getResult() needn't wait for the function.
    std::shared_ptr<const IValue> newResult = actualFunction(input.get());
    const std::lock_guard lock(mutex);
    // The old result moves into newResult, which was declared before the lock and is therefore
    // destroyed after the mutex is free.
    result.swap(newResult);
    running = false;
    finished.notify_all();
}

AParallelFunction::AParallelFunction(double timeoutSecs, Function actualFunction)
    : params_(std::make_shared<FunctionParams>(std::move(actualFunction))), timeoutSecs_(timeoutSecs) {}

AParallelFunction::~AParallelFunction() { waitForFinish(timeoutSecs_); }

bool AParallelFunction::execute(ThreadPool* pool, std::unique_ptr<IValue> input) {
    {
        const std::lock_guard lock(params_->mutex);
        // Checked and set under one lock, so only one of two simultaneous callers gets through.
        if (params_->running) return false;
        params_->running = true;
    }
    params_->input = std::move(input);
    // Captures the shared_ptr and not `this`, which may be gone before the call ends.
    const auto call = [params = params_] { params->call(); };
    pthread_t id;
    if (pool ? pool->startThreadedFunction(call) : createThread(id, call, false)) return true;

    const std::lock_guard lock(params_->mutex);
    // No call was started that could clear it.
    params_->running = false;
    return false;
}

bool AParallelFunction::isFinished() const {
    const std::lock_guard lock(params_->mutex);
    return !params_->running;
}

std::shared_ptr<const AParallelFunction::IValue> AParallelFunction::getResult() const {
    const std::lock_guard lock(params_->mutex);
    return params_->result;
}

std::shared_ptr<const AParallelFunction::IValue> AParallelFunction::waitForFinish(double timeoutSecs) const {
    constexpr double longestSecs = 1e9;  // more would overflow the clock
    // Zero, negative and NaN all become 0, which looks at the state without waiting.
    const std::chrono::duration<double> timeout(timeoutSecs > 0 ? std::min(timeoutSecs, longestSecs) : 0);
    std::unique_lock lock(params_->mutex);
    // Before the first execute() nothing is running, so this gives the null result at once.
    if (params_->finished.wait_for(lock, timeout, [&] { return !params_->running; })) return params_->result;
    lock.unlock();
    Logger::logStringConsole("timoutOccured in parallel function.");
    return nullptr;
}

// There is no result to fetch: waitForFinish() gives null after success and timeout alike, and
// isFinished() tells them apart.
LambdaParallelFunction::LambdaParallelFunction(double timeoutSecs, std::function<void()> function)
    : AParallelFunction(timeoutSecs, [function = std::move(function)](const IValue*) {
          function();
          return nullptr;
      }) {}
