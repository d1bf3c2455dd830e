#pragma once

#include <atomic>
#include <string>

#include "net/web/http.h"

/// Posts JSON texts to one address, one at a time.
class CURLRequestSender {
public:
    CURLRequestSender(std::string url, bool compressedReplies, int timeoutSecs = 20);

    /// Waits for the reply, whose HTTP status doesn't matter. Not for the main thread.
    HTTPReply send(std::string json);

    /// Permanent: ends the running request within a second, and later ones fail at once. From any thread.
    void abort() { aborted_ = true; }

private:
    const std::string url_;
    const bool compressedReplies_;
    const int timeoutSecs_;
    std::atomic<bool> aborted_ = false;
};
