/*
 * Checks transferHTTP, which does one blocking transfer and reports its outcome, with a local
 * server and a counter of name lookups. The counts of requests and lookups show not just that an
 * address was refused but also how far the transfer had come. The abort flag is shared with the
 * transfer, so another thread can end it.
 */
#include "net/web/http.h"

#include <curl/curl.h>
#include <gmock/gmock.h>

#include "net/LocalServer.h"
#include "net/NameLookups.h"
#include "support/TemporaryFolder.h"

using Outcome = HTTPReply::Outcome;

class httpThreads : public testing::Test {
protected:
    httpThreads() { initURLLibraryGlobally(); }
    ~httpThreads() override { cleanupURLLibraryGlobally(); }

    HTTPReply get(const std::string& url, int maxRedirects = 0) {
        HTTPRequest request;
        request.url = url;
        request.maxRedirects = maxRedirects;
        return transferHTTP(request, abort);
    }

    // Atomic, as one test sets it while the transfer runs in another thread.
    std::atomic<bool> abort = false;
};

TEST_F(httpThreads, GetsAndPosts) {
    LocalServer server([](const std::string&) { return LocalServer::page("hello"); });
    // Nothing is expected to listen there, so a transfer through the proxy would fail.
    setenv("http_proxy", "http://127.0.0.1:1", 1);  // not for this machine
    EXPECT_EQ(get(server.url()).body, "hello");

    HTTPRequest post;
    post.url = server.url("http://localhost") + "rpc";
    // A request with json is sent as a POST; get leaves it unset.
    post.json = "{\"a\":1}";
    EXPECT_EQ(transferHTTP(post, abort).status, 200);
    unsetenv("http_proxy");
    ASSERT_EQ(server.requests().size(), 2u);
    EXPECT_THAT(server.requests()[0], testing::StartsWith("GET / HTTP"));
    EXPECT_THAT(server.requests(), testing::Each(testing::HasSubstr("User-Agent: Aurilon/1.0\r\n")));
    EXPECT_THAT(server.requests()[1], testing::AllOf(testing::StartsWith("POST /rpc HTTP"),
                                                     testing::HasSubstr("Content-Type: application/json\r\n"),
                                                     testing::EndsWith("\r\n\r\n{\"a\":1}")));
}

TEST_F(httpThreads, OnlyThisMachineMayBeAskedWithoutEncryption) {
    LocalServer server([](const std::string&) { return LocalServer::page("plain"); });
    NameLookups::count = 0;
    EXPECT_EQ(get("http://example.test/").outcome, Outcome::Failed);
    // Refused before its name was even looked up.
    EXPECT_EQ(NameLookups::count, 0);
    for (const char* host : {"http://127.0.0.2", "http://127.0.0.1@127.0.0.2", "ftp://127.0.0.1"})
        EXPECT_EQ(get(server.url(host)).outcome, Outcome::Failed) << host;
    EXPECT_TRUE(server.requests().empty());
}

TEST_F(httpThreads, EveryRedirectIsCheckedLikeTheFirstAddress) {
    std::string next;
    LocalServer server([&](const std::string& request) {
        return request.starts_with("GET / ")
                   ? LocalServer::page("", "302 Found", "Location: " + next + "\r\n")
                   : LocalServer::page("there");
    });
    // A relative target, resolved against the first address.
    next = "/page";
    EXPECT_EQ(get(server.url(), 1).body, "there");
    EXPECT_EQ(get(server.url(), 0).outcome, Outcome::Failed);
    next = "/";
    EXPECT_EQ(get(server.url(), 3).outcome, Outcome::Failed);
    // Two for the redirect that was followed, one where none was allowed, and four for the circle:
    // the first request and 3 redirects.
    EXPECT_EQ(server.requests().size(), 2u + 1u + 4u);
    next = server.url("http://127.0.0.2") + "page";
    EXPECT_EQ(get(server.url(), 3).outcome, Outcome::Failed);
    next = "https://server.invalid/";
    EXPECT_EQ(get(server.url(), 3).outcome, Outcome::NoServer);
    // Both targets were refused before a request went there, so each transfer cost one.
    EXPECT_EQ(server.requests().size(), 7u + 2u);
}

