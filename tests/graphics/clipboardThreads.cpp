/*
 * Lets a thread play another X11 program that owns the clipboard, and checks what
 * engine::readClipboard() makes of its answers. The thread has its own display connection, reports
 * through the promise when it can be asked, and ends after handing out its first text that is not
 * empty.
 */
#include <gtest/gtest.h>

#include <future>
#include <string_view>
#include <thread>

#include "foundation/clock.h"
#include "graphics/engine_keys.h"
#include "support/TestWindow.h"

#include <X11/Xatom.h>  // these last, for their macros
#include <X11/Xlib.h>

/// Another program, which answers a little late.
static void serveClipboard(std::string_view latin, std::string_view utf8, std::promise<void> ready) {
    Display* const display = XOpenDisplay(nullptr);
    const Window window = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0);
    const Atom clipboard = XInternAtom(display, "CLIPBOARD", False);
    XSetSelectionOwner(display, clipboard, window, CurrentTime);
    // The server must have handled the change of owner before the reader is let go, or it might
    // still find the old one.
    XSync(display, False);
    ready.set_value();
    for (bool isServed = false; !isServed;) {
        XEvent event;
        XNextEvent(display, &event);
        if (event.type != SelectionRequest) continue;
        const XSelectionRequestEvent& request = event.xselectionrequest;
        const std::string_view text = request.target == XA_STRING ? latin : utf8;
        // An empty text means that this format is refused; the loop then waits for the reader to
        // ask for another one.
        isServed = !text.empty();
        delay(50);
        // The zeroed property stays None, which tells the requestor that it gets nothing.
        XEvent reply{};
        reply.xselection.type = SelectionNotify;
        reply.xselection.selection = clipboard;
        reply.xselection.target = request.target;
        if (isServed) {
            reply.xselection.property = request.property;
            XChangeProperty(display, request.requestor, request.property, request.target, 8, PropModeReplace,
                            reinterpret_cast<const unsigned char*>(text.data()),
                            static_cast<int>(text.size()));
        }
        XSendEvent(display, request.requestor, False, NoEventMask, &reply);
        XSync(display, False);
    }
    XCloseDisplay(display);
}

TEST(Clipboard, WaitsForAnotherProgram) {
    TestWindow window;
    const std::string longList(10000, 'x');
    const struct {
        std::string_view latin, utf8;
        std::wstring text;
    } cases[] = {{"?", "Łódź", L"Łódź"},
                 {"Z\xFCrich", "", L"Zürich"},
                 {"", longList, std::wstring(longList.begin(), longList.end())}};
    // The first case fails if the Latin text is preferred, the second if there is no second try
    // after a refusal, the third if long texts are cut.
    for (const auto& [latin, utf8, text] : cases) {
        std::promise<void> ready;
        std::future<void> isReady = ready.get_future();
        // Joined at the end of each round, so one owner is gone before the next takes over.
        const std::jthread other(serveClipboard, latin, utf8, std::move(ready));
        isReady.wait();
        EXPECT_EQ(engine::readClipboard(window.device, {}), text);
    }
    EXPECT_EQ(engine::readClipboard(window.device, {}), L"") << "the program has ended";
}
