#include "net/web/URLRetriever.h"

#include <utility>

#include "net/web/http.h"

static std::unique_ptr<AParallelFunction::IValue> retrieve(const std::string& url,
                                                           const std::atomic<bool>& abort) {
    HTTPRequest request;
    request.url = url;
    request.maxRedirects = 3;
    HTTPReply reply = transferHTTP(request, abort);

    auto result = std::make_unique<URLRetriever::ReturnBuffer>();
    result->hasNothing = reply.status == 204;
    if (reply.outcome == HTTPReply::Outcome::Complete && reply.status / 100 == 2)
        result->bytes = std::move(reply.body);
    else if (reply.outcome == HTTPReply::Outcome::TimedOut)
        result->error = URLRetriever::TimeoutError;
    else
        result->error = URLRetriever::ConnectionError;
    return result;
}

URLRetriever::URLRetriever(double timeoutSecs)
    : URLRetriever(timeoutSecs, std::make_shared<std::atomic<bool>>(false)) {}

URLRetriever::URLRetriever(double timeoutSecs, Abort abort)
    : AParallelFunction(
          timeoutSecs,
          [abort](const IValue* input) { return retrieve(static_cast<const URL*>(input)->text, *abort); }),
      abort_(std::move(abort)) {}

URLRetriever::~URLRetriever() { *abort_ = true; }
