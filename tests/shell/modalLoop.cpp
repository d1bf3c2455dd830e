/*
 * Calls that block are tested here: runModalLoop() itself, and the dialogs and the wait for the
 * server that hold up their caller. What ends such a call is arranged before it starts, by
 * callbacks that change a captured variable or by places queued for tapping. ModalLoop looks at
 * the order of the callbacks and at turning the screen; a loop returns true when it was closed and
 * false when the new screen ended it. BlockingLoop receives sensor updates as well and checks that
 * warnings still appear during the wait.
 */
#include "shell/modalLoop.h"

#include "foundation/text/json/IRPCValue.h"
#include "gui/dialogs/EditBoxDialog.h"
#include "sensors/core/ISensorDataReceiver.h"
#include "sensors/core/SensorManager.h"
#include "shell/BlockingProcedureCaller.h"
#include "shell/prompts.h"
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
    // Each update posts the number of frames drawn so far. The events 0, 1 and 2 thus show that
    // update and render take turns, and the third one closes the loop.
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
    // Takes the orientation that the window doesn't have, so that the size really changes in both
    // loops below.
    const auto resize = [this] {
        const bool high = window.driver.getScreenSize().Height > 480;
        window.resize(high ? core::dimension2du(800, 480) : core::dimension2du(480, 800));
    };
    // isOpen never closes this loop, so the result false has to come from the new screen.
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

TEST_F(ModalLoop, OfAChoiceStaysWhenTheScreenTurns) {
    for (const bool isLocked : {true, false}) {  // as by a dialog under it, which can't be made anew
        window.resize({800, 480});
        while (window.device.run() && context.isPortrait()) context.yieldAndUpdate();
        const Place onceTurned = [&]() -> std::optional<core::position2di> {
            const auto place = placeOf(window, L"Three")();
            if (place && window.driver.getScreenSize().Width == 800) window.resize({480, 800});
            // The limit of 300 holds the tap back until the item has been laid out for the 480
            // wide window.
            return place && place->X < 300 ? place : std::nullopt;
        };
        if (isLocked) context.grabResizeLock();
        tapPlacesInDialog(window, {onceTurned});
        EXPECT_EQ(startChooseFromListDialog(context, L"Title", {L"One", L"Two", L"Three"}), 2);
        if (isLocked) context.dropResizeLock();
        EXPECT_FALSE(findText(L"Three"));
        EXPECT_FALSE(window.gui.getFocus());
    }
}

TEST_F(ModalLoop, HearsOfAScreenThatWasRebuiltUnderADialogOverIt) {
    int adapted = 0;
    // The inner loop lasts until the context has turned, so the rebuild happens inside it. The
    // outer loop must still hear of it afterwards, since otherwise adapted stays 0 and isOpen
    // keeps it going.
    const auto openAnother = [&] {
        window.resize({480, 800});
        runModalLoop(context, {.isOpen = [&] { return !context.isPortrait(); }, .OnScreenChanged = [] {}});
    };
    EXPECT_TRUE(runModalLoop(context, {.isOpen = [&] { return adapted == 0; },
                                       .update = openAnother,
                                       .OnScreenChanged = [&] { ++adapted; }}));
    EXPECT_EQ(adapted, 1);
}

/// Whatever waits is answered only after the sensors have raised a warning behind it.
class BlockingLoop : public RunningProgram, ISensorDataReceiver {
protected:
    BlockingLoop() { context.sensorManager->registerSensorDataReceiver(*this); }
    // The sensor manager is reached through the base class and outlives this part of the object,
    // so it must not keep the reference.
    ~BlockingLoop() override { context.sensorManager->unregisterSensorDataReceiver(*this); }

    bool hasWarned() const { return updates_ >= 3; }
    /// In the frame drawn last.
    bool isWarningShown() {
        // Red must clearly prevail: with 50 as the larger of green and blue it has to exceed 140.
        // A panel must cover the place as well, so red in the dialog itself doesn't count.
        for (s32 y = 0; y < 480; y += 4)
            if (const video::SColor color = window.pixel(400, y);
                panels.isGUICovered({400, y}) &&
                color.getRed() > 2 * std::max(color.getGreen(), color.getBlue()) + 40)
                return true;
        return false;
    }
    Place onceWarned(const std::wstring& caption) {
        // The caption is captured by value, because the function may be called after the argument
        // is gone.
        return [this, caption]() -> std::optional<core::position2di> {
            if (!hasWarned()) return {};
            return placeOf(window, caption)();
        };
    }

private:
    void OnSensorUpdate(SensorManager&) override {
        ++updates_;
        panels.setMessage(this, L"TRAFFIC WARNING", PanelManager::RED, 5000);
    }

    int updates_ = 0;
};

TEST_F(BlockingLoop, OfAListKeepsTheSensorsAlive) {
    tapPlacesInDialog(window, {onceWarned(L"Two")});
    EXPECT_EQ(startChooseFromListDialog(context, L"Which?", {L"One", L"Two"}), 1);
    EXPECT_TRUE(isWarningShown());
}

TEST_F(BlockingLoop, OfATextPromptKeepsTheSensorsAlive) {
    tapPlacesInDialog(window, {onceWarned(L"Send")});
    EXPECT_EQ(startEditBoxDialog(
                  context, {.title = L"Say", .ok = L"Send", .cancel = L"Cancel", .text = L"Hello"}, 2.5f),
              "Hello");
    EXPECT_TRUE(isWarningShown());

    tapInDialog({L"Cancel"});
    EXPECT_FALSE(
        startEditBoxDialog(context, {.title = L"Say", .ok = L"Send", .cancel = L"Cancel", .text = L"Hello"}));
    EXPECT_FALSE(findText(L"Say"));
}

TEST_F(BlockingLoop, OfTheWaitForTheServerKeepsTheSensorsAlive) {
    constexpr int caller = 99;
    // Used as a hook rather than a place: it never gives one, but when asked it answers the
    // waiting caller once three updates have come.
    const Place answer = [&]() -> std::optional<core::position2di> {
        if (hasWarned()) context.blockingCaller->OnRPCResult(caller, nullptr);
        return {};
    };
    tapPlacesInDialog(window, {placeOf(window, L"Setup"), answer});
    EXPECT_TRUE(context.blockingCaller->blockForResult(
        caller, [](auto) { return true; }, [](auto) { return false; }));
    EXPECT_TRUE(isWarningShown());
    EXPECT_FALSE(findText(L"General Setup")) << "the menu took a tap";
}
