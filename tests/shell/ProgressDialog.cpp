/*
 * Checks the dialog that long work calls again and again to show its progress and to learn whether
 * the user has cancelled. A call draws and handles input only when enough time has passed since
 * the last frame; otherwise it returns the known answer at once. The tests therefore wait before a
 * call that has to draw, and find the Cancel button by its caption among the visible elements.
 */
#include "shell/ProgressDialog.h"

#include "app/Application.h"
#include "foundation/clock.h"
#include "graphics/skin/Skin.h"
#include "shell/EventReceiver.h"
#include "support/ProgramHome.h"
#include "support/TestWindow.h"

using namespace irr;

class ProgressDialogs : public testing::Test {
protected:
    /// After the time for which the last frame stays.
    bool render(bool withCancel = true) {
        delay(60);
        return dialog.renderAll(L"Calculating...", 0.5, withCancel);
    }

    static gui::IGUIElement* findCancel(gui::IGUIElement* below) {
        // A hidden element hides all below it, so its children are not searched.
        if (!below->isVisible()) return nullptr;
        if (std::wstring(below->getText()) == L"Cancel") return below;
        for (gui::IGUIElement* child : below->getChildren())
            if (gui::IGUIElement* button = findCancel(child)) return button;
        return nullptr;
    }
    gui::IGUIElement* getCancelButton() const { return findCancel(window.gui.getRootGUIElement()); }

    // The order of these members matters: the application uses the window and the path from home,
    // and the dialog uses the application.
    TestWindow window;
    const ProgramHome home;
    Application context{&window.device, home.program.c_str(), true};
    ProgressDialog dialog{context};
};

TEST_F(ProgressDialogs, NoticeCancelBetweenTwoFrames) {
    dialog.setGUIVisible(true);
    EXPECT_FALSE(render());
    ASSERT_TRUE(getCancelButton());
    window.click(getCancelButton()->getAbsolutePosition().getCenter());
    // The click is waiting already, but this call comes before the next frame is due and does not
    // see it.
    EXPECT_FALSE(dialog.renderAll(L"", 0.5, true)) << "too early for a frame";
    EXPECT_TRUE(render());
    EXPECT_TRUE(render());
    // Once noticed, the cancellation stays, even for calls between frames, until the dialog is
    // made visible anew.
    EXPECT_TRUE(dialog.renderAll(L"", 0.5, true));
    EXPECT_FALSE(context.eventReceiver->isEventAvailable());

    dialog.setGUIVisible(false);
    EXPECT_FALSE(window.gui.getFocus());
    dialog.setGUIVisible(true);
    EXPECT_FALSE(render());
}

TEST_F(ProgressDialogs, AreCancelledWhereAFingerHasBegunTheWork) {
    dialog.setGUIVisible(true);
    render();
    const core::recti place = getCancelButton()->getAbsolutePosition();
    dialog.setGUIVisible(false);

    EventReceiver::doubleTapSecs = 0.2;
    // This button lies where Cancel will appear, so the tap that starts the work must not cancel
    // it as well.
    window.gui.addButton(place);
    window.click(place.getCenter());
    window.device.run();
    dialog.setGUIVisible(true);
    EXPECT_FALSE(render());
    // 300 ms exceed the 0.2 s of a double tap, so the next click counts on its own.
    delay(300);
    window.click(place.getCenter());
    render();
    EXPECT_TRUE(render());
    // The value is static and would carry over into other tests.
    EventReceiver::doubleTapSecs = 0;
}

TEST_F(ProgressDialogs, ShowProgressWithoutControls) {
    const auto isBarAt = [&](s32 x) { return bool(isNear(window.pixel(x, 326), window.pixel(206, 326))); };
    // The controls were not made visible, so there is no Cancel although the call allows it.
    EXPECT_FALSE(render());
    EXPECT_FALSE(getCancelButton());
    EXPECT_TRUE(isBarAt(390));
    EXPECT_FALSE(isBarAt(410));

    dialog.setGUIVisible(true);
    EXPECT_FALSE(render(false));
    EXPECT_FALSE(getCancelButton());
}

TEST_F(ProgressDialogs, CoverOpenWindowsButNotTheirButton) {
    window.gui.addButton({0, 0, 800, 480});
    dialog.setGUIVisible(true);
    EXPECT_FALSE(render());
    const video::SColor background = context.skin->getBackgroundColor();
    EXPECT_TRUE(isNear(window.pixel(100, 100), background));
    const core::position2di inButton = getCancelButton()->getAbsolutePosition().UpperLeftCorner + 10;
    EXPECT_FALSE(isNear(window.pixel(inButton.X, inButton.Y), background));
}

TEST_F(ProgressDialogs, CostNothingBetweenFrames) {
    // One second for this many calls leaves about 2.3 microseconds for each, far too little to
    // draw every time.
    constexpr int areas = 431576;
    const double start = getSecs();
    for (int i = 0; i < areas; ++i) dialog.renderAll(L"Calculating...", double(i) / areas, true);
    EXPECT_LT(getSecs() - start, 1);
}

TEST_F(ProgressDialogs, EndWithTheDevice) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // other tests still need their device
    const auto closeAndRender = [&] {
        window.device.closeDevice();
        // Runs in the child process of the death test. Exit code 0 requires both calls to report
        // true once the device is closed.
        std::_Exit(render() && render() ? 0 : 1);
    };
    EXPECT_EXIT(closeAndRender(), testing::ExitedWithCode(0), "");
}
