/*
 * Tests the requests of the weather manager against a local server, from the query sent to the
 * reports filed. A request asks for METARs first and then for TAFs, and its outcome takes effect
 * in update(), which the tests call with a time of their own, so that five minutes pass without
 * waiting. Each Forecaster is declared after its server and so is gone before it.
 */
#include <gmock/gmock.h>

#include <atomic>

#include "net/LocalServer.h"
#include "weather/Forecaster.h"
#include "weather/reports/Metar.h"
#include "weather/reports/Taf.h"
#include "weather/weatherService.h"

using testing::ElementsAre;
using testing::StartsWith;

namespace {

// XAAA stands twice but must be asked for once, xbbb must be sent in capitals, and the & must be
// escaped or it would end the parameter.
const std::vector<WeatherStation> askedStations = {{1, "XAAA"}, {2, "xbbb"}, {3, "XC&C"}, {1, "XAAA"}};

std::string answerWithReports(const std::string& request) {
    // Also has a tab between tokens, a line break within a TAF, and XZZZ, which findStation
    // doesn't know.
    return LocalServer::page(
        makeWeatherReply(request, {"METAR XAAA 121750Z CAVOK", "SPECI XBBB\t121755Z FG", "XZZZ 121750Z"},
                         {"TAF AMD XAAA 121130Z CAVOK\nTEMPO BR BECMG FG", "XBBB 121130Z"}));
}

/// How the request has ended.
std::string awaitWeather(Forecaster& weather, double now) {
    weather.ends.clear();
    EXPECT_TRUE(waitUntil([&] {
        weather.manager.update(now);
        return !weather.manager.isRequestRunning();
    }));
    return weather.ends.size() == 1 ? weather.ends.front() : "not once";
}

}  // namespace

TEST(WeatherRequest, FilesMetarsAndTafsAndAsksAgainAfterFiveMinutes) {
    LocalServer server(answerWithReports);
    Forecaster weather(server.url() + "wx");
    // Both were filed 1000 seconds before the request and are thus outdated. The one for XBBB is
    // newer than the service's 121755Z and must stay; the one for XCCC goes, since the service has
    // none.
    weather.manager.addReport(2, Metar(splitReport("SPECI XBBB 121759Z")), 0);
    weather.manager.addReport(3, Metar(splitReport("XCCC 010000Z")), 0);
    ASSERT_TRUE(weather.manager.requestOutdated(askedStations, 1000));
    EXPECT_EQ(awaitWeather(weather, 1001), "filed");
    EXPECT_THAT(
        server.requests(),
        ElementsAre(
            StartsWith("GET /wx?dataSource=metars&requestType=retrieve&hoursBeforeNow=24&mostRecentForEach"
                       "Station=postfilter&format=xml&stationString=XAAA,XC%26C,XBBB "),
            StartsWith("GET /wx?dataSource=tafs&requestType=retrieve&format=xml&hoursBeforeNow=24&mostRecent"
                       "ForEachStation=postfilter&stationString=XAAA,XC%26C,XBBB ")));
    EXPECT_EQ(weather.getMetar(1), "METAR XAAA 121750Z CAVOK");
    EXPECT_EQ(weather.getTaf(1), "TAF AMD XAAA 121130Z CAVOK\nTEMPO BR\nBECMG FG");
    EXPECT_EQ(weather.getMetar(2), "SPECI XBBB 121759Z") << "heard by radio, and newer";
    EXPECT_EQ(weather.getTaf(2), "XBBB 121130Z");
    EXPECT_EQ(weather.getMetar(3), "");
    EXPECT_THAT(weather.notices, ElementsAre(true));

    // 299 seconds after the first request nothing is due: the call succeeds without starting a
    // query.
    ASSERT_TRUE(weather.manager.requestOutdated(askedStations, 1299));
    EXPECT_FALSE(weather.manager.isRequestRunning());
    ASSERT_TRUE(weather.manager.requestOutdated(askedStations, 1300));
    EXPECT_EQ(awaitWeather(weather, 1300), "filed");
    // XAAA and XBBB were filed at 1001 and have a second left. For XC&C nothing came, so it is due
    // 300 seconds after it was asked for.
    EXPECT_THAT(server.requests().back(), testing::HasSubstr("stationString=XC%26C "));
}

