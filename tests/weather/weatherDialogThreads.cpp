/*
 * Runs the program by keys and taps, with a local server as the weather service, and reads the
 * page that is shown. A search starts a request, the frames that follow take up its reply, and the
 * page or a message box then shows the outcome. Taps made before the next frame test what happens
 * while a request still runs. The last test brings reports in by the receiver instead and reads
 * them in the details panel.
 */
#include <gmock/gmock.h>

#include <atomic>

#include "gui/hypertext/CHyperTextElement.h"
#include "net/LocalServer.h"
#include "panels/info/details/DetailsPanel.h"
#include "panels/instruments/Flight.h"
#include "procedures/RouteProgram.h"
#include "procedures/flyDirectTo.h"
#include "support/Pilot.h"
#include "tools/receiver/textUplink.h"
#include "weather/FISDataManager.h"
#include "weather/weatherService.h"

using namespace irr;
using testing::AllOf;
using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

/// The whole program at the origin, with XAAA and XBBB to the north and XCCC far to the east.
class WeatherProgram : public Pilot {
protected:
    WeatherProgram() {
        AirportElement odd = makeAirfield("XBBB", ::at(0, 40000), 0);
        // The quote and the backslash have a meaning in the page's markup, so the name must be
        // made harmless before it is shown.
        odd.name = R"(Odd "Field\)";
        const AirportElement near = makeAirfield("XAAA", ::at(0, 20000), 0);
        const AirportElement far = makeAirfield("XCCC", ::at(150000, 20000), 0);
        // The order gives the ids that the tests use: XAAA is 0, XBBB 1 and XCCC 2.
        installChartPackage(home, {near, odd, far});
        context.chart->reloadPackages();
        flight.measure(Position_Data(origin.longitude, origin.latitude, 0));
        flight.measure(Altitude_Data(1000, 0));
        // The server is a member, so it already has its address when this body runs.
        writeBytes(home.path("data/server.ini"), "weather = " + server.url() + "\n");
    }

    void search(const wchar_t* identifiers) {
        findAll<gui::IGUIEditBox>().at(0)->setText(identifiers);
        tapText(L"Search");
    }

    // Frames must go on during the wait, because the program takes up the reply in them.
    void awaitReply() {
        EXPECT_TRUE(waitUntil([this] {
            frame();
            return !context.fisDataManager->isRequestRunning();
        }));
    }

    // Also closes the message box, so that the next tap reaches what lies behind it.
    void confirm(const std::wstring& message) {
        EXPECT_TRUE(isSaid(message)) << std::string(message.begin(), message.end());
        tapText(L"OK");
        frame();
    }

    std::string readPage() { return findAll<CHyperTextElement>().back()->toHTML(""); }

    Flight flight{*context.sensorManager};
    // Atomic, as the server's handler may read it while a test changes it. It stands before the
    // server so that it exists whenever the handler runs.
    std::atomic<bool> isServerDown = false;
    LocalServer server{[this](const std::string& request) {
        if (isServerDown) return LocalServer::page("", "502 Bad Gateway");
        return LocalServer::page(
            makeWeatherReply(request, {"METAR XAAA 121750Z 27015KT CAVOK", R"(METAR XBBB 121750Z +TSRA "\)"},
                             {"TAF XAAA 121130Z FG"}));
    }};
};

