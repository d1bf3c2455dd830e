#include "net/web/http.h"

#include <curl/curl.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <memory>

#include "net/web/serverSettings.h"
#include "net/web/url.h"

using Clock = std::chrono::steady_clock;
using Outcome = HTTPReply::Outcome;
using std::chrono::milliseconds;

static constexpr long connectTimeoutSecs = 10;

/// Transfers whose owner has given them up may outlast everything else.
static std::atomic<int> runningTransfers = 0;

namespace {

struct CountedTransfer {
    CountedTransfer() { ++runningTransfers; }
    ~CountedTransfer() { --runningTransfers; }
};

struct CleanUp {
    void operator()(CURL* curl) const { curl_easy_cleanup(curl); }
    void operator()(curl_slist* headers) const { curl_slist_free_all(headers); }
};

struct Body {
    std::string bytes;
    const HTTPRequest& request;
    CURL* const curl;
};

}  // namespace

void initURLLibraryGlobally() {
    std::signal(SIGPIPE, SIG_IGN);  // else a server that hangs up could end the program
    curl_global_init(CURL_GLOBAL_DEFAULT);
}

void cleanupURLLibraryGlobally() {
    if (runningTransfers == 0) curl_global_cleanup();
}

static std::size_t receive(char* bytes, std::size_t, std::size_t count, void* data) {
    Body& body = *static_cast<Body*>(data);
    long status = 0;
    curl_easy_getinfo(body.curl, CURLINFO_RESPONSE_CODE, &status);
    if (body.request.stream && status / 100 == 2) return body.request.stream({bytes, count}) ? count : 0;
    if (count > body.request.maxBytes - body.bytes.size()) return 0;  // which ends the transfer
    body.bytes.append(bytes, count);
    return count;
}

static int checkAbort(void* abort, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    return *static_cast<const std::atomic<bool>*>(abort);
}

static Outcome toOutcome(CURLcode code) {
    switch (code) {
        case CURLE_OK:
            return Outcome::Complete;
        case CURLE_COULDNT_RESOLVE_PROXY:
        case CURLE_COULDNT_RESOLVE_HOST:
        case CURLE_COULDNT_CONNECT:
            return Outcome::NotConnected;
        case CURLE_OPERATION_TIMEDOUT:
            return Outcome::TimedOut;
        default:
            return Outcome::Failed;
    }
}

/// What all requests have in common.
static std::unique_ptr<CURL, CleanUp> createTransfer(const std::atomic<bool>& abort) {
    std::unique_ptr<CURL, CleanUp> curl(curl_easy_init());
    if (!curl) return nullptr;
    curl_easy_setopt(curl.get(), CURLOPT_SSL_VERIFYPEER, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_SSL_VERIFYHOST, 2L);
    curl_easy_setopt(curl.get(), CURLOPT_NOPROXY, "localhost,127.0.0.1");
    curl_easy_setopt(curl.get(), CURLOPT_USERAGENT, "Aurilon/1.0");
    curl_easy_setopt(curl.get(), CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_CONNECTTIMEOUT, connectTimeoutSecs);
    curl_easy_setopt(curl.get(), CURLOPT_QUICK_EXIT, 1L);  // an abort doesn't wait for a slow name look-up
    curl_easy_setopt(curl.get(), CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(curl.get(), CURLOPT_XFERINFOFUNCTION, checkAbort);
    curl_easy_setopt(curl.get(), CURLOPT_XFERINFODATA, &abort);
    curl_easy_setopt(curl.get(), CURLOPT_WRITEFUNCTION, receive);
    return curl;
}

/// A single request, whatever the server answers.
static HTTPReply request(CURL* curl, const std::string& url, bool isLocal, milliseconds timeout,
                         const HTTPRequest& wanted) {
    HTTPReply reply;
    Body body{{}, wanted, curl};
    curl_easy_setopt(curl, CURLOPT_URL, url.c_str());
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, isLocal ? "https,http" : "https");
    if (wanted.stream) {
        curl_easy_setopt(curl, CURLOPT_LOW_SPEED_LIMIT, 1L);
        curl_easy_setopt(curl, CURLOPT_LOW_SPEED_TIME, long{wanted.timeoutSecs});
        curl_easy_setopt(curl, CURLOPT_RESUME_FROM_LARGE, curl_off_t(wanted.resumeFrom));
    } else {
        curl_easy_setopt(curl, CURLOPT_TIMEOUT_MS, std::max(1L, long(timeout.count())));  // 0 would be none
    }
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &body);
    reply.outcome = toOutcome(curl_easy_perform(curl));
    curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &reply.status);
    if (reply.outcome == Outcome::Complete) reply.body = std::move(body.bytes);
    return reply;
}

HTTPReply transferHTTP(const HTTPRequest& wanted, const std::atomic<bool>& abort) {
    const CountedTransfer counted;
    const auto curl = createTransfer(abort);
    const std::unique_ptr<curl_slist, CleanUp> headers(
        curl_slist_append(nullptr, "Content-Type: application/json"));
    if (!curl || !headers) return {};
    if (wanted.compressedReply) curl_easy_setopt(curl.get(), CURLOPT_ACCEPT_ENCODING, "");
    if (wanted.json) {
        curl_easy_setopt(curl.get(), CURLOPT_HTTPHEADER, headers.get());
        curl_easy_setopt(curl.get(), CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(wanted.json->size()));
        curl_easy_setopt(curl.get(), CURLOPT_POSTFIELDS, wanted.json->data());
    }

    // Each redirect is a request of its own, so that its address is checked like the first one.
    const auto deadline = Clock::now() + std::chrono::seconds(wanted.timeoutSecs);
    std::string url = wanted.url;
    bool isLocal = true;
    for (int redirects = 0; redirects <= wanted.maxRedirects; ++redirects) {
        if (!isServerSet(url)) return {Outcome::NoServer, 0, {}};
        const std::string host = getHost(url);
        isLocal = isLocal && (host == "localhost" || host == "127.0.0.1");
        const auto left = std::chrono::duration_cast<milliseconds>(deadline - Clock::now());
        HTTPReply reply = request(curl.get(), url, isLocal, left, wanted);

        const char* next = nullptr;
        curl_easy_getinfo(curl.get(), CURLINFO_REDIRECT_URL, &next);
        if (reply.outcome != Outcome::Complete || !next) return reply;
        url = std::string(next);
    }
    return {};
}
