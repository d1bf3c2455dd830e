/*
 * Checks that drawing wakes a dark screen, but doesn't ask for it in every frame. The clock that
 * the engine reads is replaced by now_, so 30 seconds pass at once, and a second connection to the
 * X server starts the screen saver and watches whether the window is covered.
 */
#include "shell/Context.h"

#include "gui/guiUtilities.h"
#include "shell/ProgressDialog.h"
#include "support/RunningProgram.h"

#include <X11/Xlib.h>  // last, for its macros

/// Here the X server's screen saver covers the windows, which hear of it, instead of switching off the light.
class UntouchedScreen : public RunningProgram {
protected:
    UntouchedScreen() {
        // Static and not allowed to go back, so that a further test doesn't start before the time
        // that the engine has already seen.
        now_ = std::max(now_, getSecs());
        engine::litSecs = [] { return now_; };
        // With a timeout of 0 the saver starts only when it is forced, not in the middle of a
        // test.
        XSetScreenSaver(server_, 0, 0, DontPreferBlanking, AllowExposures);
        XSelectInput(server_, window.driver.getExposedVideoData().OpenGLLinux.X11Window,
                     VisibilityChangeMask);
    }
    ~UntouchedScreen() override {
        XResetScreenSaver(server_);
        XCloseDisplay(server_);
        engine::litSecs = getSecs;
    }

    void darken() {
        XForceScreenSaver(server_, ScreenSaverActive);
        ASSERT_TRUE(isDark());
    }

    bool isDarkAfter(double seconds, const std::function<void()>& draw) {
        now_ += seconds;
        draw();
        // The window has a connection of its own. Its requests must have reached the server before
        // the other connection asks for the outcome.
        XSync(static_cast<Display*>(window.driver.getExposedVideoData().OpenGLLinux.X11Display), False);
        return isDark();
    }

private:
    bool isDark() {
        XSync(server_, False);
        // The last report counts. If none has come, the state is still the one remembered from
        // before.
        for (XEvent event; XPending(server_) > 0;) {
            XNextEvent(server_, &event);
            if (event.type == VisibilityNotify) isDark_ = event.xvisibility.state == VisibilityFullyObscured;
        }
        return isDark_;
    }

    static inline double now_ = 0;
    Display* const server_ = XOpenDisplay(nullptr);
    bool isDark_ = false;
};

TEST_F(UntouchedScreen, StaysLitWhateverIsDrawn) {
    ProgressDialog progress(context);
    const auto drawPage = [this] { frame(); };
    const std::function<void()> draws[] = {drawPage, drawPage,
                                           [&] { progress.renderAll(L"Calculating...", 0.5, false); },
                                           [this] { drawState(window.device, L"Please wait..."); }};
    for (const auto& draw : draws) {
        darken();
        EXPECT_FALSE(isDarkAfter(30, draw)) << &draw - draws;
    }
    darken();
    // One second after the last waking the screen may stay dark, unlike after the 30 seconds
    // above.
    EXPECT_TRUE(isDarkAfter(1, drawPage)) << "asked the server in every frame";
}