TEST_F(WeatherProgram, ShowsTheWeatherOfTypedAirports) {
    type(KEY_F6);
    EXPECT_FALSE(findText(L"Setup"));
    search(L"");
    confirm(L"Error: No airport identifier provided.");
    // Neither is an airport of the chart, so nothing is requested and the introduction stays on
    // the page.
    search(L"XA, XZZZ");
    EXPECT_THAT(readPage(), HasSubstr("can be viewed here."));

    isServerDown = true;
    search(L"xbbb, Xaaa");
    EXPECT_THAT(readPage(), HasSubstr("Checking weather..."));
    awaitReply();
    confirm(L"Connection error: Please check your internet connection.");
    EXPECT_THAT(readPage(), AllOf(HasSubstr("No data found."), HasSubstr("does not gurantee")));

    isServerDown = false;
    tapText(L"Search");
    // No frame has passed since the first tap, so that request still counts as running and the
    // second one must be turned down.
    tap(findText(L"Search"));  // before the next frame
    confirm(L"Weather receiving already in progress.");
    awaitReply();
    // The airports come in the order typed, whatever their case, with XBBB under its odd name
    // first.
    EXPECT_THAT(readPage(),
                ContainsRegex("Odd.*heavy thunderstorm rain.*XAAA.*Wind from 270.*TAF XAAA.*fog"));

    // Both taps switch an option off: the page then has raw text and no TAFs.
    tapText(L"Decode");
    tapText(L"TAF");
    tapText(L"Search");
    EXPECT_THAT(readPage(),
                AllOf(HasSubstr("27015KT"), Not(HasSubstr("Wind from")), Not(HasSubstr("TAF XAAA"))));
    // The failed search stopped after its METAR query, the good one made two queries, and the last
    // search was served from the reports at hand.
    EXPECT_EQ(server.requests().size(), 3u);

    tapText(L"Close");
    EXPECT_TRUE(findText(L"Setup"));
    EXPECT_FALSE(findText(L"Search"));
}

// A message box for a dialog that is already closed would lie over the instruments and catch their
// taps.
TEST_F(WeatherProgram, LeavesTheInstrumentsFreeWhenASearchFailsBehindThem) {
    type(KEY_F6);
    isServerDown = true;
    search(L"XAAA");
    tap(findText(L"Close"));  // before the next frame
    awaitReply();
    frame();
    EXPECT_FALSE(findText(L"OK"));
    tapText(L"Setup");
    EXPECT_TRUE(findText(L"Feedback"));
}

TEST_F(WeatherProgram, ShowsTheWeatherAlongTheRouteAlsoWhenTheScreenTurnsMeanwhile) {
    type(KEY_F6);
    tapText(L"Along route");
    confirm(L"Error: No flightplan specified along airports.");

    // Flies from the origin to XBBB, with XAAA halfway on the line and XCCC far outside the
    // corridor.
    ASSERT_TRUE(flyDirectTo(*context.procedureManager, context.chart, 1));
    gui::IGUIEditBox& corridor = *findAll<gui::IGUIEditBox>().at(1);
    corridor.setText(L"250");
    tapText(L"Along route");
    // The width is limited to 100, and the field shows the value really used.
    EXPECT_STREQ(corridor.getText(), L"100");

    // Turning the screen while the request runs must not lose the reply.
    rotate();
    awaitReply();
    // The blank ends the list in the request line, so XCCC is not among the stations.
    EXPECT_THAT(server.requests().at(0), HasSubstr("stationString=XAAA,XBBB "));
    type(KEY_F6);
    EXPECT_TRUE(findText(L"Along route"));
    EXPECT_TRUE(context.fisDataManager->getCachedFISData(1));
}

TEST_F(WeatherProgram, ShowsReportsFromTheReceiverInTheDetailsUntilTheChartChanges) {
    UATUplink_Data uplinks;
    // XC is no airport of the chart, so its TAF must not turn up at XCCC.
    uplinks.packages = {makeTextUplink({"METAR XCCC 121750Z 09005KT=", "TAF XC 121130Z="})};
    flight.sensor->add(std::move(uplinks));
    flight.pass(0.04);

    DetailsPanel details(context, false);
    const auto readDetails = [&](int id) {
        details.setChartElement(true, *context.chart->getChartElement(id), id);
        details.render({0, 0, 800, 440});
        return readPage();
    };
    EXPECT_THAT(readDetails(2), AllOf(HasSubstr("Wind from 90"), Not(HasSubstr("TAF"))));
    EXPECT_THAT(readDetails(0), HasSubstr("No weather available."));

    context.fisDataManager->addTextFISData("TAF XAAA 121130Z FG");
    // The test made this panel itself, so it also has to pass on the news itself.
    details.OnFISDataChanged(true);
    details.render({0, 0, 800, 440});
    EXPECT_THAT(readPage(), HasSubstr("fog"));

    // Reports are filed under ids of the chart, which may mean other airports after a change, so
    // they are dropped.
    panels.OnChartChanged();
    EXPECT_THAT(readDetails(2), HasSubstr("No weather available."));
}
