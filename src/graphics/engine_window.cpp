#include "graphics/engine_window.h"

#include <unistd.h>

#include <cstdio>
#include <utility>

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

// Other programs' windows may be gone when they are answered. Without its own one the program would run on
// unseen.

static Window ownWindow = None;

/// Leaves out what a program does at its end: some of that is X's, and would wait for it.
[[noreturn]] static void endProgram() {
    std::fputs("The window is gone.\n", stderr);
    if (const auto callback = std::exchange(engine::OnWindowLost, nullptr)) callback();
    _exit(1);
}

static int outliveOtherWindows(Display*, XErrorEvent* error) {
    const bool isGone = error->error_code == BadWindow || error->error_code == BadDrawable;
    if (isGone && error->resourceid == ownWindow) endProgram();
    return 0;
}

Display* connectToServer() {
    static Display* const server = [] {
        XSetErrorHandler(outliveOtherWindows);
        XSetIOErrorHandler([](Display*) -> int { endProgram(); });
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

/// The window by which a window manager makes itself known, as another window names it.
static Window readWindowManager(Display* display, Window window) {
    Atom type = None;
    int format = 0;
    unsigned long count = 0, rest = 0;
    unsigned char* value = nullptr;
    XGetWindowProperty(display, window, XInternAtom(display, "_NET_SUPPORTING_WM_CHECK", False), 0, 1, False,
                       XA_WINDOW, &type, &format, &count, &rest, &value);
    const Window manager = value && count == 1 ? *reinterpret_cast<Window*>(value) : None;
    if (value) XFree(value);
    return manager;
}

/// None where there is none, also when one has ended, whose note stays.
static Window findWindowManager(Display* display) {
    const Window manager = readWindowManager(display, DefaultRootWindow(display));
    return manager != None && readWindowManager(display, manager) == manager ? manager : None;
}

template <class Condition>
static void waitFor(double mostSecs, Condition isMet) {
    for (const double start = getSecs(); !isMet() && getSecs() - start < mostSecs;) delay(10);
}

void awaitWindowManager() {
    if (Display* const display = connectToServer())
        waitFor(1, [display] { return findWindowManager(display) != None; });
}

static core::dimension2du getSize(Display* display, Window window) {
    XWindowAttributes attributes{};
    XGetWindowAttributes(display, window, &attributes);
    return {static_cast<u32>(attributes.width), static_cast<u32>(attributes.height)};
}

/// Empty while no screen is on.
static core::dimension2du getDesktopSize(Display* display) {
    return getSize(display, DefaultRootWindow(display));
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
// It doesn't ask to stay above all others: who switches to another program would type there unseen.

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

/// What the window was last fitted to.
static struct {
    Window manager = None;
    core::dimension2du size;
} desktop;

static void fillScreen(IrrlichtDevice& device) {
    video::IVideoDriver& driver = *device.getVideoDriver();
    Display* const display = displayOf(driver);
    const Window window = windowOf(driver);
    desktop = {findWindowManager(display), getDesktopSize(display)};
    XWarpPointer(display, None, window, 0, 0, 0, 0, 0, 0);  // off the instruments
    if (desktop.manager == None) {
        // The window has the whole screen. A window manager that comes later is to leave it that.
        const Atom state = XInternAtom(display, "_NET_WM_STATE_FULLSCREEN", False);
        XChangeProperty(display, window, XInternAtom(display, "_NET_WM_STATE", False), XA_ATOM, 32,
                        PropModeReplace, reinterpret_cast<const unsigned char*>(&state), 1);
        return;
    }
    requestFullScreen(driver, true);
    // Until it has its size, so that everything is built for that.
    waitFor(0.5, [&] { return device.run(), driver.getScreenSize() == desktop.size; });
}

static bool isAtCorner(Display* display, Window window) {
    int x = 0, y = 0;
    Window child = None;
    XTranslateCoordinates(display, window, DefaultRootWindow(display), 0, 0, &x, &y, &child);
    return x == 0 && y == 0;
}

/// Some window managers leave a full-screen window as it is when the screen is turned, or have taken it
/// before they could know what it is.
void engine::keepFullScreen(video::IVideoDriver& driver) {
    constexpr double settlingSecs = 2;  // then it is as its user wants it, or fills one screen of several
    static double nextSecs = 0, settledSecs = 0;
    const double now = getSecs();
    if (!fillsScreen || now < nextSecs) return;
    nextSecs = now + 1;
    Display* const display = displayOf(driver);
    const core::dimension2du size = getDesktopSize(display);
    if (size.getArea() == 0) return;  // the screen is off, and may come back as it was

    const Window manager = findWindowManager(display), window = windowOf(driver);
    if (manager != desktop.manager || size != desktop.size) settledSecs = now + settlingSecs;
    desktop = {manager, size};
    if (now >= settledSecs || (getSize(display, window) == size && isAtCorner(display, window))) return;
    if (manager == None)
        XMoveResizeWindow(display, window, 0, 0, size.Width, size.Height);
    else
        for (const bool isWanted : {false, true}) requestFullScreen(driver, isWanted);
}

void introduceWindow(IrrlichtDevice& device, bool fullscreen) {
    video::IVideoDriver& driver = *device.getVideoDriver();
    Display* const display = displayOf(driver);
    const Window window = windowOf(driver);
    ownWindow = window;
    closeOnlyWhenAsked(display);

    char name[] = "aurilon", kind[] = "Aurilon";
    XClassHint names{name, kind};
    XSetClassHint(display, window, &names);

    // Some desktops show a window, and give it the keys, only once it has drawn.
    engine::beginFrame(driver, {255, 0, 0, 0});
    driver.endScene();
    if (findWindowManager(display) == None) {
        // Nobody else gives it the keys, and without them Irrlicht calls it inactive.
        XSetInputFocus(display, window, RevertToParent, CurrentTime);
        XSync(display, False);
    }
    fillsScreen = fullscreen;
    if (fullscreen) fillScreen(device);
}
