/*
 * Makes a remote call look like an ordinary function: sends the parameters as texts, blocks until
 * the reply arrives and sorts it into a result or an error message. The two callbacks fill the
 * answer while the call blocks.
 */
#include "shell/serverCall.h"

#include "net/web/IRPC.h"
#include "shell/BlockingProcedureCaller.h"
#include "shell/Context.h"

// A null value gives null as well. The pointer leads into the value and is good only as long as
// that lives.
static const std::string* asText(const IRPCValue* value) {
    const auto* const text = dynamic_cast<const StringValue*>(value);
    return text ? &text->value : nullptr;
}

// Falls back to a fixed sentence when the error is no object, or its message is absent, empty or
// no text.
static std::string getMessage(const IRPCValue* error) {
    constexpr std::size_t longest = 300;  // fits a box
    const auto* const object = dynamic_cast<const ObjectValue*>(error);
    const std::string* const message = object ? asText(object->find("message")) : nullptr;
    return message && !message->empty() ? message->substr(0, longest) : "The server has refused.";
}

const std::string* ServerAnswer::getText() const { return asText(result.get()); }

ServerAnswer callServer(Context& context, const std::string& method, const std::vector<std::string>& params,
                        int callerId) {
    ArrayValue values;
    for (const std::string& param : params) values.append(createRPCValue(param));
    // The same callerId goes to the call and to the wait below, which ties the two together.
    context.rpc->callRemoteProcedure(method, values, context.blockingCaller.get(), callerId);

    ServerAnswer answer;
    const auto onResult = [&answer](std::unique_ptr<IRPCValue> result) {
        answer.result = std::move(result);
        return true;
    };
    const auto onError = [&answer](const std::unique_ptr<IRPCValue>& error) {
        answer.error = getMessage(error.get());
        const auto* const object = dynamic_cast<const ObjectValue*>(error.get());
        // The mere presence of "unanswered" marks an error that isn't the server's reply; its
        // value doesn't matter. An error that is no object counts as a refusal.
        answer.isRefusal = !object || !object->find("unanswered");
        return false;
    };
    context.blockingCaller->blockForResult(callerId, onResult, onError);
    return answer;
}
