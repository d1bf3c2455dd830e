#pragma once

#include <functional>
#include <memory>

class ThreadPool;

/// A function that runs on another thread, one call at a time. Its owner may wait for it or give it up.
///
/// A ready-made one derives, names its types of input and result, and hands over what it does:
///     class Doubler : public AParallelFunction {
///     public:
///         struct Number : IValue { int value = 0; };
///         explicit Doubler(double timeoutSecs) : AParallelFunction(timeoutSecs, twice) {}
///     private:
///         static std::unique_ptr<IValue> twice(const IValue* input);
///     };
class AParallelFunction {
public:
    /// Base of every input and result.
    struct IValue {
        virtual ~IValue() = default;
    };
    /// Works on its input and on copies only: the object that started it may be gone while it runs.
    /// Input and result may be null.
    using Function = std::function<std::unique_ptr<IValue>(const IValue* input)>;

    AParallelFunction(double timeoutSecs, Function actualFunction);

    /// Waits for a running call until the time-out, then leaves it to end alone.
    virtual ~AParallelFunction();
    AParallelFunction(const AParallelFunction&) = delete;
    AParallelFunction& operator=(const AParallelFunction&) = delete;

    /// Starts a call on a thread of the pool, or on a new thread when `pool` is null.
    /// False while the last call still runs, or when no thread could be started.
    bool execute(ThreadPool* pool, std::unique_ptr<IValue> input = nullptr);

    bool isFinished() const;

    /// What the last finished call returned; null before the first one has finished.
    std::shared_ptr<const IValue> getResult() const;

    /// Waits for the running call. Gives its result, or null when the time is over.
    std::shared_ptr<const IValue> waitForFinish(double timeoutSecs) const;

private:
    struct FunctionParams;

    std::shared_ptr<FunctionParams> params_;  // shared with the running call
    double timeoutSecs_;
};

/// Runs a function that takes and returns nothing. What it refers to must live until it returns.
class LambdaParallelFunction : public AParallelFunction {
public:
    LambdaParallelFunction(double timeoutSecs, std::function<void()> function);
};
