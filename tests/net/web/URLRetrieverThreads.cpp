/*
 * Checks loading pages in the background, one at a time, and that destroying the retriever ends a
 * transfer. A load is started with execute, polled with isFinished and fetched with getResult; the
 * same retriever then takes the next address, also after a failure.
 */
#include "net/web/URLRetriever.h"

#include "net/LocalServer.h"
#include "net/web/http.h"

TEST(URLRetrieverThreads, LoadsOnePageAfterTheOther) {
    initURLLibraryGlobally();
    LocalServer server([](const std::string& request) {
        return request.starts_with("GET /missing") ? LocalServer::page("sorry", "404 Not Found")
                                                   : LocalServer::page("weather");
    });
    URLRetriever retriever(1.0);
    const auto load = [&](const std::string& url) {
        EXPECT_TRUE(retriever.execute(nullptr, std::make_unique<URLRetriever::URL>(url)));
        EXPECT_TRUE(waitUntil([&] { return retriever.isFinished(); }));
        // Copies the buffer, so it doesn't depend on the next load.
        return *std::static_pointer_cast<const URLRetriever::ReturnBuffer>(retriever.getResult());
    };
    EXPECT_EQ(load(server.url()).bytes, "weather");
    EXPECT_EQ(load(server.url()).error, URLRetriever::NoError);
    // The text sent with the 404 must not pass for a page.
    EXPECT_EQ(load(server.url() + "missing").bytes, "");
    EXPECT_EQ(load(server.url() + "missing").error, URLRetriever::ConnectionError);
    EXPECT_EQ(load("https://weather.invalid").error, URLRetriever::ConnectionError);
    cleanupURLLibraryGlobally();
}

TEST(URLRetrieverThreads, ItsEndIsTheEndOfATransfer) {
    initURLLibraryGlobally();
    LocalServer server([](const std::string&) { return ""; });
    const StopWatch watch;
    {
        URLRetriever retriever(10);
        retriever.execute(nullptr, std::make_unique<URLRetriever::URL>(server.url()));
        // Makes sure that the transfer is under way when the destructor comes.
        EXPECT_TRUE(waitUntil([&] { return server.requests().size() == 1; }));
    }
    EXPECT_LT(watch.getSecs(), 2);
    cleanupURLLibraryGlobally();
}
