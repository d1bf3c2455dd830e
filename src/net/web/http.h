#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

// Once per process: before the first request and after the last one.
void initURLLibraryGlobally();
void cleanupURLLibraryGlobally();

struct HTTPRequest {
    std::string url;
    std::optional<std::string> json;  // to be posted; without it the request is a GET
    bool compressedReply = false;
    int maxRedirects = 0;            // leave it at 0 when the request carries account data
    int timeoutSecs = 30;            // for everything together; connecting may take 10 of them
    std::size_t maxBytes = 8 << 20;  // of the reply, unpacked

    /// For large files: takes the body of a successful reply piece by piece, and ends the transfer by
    /// answering false. The time-out is then that of a standstill, and there is no limit of size.
    std::function<bool(std::string_view)> stream = nullptr;
    std::uint64_t resumeFrom = 0;  // of such a file; a server that can't do that fails with the status 200
};

struct HTTPReply {
    enum class Outcome {
        Complete,
        NoServer,      // see isServerSet()
        NotConnected,  // so nothing was sent
        TimedOut,
        Failed,  // anything else, such as a wrong certificate or a body that is too large
    };

    Outcome outcome = Outcome::Failed;
    long status = 0;   // of HTTP, such as 404; such a reply is complete too
    std::string body;  // of a complete reply
};

/// Sends a request and waits for the reply, from any thread but the main one. The connection is encrypted and
/// the server has to prove its name; only this machine itself may be asked without.
/// Ends within a second after `abort` was set.
HTTPReply transferHTTP(const HTTPRequest& request, const std::atomic<bool>& abort);
