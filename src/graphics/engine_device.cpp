#include <malloc.h>

#include <clocale>
#include <cstring>

#include "foundation/clock.h"
#include "graphics/engine.h"
#include "graphics/engine_images.h"
#include "graphics/engine_materials.h"

#include "graphics/engine_window.h"  // these last, for their macros

#include <GL/glx.h>
#include <X11/Xutil.h>

using namespace irr;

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
    if (fullscreen) {
        awaitWindowManager();
        size = desktopSize();
    }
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
    parameters.Stencilbuffer = false;
    parameters.AntiAlias = isSoftware ? 0 : antiAlias;
    parameters.LoggingLevel = ELL_DEBUG;
    IrrlichtDevice* device = createDeviceEx(parameters);
    if (!device) return nullptr;

    video::IVideoDriver& driver = *device->getVideoDriver();
    maxAnisotropy = isSoftware ? 1 : 16;
    addBlending(driver);
    guardImageLoaders(*device);
    introduceWindow(*device, fullscreen);
    return device;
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
    XImage* picture = XGetImage(display, windowOf(driver), 0, 0, size.Width, size.Height, AllPlanes, ZPixmap);
    if (!picture) return nullptr;  // a part of the window is off the screen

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
