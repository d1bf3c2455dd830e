/*
 * Lets a call to a local server be answered from another thread while the main thread blocks for
 * the result and goes on drawing. The server holds back its answer until the number of frames in
 * framesToWait has been drawn, so a block that drew nothing would not get one. Each test sends
 * with call, then collects with block, which turns the answer into true or false.
 */
#include "shell/BlockingProcedureCaller.h"

#include "net/LocalServer.h"
#include "net/web/CURLRequestSender.h"
#include "net/web/RequestBasedJSONRPC2Client.h"
#include "support/RunningProgram.h"

using namespace irr;

class BlockingProcedureCallerThreads : public RunningProgram {
protected:
    BlockingProcedureCallerThreads() {
        // The old client goes before the sender that it may still use is replaced.
        context.rpc.reset();
        context.requestSender = std::make_unique<CURLRequestSender>(server.url(), false);
        context.rpc = std::make_unique<RequestBasedJSONRPC2Client>(*context.requestSender, 1, true);
        new CallbackInsertGUIElement(&window.gui, ElementOptions{},
                                     {.onPostRender = [this](u32) { ++frames; }});
    }

    void call(int callerId) {
        context.rpc->callRemoteProcedure("ask", ArrayValue(), context.blockingCaller.get(), callerId);
    }

    /// What comes of the call: true for the result true.
    bool block(int callerId) {
        return context.blockingCaller->blockForResult(
            callerId,
            [](std::unique_ptr<IRPCValue> result) { return static_cast<BooleanValue&>(*result).value; },
            [&](std::unique_ptr<IRPCValue>) {
                ++errors;
                return false;
            });
    }

    /// The picture is a white ring with a gap.
    bool isOnScreen() {
        constexpr int x = 400, y = 240, radius = 26;
        // One of the four points may fall into the gap, so a single white one is enough.
        return window.pixel(x - radius, y) == white || window.pixel(x + radius, y) == white ||
               window.pixel(x, y - radius) == white || window.pixel(x, y + radius) == white;
    }

    const video::SColor white{0xFFFFFFFF};
    std::atomic<int> frames = 0;
    int errors = 0;
    std::atomic<int> framesToWait = 0;
    // Declared behind the counters that its handler reads from another thread, so it is destroyed
    // before them.
    LocalServer server{[this](const std::string& request) {
        waitUntil([&] { return frames >= framesToWait; });
        // Takes one digit behind the five characters of "id":, so the ids have to stay below 10.
        // They count the requests and are not the callerId: the second request gets the error
        // whoever sends it.
        const std::string id = request.substr(request.find("\"id\":") + 5, 1);
        return LocalServer::page("{\"id\":" + id + (id == "2" ? ",\"error\":{}}" : ",\"result\":true}"));
    }};
};

TEST_F(BlockingProcedureCallerThreads, ShowsFramesUntilTheAnswerHasCome) {
    framesToWait = 5;
    call(10);
    EXPECT_TRUE(block(10));
    EXPECT_GE(frames, 5);
    EXPECT_TRUE(isOnScreen());
    call(10);
    EXPECT_FALSE(block(10));
    EXPECT_EQ(errors, 1);
}

TEST_F(BlockingProcedureCallerThreads, TakesAnAnswerThatCameBefore) {
    call(1);
    call(2);
    EXPECT_FALSE(block(2));
    frames = 0;
    // The answer to the first call came in while the second was waited for. It has been kept, so
    // no frame is drawn.
    EXPECT_TRUE(block(1));
    EXPECT_EQ(frames, 0);
}

TEST_F(BlockingProcedureCallerThreads, EndsWithTheDevice) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // other tests still need their device
    const auto closeAndBlock = [&] {
        // Keeps the answer away, so that block can end only because the device is closed. It must
        // then give false, which becomes exit code 0.
        framesToWait = 1000;
        call(1);
        window.device.closeDevice();
        std::_Exit(block(1) ? 1 : 0);
    };
    EXPECT_EXIT(closeAndBlock(), testing::ExitedWithCode(0), "");
}
