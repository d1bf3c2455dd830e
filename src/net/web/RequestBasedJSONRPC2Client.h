#pragma once

#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

#include "net/web/IRPC.h"

class CURLRequestSender;

/// JSON-RPC 2.0 with one request for each call. A thread of its own sends them one after the other.
class RequestBasedJSONRPC2Client final : public IRPC {
public:
    /// `retries`: how often to try again when the server couldn't be reached. A request that may have got
    /// there is never sent twice. Without `escapeControl` a line end in a parameter makes the request
    /// invalid.
    RequestBasedJSONRPC2Client(CURLRequestSender& sender, int retries, bool escapeControl);

    /// Aborts the sender, and returns within a second. Callers get no more answers.
    ~RequestBasedJSONRPC2Client() override;

    /// With a hundred calls waiting the answer is an error.
    void callRemoteProcedure(const std::string& method, const ArrayValue& params,
                             IRemoteProcedureCaller* caller, int callerId) override;
    void update() override;

private:
    struct Call {
        IRemoteProcedureCaller* caller;
        int callerId;
        long long id;
        std::string request;
    };
    /// Holds either a result or an error.
    struct Answer {
        IRemoteProcedureCaller* caller;
        int callerId;
        std::unique_ptr<IRPCValue> result;
        std::unique_ptr<IRPCValue> error;
    };

    void work(const std::stop_token& end);
    Answer ask(Call call);

    CURLRequestSender& sender_;
    const int retries_;
    const bool escapeControl_;
    long long lastId_ = 0;  // main thread

    std::condition_variable_any called_;
    std::mutex mutex_;
    std::deque<Call> calls_;
    std::deque<Answer> answers_;

    std::jthread thread_;  // last, so that it ends before what it uses
};
