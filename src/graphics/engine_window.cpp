#include "graphics/engine_window.h"

#include "foundation/clock.h"
#include "graphics/engine.h"

#include <X11/Xatom.h>  // these last, for their macros
#include <X11/Xlibint.h>
#include <X11/Xutil.h>

using namespace irr;

Display* displayOf(video::IVideoDriver& driver) {
    return static_cast<Display*>(driver.getExposedVideoData().OpenGLLinux.X11Display);
}

Window windowOf(video::IVideoDriver& driver) { return driver.getExposedVideoData().OpenGLLinux.X11Window; }

/// Irrlicht looks for this name, but doesn't make it.
static Atom closeMessage(Display* display) { return XInternAtom(display, "WM_DELETE_WINDOW", False); }

Display* connectToServer() {
    static Display* const server = [] {
        Display* const display = XOpenDisplay(nullptr);
        if (display) closeMessage(display);
        return display;
    }();
    return server;
}

// Irrlicht takes any message about protocols for the close button, such as the question whether the window
// still answers.

static Atom protocols = None, closing = None;
static Bool (*readMessage)(Display*, XEvent*, xEvent*) = nullptr;

static Bool isOtherProtocol(Display*, XEvent* event, XPointer) {
    return event->type == ClientMessage && event->xclient.message_type == protocols &&
           static_cast<Atom>(event->xclient.data.l[0]) != closing;
}

static void closeOnlyWhenAsked(Display* display) {
    protocols = XInternAtom(display, "WM_PROTOCOLS", False);
    closing = closeMessage(display);
    readMessage = XESetWireToEvent(
        display, ClientMessage, [](Display* server, XEvent* event, xEvent* received) -> Bool {
            return readMessage(server, event, received) && !isOtherProtocol(server, event, nullptr);
        });
    for (XEvent waiting; XCheckIfEvent(display, &waiting, isOtherProtocol, nullptr);) continue;
}

// Other programs' windows may be gone when they are answered. Without its own one the program would run on
// unseen.

static Window ownWindow = None;
static XErrorHandler endProgram = nullptr;

static void outliveOtherWindows(Window window) {
    ownWindow = window;
    if (endProgram) return;
    endProgram = XSetErrorHandler([](Display* display, XErrorEvent* error) {
        return error->resourceid == ownWindow ? endProgram(display, error) : 0;
    });
}

static bool hasWindowManager(Display* display) {
    Atom type = None;
    int format = 0;
    unsigned long count = 0, rest = 0;
    unsigned char* value = nullptr;
    XGetWindowProperty(display, DefaultRootWindow(display),
                       XInternAtom(display, "_NET_SUPPORTING_WM_CHECK", False), 0, 1, False, AnyPropertyType,
                       &type, &format, &count, &rest, &value);
    if (value) XFree(value);
    return type != None;
}

template <class Condition>
static void waitFor(double mostSecs, Condition isMet) {
    for (const double start = getSecs(); !isMet() && getSecs() - start < mostSecs;) delay(10);
}

void awaitWindowManager() {
    if (Display* const display = connectToServer())
        waitFor(1, [display] { return hasWindowManager(display); });
}

/// Empty while no screen is on.
static core::dimension2du getDesktopSize(Display* display) {
    XWindowAttributes desktop{};
    XGetWindowAttributes(display, DefaultRootWindow(display), &desktop);
    return {static_cast<u32>(desktop.width), static_cast<u32>(desktop.height)};
}

core::dimension2du engine::desktopSize() {
    Display* const display = connectToServer();
    if (!display) return {0, 0};
    core::dimension2du desktop;
    while ((desktop = getDesktopSize(display)).getArea() == 0)
        delay(100);  // Irrlicht can't do without a screen

    // It knows one screen of several, but not that it has been turned.
    core::dimension2du screen(0, 0);
    if (IrrlichtDevice* device = createDevice(video::EDT_NULL)) {
        screen = device->getVideoModeList()->getDesktopResolution();
        device->drop();
    }
    const bool isTurned = screen == core::dimension2du(desktop.Height, desktop.Width);
    return screen.getArea() == 0 || isTurned ? desktop : screen;
}

// Full screen. Irrlicht's own is a window that no window manager knows: it keeps its size when the screen is
// turned, takes all keys, and slows many monitors down. So it is an ordinary window that asks for the screen.

static bool fillsScreen = false;

static void requestFullScreen(video::IVideoDriver& driver, bool isWanted) {
    Display* const display = displayOf(driver);
    XEvent event{};
    event.xclient.type = ClientMessage;
    event.xclient.window = windowOf(driver);
    event.xclient.message_type = XInternAtom(display, "_NET_WM_STATE", False);
    event.xclient.format = 32;
    event.xclient.data.l[0] = isWanted;
    event.xclient.data.l[1] = static_cast<long>(XInternAtom(display, "_NET_WM_STATE_FULLSCREEN", False));
    XSendEvent(display, DefaultRootWindow(display), False, SubstructureRedirectMask | SubstructureNotifyMask,
               &event);
    XFlush(display);
}

static void fillScreen(IrrlichtDevice& device) {
    video::IVideoDriver& driver = *device.getVideoDriver();
    Display* const display = displayOf(driver);
    XWarpPointer(display, None, windowOf(driver), 0, 0, 0, 0, 0, 0);  // off the instruments
    if (!hasWindowManager(display)) {
        // The window has the whole screen. A window manager that comes later is to leave it that.
        const Atom state = XInternAtom(display, "_NET_WM_STATE_FULLSCREEN", False);
        XChangeProperty(display, windowOf(driver), XInternAtom(display, "_NET_WM_STATE", False), XA_ATOM, 32,
                        PropModeReplace, reinterpret_cast<const unsigned char*>(&state), 1);
        return;
    }
    requestFullScreen(driver, true);
    // Until it has its size, so that everything is built for that.
    waitFor(0.5, [&] { return device.run(), driver.getScreenSize() == getDesktopSize(display); });
}

void engine::keepFullScreen(video::IVideoDriver& driver) {
    static double nextSecs = 0;
    static core::dimension2du desktop, window;
    if (!fillsScreen || getSecs() < nextSecs) return;
    nextSecs = getSecs() + 1;
    Display* const display = displayOf(driver);
    const core::dimension2du newDesktop = getDesktopSize(display), newWindow = driver.getScreenSize();
    if (newDesktop.getArea() == 0) return;  // the screen is off, and may come back as it was
    if (desktop.Width && newDesktop != desktop && newWindow == window) {
        if (hasWindowManager(display)) {  // some leave a full-screen window as it is
            for (const bool isWanted : {false, true}) requestFullScreen(driver, isWanted);
        } else if (window == desktop) {
            XResizeWindow(display, windowOf(driver), newDesktop.Width, newDesktop.Height);
        }
    }
    desktop = newDesktop;
    window = newWindow;
}

void introduceWindow(IrrlichtDevice& device, bool fullscreen) {
    video::IVideoDriver& driver = *device.getVideoDriver();
    Display* const display = displayOf(driver);
    const Window window = windowOf(driver);
    closeOnlyWhenAsked(display);
    outliveOtherWindows(window);

    char name[] = "aurilon", kind[] = "Aurilon";
    XClassHint names{name, kind};
    XSetClassHint(display, window, &names);

    if (!hasWindowManager(display)) {  // else nobody gives it the keys, and Irrlicht calls it inactive
        XSetInputFocus(display, window, RevertToParent, CurrentTime);
        XSync(display, False);
    }
    fillsScreen = fullscreen;
    if (fullscreen) fillScreen(device);
}
