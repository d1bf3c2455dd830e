#include "shell/modalLoop.h"

#include "support/RunningProgram.h"

using namespace irr;

class ModalLoop : public RunningProgram {
protected:
    void post(s32 number) {
        SEvent event = engine::zeroEvent(EET_USER_EVENT);
        event.UserEvent.UserData1 = number;
        window.device.postEventFromUser(event);
    }
};

TEST_F(ModalLoop, ShowsADialogUntilItIsClosed) {
    constexpr u32 ground = 0xFF102030;
    panels.setMessage(this, L"Sensor lost", PanelManager::RED, -1);
    std::vector<s32> events;
    int drawn = 0;
    EXPECT_TRUE(runModalLoop(context, {.isOpen = [&] { return events.size() < 3; },
                                       .processEvent =
                                           [&](const SEvent& event) {
                                               if (event.EventType == EET_USER_EVENT)
                                                   events.push_back(event.UserEvent.UserData1);
                                           },
                                       .update = [&] { post(drawn); },
                                       .render = [&] { ++drawn; },
                                       .background = ground}));
    EXPECT_EQ(events, (std::vector{0, 1, 2}));
    EXPECT_EQ(drawn, 3) << "not any more once it is closed";
    EXPECT_TRUE(isNear(window.pixel(5, 5), ground));
    bool messageShown = false;
    for (s32 y = 0; y < 480; ++y) messageShown |= !isNear(window.pixel(400, y), ground);
    EXPECT_TRUE(messageShown);
    EXPECT_FALSE(context.isResizeLocked());
}

TEST_F(ModalLoop, EndsBeforeTheScreenIsRebuilt) {
    const auto resize = [this] {
        const bool high = window.driver.getScreenSize().Height > 480;
        window.resize(high ? core::dimension2du(800, 480) : core::dimension2du(480, 800));
    };
    EXPECT_FALSE(runModalLoop(context, {.isOpen = [] { return true; }, .update = resize}));

    // The dialog below one that could stay wants to be closed, too.
    context.grabResizeLock();
    EXPECT_FALSE(
        runModalLoop(context, {.isOpen = [] { return true; }, .update = resize, .OnScreenChanged = [] {}}));
    context.dropResizeLock();
}

TEST_F(ModalLoop, GoesOnWithADialogThatAdaptsItself) {
    window.resize({480, 800});
    bool adapted = false;
    EXPECT_TRUE(runModalLoop(context, {.isOpen = [&] { return !adapted; },
                                       .OnScreenChanged =
                                           [&] {
                                               adapted = true;
                                               EXPECT_TRUE(context.isPortrait());
                                           }}));
    EXPECT_TRUE(adapted);
}
