#include "net/web/RequestBasedJSONRPC2Client.h"

#include <utility>

#include "foundation/text/json/JSONParser.h"
#include "foundation/text/json/json.h"
#include "net/web/CURLRequestSender.h"
#include "net/web/IRemoteProcedureCaller.h"
#include "net/web/serverSettings.h"

static constexpr std::size_t maxWaitingCalls = 100;

static std::unique_ptr<IRPCValue> createError(const char* message) {
    constexpr long long serverError = -32000;
    auto error = std::make_unique<ObjectValue>();
    error->insert("code", createRPCValue(serverError));
    error->insert("message", createRPCValue(message));
    error->insert("unanswered", createRPCValue(true));
    return error;
}

static const char* describe(HTTPReply::Outcome outcome) {
    switch (outcome) {
        case HTTPReply::Outcome::NoServer:
            return noServerMessage;
        case HTTPReply::Outcome::NotConnected:
            return "The server can't be reached.";
        case HTTPReply::Outcome::TimedOut:
            return "The server didn't answer in time.";
        default:
            return "The connection to the server failed.";
    }
}

/// The reply when it answers the call with this id; else null.
static std::unique_ptr<ObjectValue> parseReply(const std::string& text, long long id) {
    JSONParser parser;
    if (parser.parse(text) != IJSONParser::ValueComplete) return nullptr;
    const IRPCValue* result = parser.getResult();
    if (!result || result->getType() != IRPCValue::Object) return nullptr;
    std::unique_ptr<ObjectValue> reply(static_cast<ObjectValue*>(parser.stealResult().release()));
    const IRPCValue* replyId = reply->find("id");
    if (!replyId || replyId->getType() != IRPCValue::Integer) return nullptr;
    return static_cast<const IntegerValue*>(replyId)->value == id ? std::move(reply) : nullptr;
}

RequestBasedJSONRPC2Client::RequestBasedJSONRPC2Client(CURLRequestSender& sender, int retries,
                                                       bool escapeControl)
    : sender_(sender),
      retries_(retries),
      escapeControl_(escapeControl),
      thread_([this](const std::stop_token& end) { work(end); }) {}

RequestBasedJSONRPC2Client::~RequestBasedJSONRPC2Client() { sender_.abort(); }

void RequestBasedJSONRPC2Client::callRemoteProcedure(const std::string& method, const ArrayValue& params,
                                                     IRemoteProcedureCaller* caller, int callerId) {
    const long long id = ++lastId_;
    std::string request = "{\"id\":" + std::to_string(id) +
                          ",\"jsonrpc\":\"2.0\",\"method\":" + escapeAndQuoteJSONString(method, true) +
                          ",\"params\":" + convertRPCValueToJSONString(params, escapeControl_) + "}";
    {
        const std::lock_guard lock(mutex_);
        if (calls_.size() < maxWaitingCalls)
            calls_.push_back({caller, callerId, id, std::move(request)});
        else
            answers_.push_back({caller, callerId, nullptr, createError("Too many calls are waiting.")});
    }
    called_.notify_one();
}

void RequestBasedJSONRPC2Client::update() {
    std::unique_lock lock(mutex_);
    // Not until the list is empty: a caller that asks again at once would keep this going.
    for (std::size_t left = answers_.size(); left > 0 && !answers_.empty(); --left) {
        Answer answer = std::move(answers_.front());
        answers_.pop_front();
        lock.unlock();
        if (answer.caller && answer.result)
            answer.caller->OnRPCResult(answer.callerId, std::move(answer.result));
        else if (answer.caller)
            answer.caller->OnRPCError(answer.callerId, std::move(answer.error));
        lock.lock();
    }
}

void RequestBasedJSONRPC2Client::work(const std::stop_token& end) {
    std::unique_lock lock(mutex_);
    while (called_.wait(lock, end, [this] { return !calls_.empty(); }) && !end.stop_requested()) {
        Call call = std::move(calls_.front());
        calls_.pop_front();
        lock.unlock();
        Answer answer = ask(std::move(call));
        lock.lock();
        answers_.push_back(std::move(answer));
    }
}

RequestBasedJSONRPC2Client::Answer RequestBasedJSONRPC2Client::ask(Call call) {
    HTTPReply reply = sender_.send(call.request);
    for (int i = 0; i < retries_ && reply.outcome == HTTPReply::Outcome::NotConnected; ++i)
        reply = sender_.send(call.request);

    Answer answer{call.caller, call.callerId, nullptr, nullptr};
    if (reply.outcome != HTTPReply::Outcome::Complete) {
        answer.error = createError(describe(reply.outcome));
        return answer;
    }
    if (const auto object = parseReply(reply.body, call.id)) {
        answer.result = object->steal("result");
        answer.error = object->steal("error");
    }
    if (answer.error && answer.error->getType() == IRPCValue::Object)
        answer.result = nullptr;
    else
        answer.error = answer.result ? nullptr : createError("The server's answer can't be understood.");
    return answer;
}