TEST(WeatherRequest, ThatFailsIsToldKeepsWhatItHasAndMayBeRepeated) {
    // The TAF itself is whole, but the document around it ends too early.
    const std::string half = "<response><data><TAF><raw_text>XBBB 121130Z</raw_text>";
    // The second answer announces 9999 bytes and sends fewer, so the transfer fails; the third
    // arrives in full, but its XML is cut off. Each gives its own message.
    const struct {
        std::string answer;  // to the second query
        const char* error;
    } cases[] = {
        {LocalServer::page("<html>Sorry</html>", "503 Service Unavailable"), "Connection error: "},
        {"HTTP/1.1 200 OK\r\nContent-Length: 9999\r\n\r\n" + half, "Connection error: "},
        {LocalServer::page(half), "Timeout: "},
        // A hotel's Wi-Fi answers in the service's place.
        {LocalServer::page("<html><body>Welcome! Please log in.</body></html>"), "Connection error: "},
        {LocalServer::page("<!DOCTYPE html><html><p>Welcome!</html>"), "Connection error: "},
        {LocalServer::page(""), "Connection error: "},
    };
    for (const auto& failure : cases) {
        std::atomic<int> queries = 0;
        LocalServer server([&](const std::string& request) {
            // The second query is the one for TAFs. The repeated request makes the third and
            // fourth, which are answered properly.
            return ++queries == 2 ? failure.answer : answerWithReports(request);
        });
        Forecaster weather(server.url());
        weather.manager.addReport(1, Metar(splitReport("XAAA 010000Z")), 0);
        weather.manager.addReport(1, Taf(splitReport("TAF XAAA 010000Z")), 0);
        ASSERT_TRUE(weather.manager.requestOutdated(askedStations, 1000));
        EXPECT_THAT(awaitWeather(weather, 1000), StartsWith(failure.error));
        EXPECT_EQ(weather.getMetar(1), "METAR XAAA 121750Z CAVOK") << "this has come";
        // A failure says nothing about which TAFs exist, so the old one must not be deleted.
        EXPECT_EQ(weather.getTaf(1), "TAF XAAA 010000Z");

        // One second is enough here: the five minutes hold after a success, not after a failure.
        ASSERT_TRUE(weather.manager.requestOutdated(askedStations, 1001));
        EXPECT_EQ(awaitWeather(weather, 1001), "filed");
        EXPECT_EQ(weather.getMetar(1), "METAR XAAA 121750Z CAVOK");
    }
}

TEST(WeatherRequest, DeletesOldReportsWhenTheServiceHasNone) {
    // An empty list and a 204 without a body are both valid answers that there are no reports,
    // unlike the empty page above, which is an error.
    const std::string answers[] = {
        LocalServer::page(R"(<?xml version="1.0" encoding="UTF-8"?>
<response version="1.2">
  <errors />
  <data num_results="0" />
</response>
)"),
        "HTTP/1.1 204 No Content\r\n\r\n",
    };
    for (const std::string& answer : answers) {
        LocalServer server([&](const std::string&) { return answer; });
        Forecaster weather(server.url());
        weather.manager.addReport(1, Metar(splitReport("XAAA 010000Z")), 0);
        ASSERT_TRUE(weather.manager.requestOutdated(askedStations, 1000));
        EXPECT_EQ(awaitWeather(weather, 1000), "filed") << answer;
        EXPECT_EQ(weather.getMetar(1), "") << answer;
    }
}

TEST(WeatherRequest, NeverWaitsForASilentServer) {
    // Linux lists each thread of the process as an entry in this directory.
    const auto countThreads = [] {
        return std::distance(std::filesystem::directory_iterator("/proc/self/task"), {});
    };
    // Read again just in builds with the address sanitizer, hence the attribute.
    [[maybe_unused]] const auto others = countThreads();
    {
        LocalServer server([](const std::string&) { return ""; });
        Forecaster weather(server.url());
        ASSERT_TRUE(weather.manager.requestOutdated(askedStations, 0));
        // Once the query has arrived, the request is surely waiting for its answer.
        ASSERT_TRUE(waitUntil([&] { return !server.requests().empty(); }));
        weather.manager.update(1);
        EXPECT_TRUE(weather.manager.isRequestRunning());
        // The block ends with the request still running, so destroying the manager must not wait
        // for the answer either.
        EXPECT_THAT(weather.ends, ElementsAre());
    }
#if defined(__SANITIZE_ADDRESS__)
    // The leak check would take what its thread still has for lost.
    EXPECT_TRUE(waitUntil([&] { return countThreads() == others; }));
#endif
}

TEST(WeatherRequest, FilesNothingUnderTheIdsOfAFormerChart) {
    LocalServer server(answerWithReports);
    Forecaster weather(server.url());
    ASSERT_TRUE(weather.manager.requestOutdated(askedStations, 0));
    // The reply to the METAR query comes after this, with ids that may now mean other airports.
    // The request still ends as filed, but leaves no entry.
    weather.manager.OnChartChanged();
    EXPECT_EQ(awaitWeather(weather, 0), "filed");
    EXPECT_FALSE(weather.manager.getCachedFISData(1));
    // The query for TAFs is spared, as its reports could not be filed any more.
    EXPECT_EQ(server.requests().size(), 1u);
}
