#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "foundation/threads/AParallelFunction.h"

/// Loads web pages in the background, one at a time:
///     retriever.execute(nullptr, std::make_unique<URLRetriever::URL>("https://..."));
/// and later, once isFinished(), getResult() gives a ReturnBuffer.
class URLRetriever : public AParallelFunction {
public:
    struct URL : IValue {
        explicit URL(std::string text) : text(std::move(text)) {}
        std::string text;
    };

    enum Error { NoError, ConnectionError, TimeoutError };  // a missing page is a ConnectionError
    struct ReturnBuffer : IValue {
        std::string bytes;  // empty after an error
        Error error = NoError;
        bool hasNothing = false;  // as the server says itself (204)
    };

    /// The destructor ends a running transfer and waits up to `timeoutSecs` for it.
    explicit URLRetriever(double timeoutSecs);
    ~URLRetriever() override;

private:
    using Abort = std::shared_ptr<std::atomic<bool>>;  // a transfer may outlast its retriever
    URLRetriever(double timeoutSecs, Abort abort);

    const Abort abort_;
};
