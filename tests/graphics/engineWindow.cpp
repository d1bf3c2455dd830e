/*
 * Sends the window X11 events from a second connection, as a foreign program would, and expects
 * the device to go on running.
 */
#include <gtest/gtest.h>

#include "support/TestWindow.h"

#include <X11/Xatom.h>  // these last, for their macros
#include <X11/Xlib.h>

namespace {

/// What window managers and other programs send.
class OtherPrograms : public testing::Test {
protected:
    ~OtherPrograms() override { XCloseDisplay(display_); }

    void send(XEvent event) {
        // With an empty event mask the server delivers to the client that created the window, here
        // the device.
        XSendEvent(display_, own_, False, NoEventMask, &event);
        XSync(display_, False);
    }

    Atom getAtom(const char* name) { return XInternAtom(display_, name, False); }

    TestWindow window_;
    Display* const display_ = XOpenDisplay(nullptr);
    const Window own_ = window_.driver.getExposedVideoData().OpenGLLinux.X11Window;
};

TEST_F(OtherPrograms, MayAskWhetherTheWindowAnswers) {
    XEvent event{};
    event.xclient.type = ClientMessage;
    event.xclient.window = own_;
    event.xclient.message_type = getAtom("WM_PROTOCOLS");
    event.xclient.format = 32;
    // Arrives under WM_PROTOCOLS like a request to close, but must not end run().
    event.xclient.data.l[0] = static_cast<long>(getAtom("_NET_WM_PING"));
    send(event);
    EXPECT_TRUE(window_.device.run());
}

TEST_F(OtherPrograms, MayEndBeforeTheyGetTheCopiedText) {
    XEvent event{};
    event.xselectionrequest.type = SelectionRequest;
    event.xselectionrequest.owner = own_;
    event.xselectionrequest.requestor =
        XCreateSimpleWindow(display_, DefaultRootWindow(display_), 0, 0, 1, 1, 0, 0, 0);
    event.xselectionrequest.selection = getAtom("CLIPBOARD");
    event.xselectionrequest.target = event.xselectionrequest.property = XA_STRING;
    // Gone before the request is sent, so the answer is bound for a window that no longer exists.
    XDestroyWindow(display_, event.xselectionrequest.requestor);
    send(event);
    EXPECT_TRUE(window_.device.run());
    // X errors arrive late; this waits for them on the device's own connection.
    XSync(static_cast<Display*>(window_.driver.getExposedVideoData().OpenGLLinux.X11Display), False);
}

}  // namespace