TEST_F(httpThreads, EndsInTimeWhateverTheServerDoes) {
    LocalServer server([](const std::string& request) {
        return request.starts_with("GET /silent") ? "" : LocalServer::page(std::string(1001, 'x'));
    });
    HTTPRequest request;
    request.url = server.url();
    // The limit is inclusive: 1001 bytes pass with 1001 and fail with 1000.
    request.maxBytes = 1001;
    EXPECT_EQ(transferHTTP(request, abort).body.size(), 1001u);
    request.maxBytes = 1000;
    EXPECT_EQ(transferHTTP(request, abort).outcome, Outcome::Failed);
    request.url += "silent";
    request.timeoutSecs = 1;
    EXPECT_EQ(transferHTTP(request, abort).outcome, Outcome::TimedOut);

    IPv4TCPSocket closed;
    // Bound but not listening, so the connection is refused, which has an outcome of its own.
    ASSERT_TRUE(closed.bind(0, false));
    EXPECT_EQ(get("http://127.0.0.1:" + std::to_string(getPort(closed))).outcome, Outcome::NotConnected);
}

TEST_F(httpThreads, AnAbortTakesASecondAtMost) {
    LocalServer server([](const std::string&) { return ""; });
    NameLookups::areSlow = true;
    // One transfer hangs waiting for the answer, the other in a slow name lookup.
    for (const std::string& url : {server.url(), std::string("https://slow.test/")}) {
        abort = false;
        // Rises when either kind of waiting begins, so the abort comes in the middle of it.
        const auto countAttempts = [&] { return NameLookups::count + int(server.requests().size()); };
        const int before = countAttempts();
        std::jthread request([&] { EXPECT_EQ(get(url).outcome, Outcome::Failed); });
        EXPECT_TRUE(waitUntil([&] { return countAttempts() > before; }));
        const StopWatch watch;
        abort = true;
        request.join();
        EXPECT_LT(watch.getSecs(), 1.5) << url;
    }
    // The setting is shared, so it would slow the tests that follow.
    NameLookups::areSlow = false;
}

TEST_F(httpThreads, ASelfSignedCertificateIsRefused) {
    const TemporaryFolder folder;
    const std::string key = folder.path("key.pem"), certificate = folder.path("certificate.pem");
    ASSERT_EQ(std::system(("openssl req -x509 -newkey rsa:2048 -nodes -subj /CN=localhost -addext "
                           "subjectAltName=DNS:localhost -keyout " +
                           key + " -out " + certificate + " 2>/dev/null")
                              .c_str()),
              0);
    const std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)> context(SSL_CTX_new(TLS_server_method()),
                                                                    SSL_CTX_free);
    ASSERT_EQ(SSL_CTX_use_PrivateKey_file(context.get(), key.c_str(), SSL_FILETYPE_PEM), 1);
    ASSERT_EQ(SSL_CTX_use_certificate_file(context.get(), certificate.c_str(), SSL_FILETYPE_PEM), 1);
    // Takes a plain pointer; the context is declared earlier and so outlives the server.
    LocalServer server([](const std::string&) { return LocalServer::page("secret"); }, context.get());
    const std::string url = server.url("https://localhost");

    EXPECT_EQ(get(url).outcome, Outcome::Failed);
    // The handshake failed before the request, so the server got to read none.
    EXPECT_TRUE(server.requests().empty());

    // Somebody who trusts the certificate gets through, so that was the reason.
    CURL* trusting = curl_easy_init();
    curl_easy_setopt(trusting, CURLOPT_URL, url.c_str());
    curl_easy_setopt(trusting, CURLOPT_NOPROXY, "*");
    // Makes the certificate its own authority, and localhost matches its subjectAltName.
    curl_easy_setopt(trusting, CURLOPT_CAINFO, certificate.c_str());
    // Asks for the head alone, since curl would print a body to the standard output.
    curl_easy_setopt(trusting, CURLOPT_NOBODY, 1L);
    EXPECT_EQ(curl_easy_perform(trusting), CURLE_OK);
    curl_easy_cleanup(trusting);
    EXPECT_EQ(server.requests().size(), 1u);
}
