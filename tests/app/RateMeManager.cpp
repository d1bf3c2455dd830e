/*
 * Runs the program against a local server that plays the service for ratings and feedback. The
 * fixture points `server.ini` at that server, and a test calls `start()` when its files are ready,
 * because the context is built there. One test sends feedback through the dialog, with failure,
 * success and cancelling. The other restarts the program with prepared counters and ground speeds
 * to see when it asks for a rating.
 */
#include "app/RateMeManager.h"
#include "app/Application.h"
#include "foundation/text/IniFile.h"

#include "app/menu/Menu.h"
#include "foundation/clock.h"
#include "net/LocalServer.h"
#include "panels/instruments/Flight.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "support/RunningProgram.h"

using namespace irr;

/// The server answers with what `answer` holds.
class Ratings : public testing::Test {
protected:
    Ratings() {
        writeBytes(home.path("data/server.ini"),
                   "rpc = " + server.url() + "rpc\nwww = " + server.url() + "rating\n");
    }
    ~Ratings() override {
        context.reset();
        window.gui.clear();
    }
    void start() { context = std::make_unique<Application>(&window.device, home.program.c_str(), true); }
    bool isShown(const std::wstring& text) { return findText(window.gui.getRootGUIElement(), text); }

    std::string answer;
    // The reply repeats the id of the request, cut out between `"id":` (5 characters) and the next
    // comma: `"id":7,` with a result of true gives `{"id":7,"result":true}`. `answer` is read at
    // each request, so a test can change it between two calls.
    LocalServer server{[this](const std::string& request) {
        const std::string id = request.substr(request.find("\"id\":") + 5);
        return LocalServer::page("{\"id\":" + id.substr(0, id.find(',')) + "," + answer + "}");
    }};
    TestWindow window;
    const ProgramHome home;
    std::unique_ptr<Context> context;
};

TEST_F(Ratings, SendFeedbackAndKeepWhatDidNotArrive) {
    start();
    RateMeManager& ratings = *context->rateMeManager;
    const auto write = [this](const std::wstring& text) {
        return after(
            [this, text] { dynamic_cast<gui::IGUIEditBox&>(*window.gui.getFocus()).setText(text.c_str()); },
            placeOf(window, L"Send"));
    };
    answer = R"("error":{"code":1,"message":"Busy"})";
    tapPlacesInDialog(window, {write(L"\"Good\"\n\u00fcber")});
    ratings.askFeedback();
    EXPECT_TRUE(isShown(L"The feedback could not be sent."));

    answer = R"("result":true)";
    tapInDialog(window, {L"Send"});  // the text is still there
    ratings.askFeedback();
    EXPECT_TRUE(isShown(L"Thank you for your feedback."));
    const std::string call = R"("method":"sendFeedback","params":["\"Good\"\u000a)"
                             "\u00fcber\"]}";
    for (const std::string& request : {server.requests().at(1), server.requests().at(2)})
        EXPECT_TRUE(request.ends_with(call)) << request;

    tapInDialog(window, {L"Cancel"});
    ratings.askFeedback();
    EXPECT_EQ(server.requests().size(), 3u);
}

TEST_F(Ratings, AreAskedForOncePerRunWhenItIsTime) {
    // Written again before the third start, because the question shown in the second one raises
    // `prompts`.
    const std::string due = "countedSince = 0\nlaunches = 19\nprompts = 0\n";
    std::optional<Flight> flight;
    const auto startAt = [&](double knots) {
        start();
        EXPECT_FALSE(context->rateMeManager->shallAsk()) << "It may be flying";
        // Built anew after each start, as it works on the sensor manager of the current context.
        flight.emplace(*context->sensorManager).measure(GroundSpeed_Data(knots, 0));
    };
    writeBytes(home.path("data/rateMe.ini"), due);
    startAt(90);
    EXPECT_FALSE(context->rateMeManager->shallAsk());
    flight->measure(GroundSpeed_Data(5, 0));
    EXPECT_FALSE(context->rateMeManager->shallAsk()) << "It has just landed";
    context.reset();

    startAt(0);
    // Rendering the menu brings up the question. From then on this run must not ask again, and the
    // count is already in the file.
    context->panelManager->getMenu()->render();
    EXPECT_TRUE(isShown(L"Never"));
    EXPECT_FALSE(context->rateMeManager->shallAsk());
    EXPECT_EQ(IniFile(home.path("data/rateMe.ini")).get("", "prompts"), "1") << "also without an answer";
    context.reset();

    writeBytes(home.path("data/rateMe.ini"), due);
    // Counters and speed are as in the start before, so the missing address alone keeps the
    // question away.
    writeBytes(home.path("data/server.ini"), "");
    startAt(0);
    EXPECT_FALSE(context->rateMeManager->shallAsk()) << "There is no page for ratings";
}
