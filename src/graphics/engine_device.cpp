#include <malloc.h>

#include <clocale>
#include <cstring>

#include "foundation/clock.h"
#include "graphics/engine.h"
#include "graphics/engine_images.h"
#include "graphics/engine_materials.h"

#include <GL/glx.h>  // these last, for their macros
#include <X11/Xlib.h>
#include <X11/Xutil.h>

using namespace irr;

static Display* displayOf(video::IVideoDriver& driver) {
    return static_cast<Display*>(driver.getExposedVideoData().OpenGLLinux.X11Display);
}

static Window windowOf(video::IVideoDriver& driver) {
    return driver.getExposedVideoData().OpenGLLinux.X11Window;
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

/// Without a window manager nobody else gives a window the input focus, and Irrlicht calls it inactive.
static void focusWithoutWindowManager(video::IVideoDriver& driver) {
    Display* display = displayOf(driver);
    if (hasWindowManager(display)) return;
    XSetInputFocus(display, windowOf(driver), RevertToParent, CurrentTime);
    XSync(display, False);
}

/// Stays open until the program ends: a server that loses its last client begins anew, and would refuse the
/// window that comes next.
static Display* connectToServer() {
    static Display* const display = XOpenDisplay(nullptr);
    return display;
}

// Full screen. Irrlicht's own is a window that no window manager knows: it keeps its size when the screen is
// turned, and takes all keys. So where there is one, an ordinary window asks it for the screen.

static bool fillsScreen = false;

template <class Condition>
static bool waitFor(double mostSecs, Condition isMet) {
    for (const double start = getSecs(); !isMet(); delay(10))
        if (getSecs() - start > mostSecs) return false;
    return true;
}

static core::dimension2du getDesktopSize(Display* display) {
    XWindowAttributes desktop;
    XGetWindowAttributes(display, DefaultRootWindow(display), &desktop);
    return {static_cast<u32>(desktop.width), static_cast<u32>(desktop.height)};
}

static void requestState(video::IVideoDriver& driver, const char* state, bool isWanted) {
    Display* const display = displayOf(driver);
    XEvent event{};
    event.xclient.type = ClientMessage;
    event.xclient.window = windowOf(driver);
    event.xclient.message_type = XInternAtom(display, "_NET_WM_STATE", False);
    event.xclient.format = 32;
    event.xclient.data.l[0] = isWanted;
    event.xclient.data.l[1] = static_cast<long>(XInternAtom(display, state, False));
    XSendEvent(display, DefaultRootWindow(display), False, SubstructureRedirectMask | SubstructureNotifyMask,
               &event);
    XFlush(display);
}

/// Has the window manager place the window anew.
static void refillScreen(video::IVideoDriver& driver) {
    for (const bool isWanted : {false, true}) requestState(driver, "_NET_WM_STATE_FULLSCREEN", isWanted);
}

/// Waits for the size, so that everything is built for that.
static void fillScreen(IrrlichtDevice& device) {
    video::IVideoDriver& driver = *device.getVideoDriver();
    Display* const display = displayOf(driver);
    XWarpPointer(display, None, windowOf(driver), 0, 0, 0, 0, 0, 0);  // off the instruments
    requestState(driver, "_NET_WM_STATE_FULLSCREEN", true);
    requestState(driver, "_NET_WM_STATE_ABOVE", true);  // else other programs' notices lie over them
    // Some now have their task bar over the window. Asked in the other order, others give it no focus back.
    refillScreen(driver);
    waitFor(0.5, [&] { return device.run(), driver.getScreenSize() == getDesktopSize(display); });
}

/// Some window managers leave a full-screen window as it is when the screen is turned.
void engine::keepFullScreen(video::IVideoDriver& driver) {
    static double nextSecs = 0;
    static core::dimension2du desktop, window;
    if (!fillsScreen || getSecs() < nextSecs) return;
    nextSecs = getSecs() + 1;
    const core::dimension2du newDesktop = getDesktopSize(displayOf(driver)),
                             newWindow = driver.getScreenSize();
    if (desktop.Width && newDesktop != desktop && newWindow == window) refillScreen(driver);
    desktop = newDesktop;
    window = newWindow;
}

/// Whether the processor draws, as far as Mesa tells before there is a window.
static bool isSoftwareRendering() {
    Display* const display = connectToServer();
    const char* const extensions =
        display ? glXQueryExtensionsString(display, DefaultScreen(display)) : nullptr;
    if (!extensions || !std::strstr(extensions, "GLX_MESA_query_renderer")) return false;
    const auto query = reinterpret_cast<PFNGLXQUERYRENDERERSTRINGMESAPROC>(
        glXGetProcAddress(reinterpret_cast<const GLubyte*>("glXQueryRendererStringMESA")));
    const char* const name = query(display, DefaultScreen(display), 0, GLX_RENDERER_DEVICE_ID_MESA);
    return name && (std::strstr(name, "llvmpipe") || std::strstr(name, "softpipe"));
}

IrrlichtDevice* engine::openDevice(core::dimension2du size, bool fullscreen, u8 antiAlias) {
    // For any other size X would end the process.
    const auto isPossible = [](u32 pixels) { return pixels > 0 && pixels <= 32767; };
    if (!isPossible(size.Width) || !isPossible(size.Height)) return nullptr;

    // Otherwise software rendering grows and shrinks the heap at every draw.
    mallopt(M_TOP_PAD, 64 << 20);

    // X tells no letters but Latin-1 otherwise. Numbers keep their decimal point.
    std::setlocale(LC_CTYPE, "C.UTF-8");

    // Both would cost a processor more than all else together.
    const bool isSoftware = isSoftwareRendering();

    SIrrlichtCreationParameters parameters;
    parameters.DriverType = video::EDT_OPENGL;
    parameters.WindowSize = size;
    parameters.Bits = 32;
    parameters.ZBufferBits = 24;
    // At a login it may just be starting.
    fillsScreen =
        fullscreen && connectToServer() && waitFor(1, [] { return hasWindowManager(connectToServer()); });
    parameters.Fullscreen = fullscreen && !fillsScreen;
    parameters.Stencilbuffer = false;
    parameters.AntiAlias = isSoftware ? 0 : antiAlias;
    parameters.LoggingLevel = ELL_DEBUG;
    IrrlichtDevice* device = createDeviceEx(parameters);
    if (!device) return nullptr;

    video::IVideoDriver& driver = *device->getVideoDriver();
    maxAnisotropy = isSoftware ? 1 : 16;
    addBlending(driver);
    guardImageLoaders(*device);
    focusWithoutWindowManager(driver);
    if (fillsScreen) fillScreen(*device);
    return device;
}

core::dimension2du engine::desktopSize() {
    Display* const display = connectToServer();
    if (!display) return {0, 0};

    core::dimension2du size(0, 0);
    if (IrrlichtDevice* device = createDevice(video::EDT_NULL)) {
        size = device->getVideoModeList()->getDesktopResolution();
        device->drop();
    }
    if (size.Width && size.Height) return size;
    const int screen = DefaultScreen(display);
    return {static_cast<u32>(DisplayWidth(display, screen)),
            static_cast<u32>(DisplayHeight(display, screen))};
}

void engine::keepScreenLit(video::IVideoDriver& driver) {
    constexpr double periodSecs = 30;  // screen savers wait for a minute or more
    static double litUntilSecs = 0;
    const double now = litSecs();
    if (now < litUntilSecs) return;
    if (Display* const display = displayOf(driver)) XResetScreenSaver(display);
    litUntilSecs = now + periodSecs;
}

video::IImage* engine::captureWindow(video::IVideoDriver& driver) {
    const core::dimension2du size = driver.getScreenSize();
    Display* display = displayOf(driver);
    // X refuses when a part of the window is off the screen; its usual handler would end the process.
    const auto usualHandler = XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
    XImage* picture = XGetImage(display, windowOf(driver), 0, 0, size.Width, size.Height, AllPlanes, ZPixmap);
    XSetErrorHandler(usualHandler);
    if (!picture) return nullptr;

    video::IImage* image = driver.createImage(video::ECF_R8G8B8, size);
    auto* row = static_cast<u8*>(image->lock());
    const auto channel = [](unsigned long pixel, unsigned long mask) {
        return static_cast<u8>((pixel & mask) * 255 / mask);
    };
    for (u32 y = 0; y < size.Height; ++y, row += image->getPitch()) {
        u8* out = row;
        for (u32 x = 0; x < size.Width; ++x) {
            const unsigned long pixel = XGetPixel(picture, static_cast<int>(x), static_cast<int>(y));
            *out++ = channel(pixel, picture->red_mask);
            *out++ = channel(pixel, picture->green_mask);
            *out++ = channel(pixel, picture->blue_mask);
        }
    }
    image->unlock();
    XDestroyImage(picture);
    return image;
}
