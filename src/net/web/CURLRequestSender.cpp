#include "net/web/CURLRequestSender.h"

#include <utility>

CURLRequestSender::CURLRequestSender(std::string url, bool compressedReplies, int timeoutSecs)
    : url_(std::move(url)), compressedReplies_(compressedReplies), timeoutSecs_(timeoutSecs) {}

HTTPReply CURLRequestSender::send(std::string json) {
    HTTPRequest request;
    request.url = url_;
    request.json = std::move(json);
    request.compressedReply = compressedReplies_;
    request.timeoutSecs = timeoutSecs_;
    request.maxBytes = 16 << 20;
    return transferHTTP(request, aborted_);
}
