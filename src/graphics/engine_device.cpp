#include <malloc.h>

#include <mutex>

#include "graphics/engine.h"
#include "graphics/engine_materials.h"

#include <X11/Xlib.h>  // these two last, for their macros
#include <X11/Xutil.h>

using namespace irr;

namespace {

/// Irrlicht's JPEG loader keeps the file's name in a static string, so only one thread may be in it.
class OneAtATime : public video::IImageLoader {
public:
    explicit OneAtATime(video::IImageLoader& loader) : loader_(loader) {}

    bool isALoadableFileExtension(const io::path& name) const override {
        return loader_.isALoadableFileExtension(name);
    }
    bool isALoadableFileFormat(io::IReadFile* file) const override {
        return loader_.isALoadableFileFormat(file);
    }
    video::IImage* loadImage(io::IReadFile* file) const override {
        const std::lock_guard lock(mutex_);
        return loader_.loadImage(file);
    }

private:
    video::IImageLoader& loader_;
    mutable std::mutex mutex_;
};

}  // namespace

static void guardJpegLoader(video::IVideoDriver& driver) {
    for (u32 i = 0; i < driver.getImageLoaderCount(); ++i) {
        video::IImageLoader& loader = *driver.getImageLoader(i);
        if (!loader.isALoadableFileExtension("x.jpg")) continue;
        auto* guarded = new OneAtATime(loader);
        driver.addExternalImageLoader(guarded);  // asked before the older ones
        guarded->drop();
        return;
    }
}

static Display* displayOf(video::IVideoDriver& driver) {
    return static_cast<Display*>(driver.getExposedVideoData().OpenGLLinux.X11Display);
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

/// Without a window manager nobody else gives a window the keyboard, and Irrlicht calls it inactive.
static void focusWithoutWindowManager(video::IVideoDriver& driver) {
    Display* display = displayOf(driver);
    if (hasWindowManager(display)) return;
    XSetInputFocus(display, driver.getExposedVideoData().OpenGLLinux.X11Window, RevertToParent, CurrentTime);
    XSync(display, False);
}

IrrlichtDevice* engine::openDevice(core::dimension2du size, bool fullscreen, u8 antiAlias) {
    // For any other size X would end the process.
    const auto isPossible = [](u32 pixels) { return pixels > 0 && pixels <= 32767; };
    if (!isPossible(size.Width) || !isPossible(size.Height)) return nullptr;

    // Otherwise software rendering grows and shrinks the heap at every draw.
    mallopt(M_TOP_PAD, 64 << 20);

    SIrrlichtCreationParameters parameters;
    parameters.DriverType = video::EDT_OPENGL;
    parameters.WindowSize = size;
    parameters.Bits = 32;
    parameters.ZBufferBits = 24;
    parameters.Fullscreen = fullscreen;
    parameters.Stencilbuffer = false;
    parameters.AntiAlias = antiAlias;
    parameters.LoggingLevel = ELL_DEBUG;
    IrrlichtDevice* device = createDeviceEx(parameters);
    if (!device) return nullptr;

    video::IVideoDriver& driver = *device->getVideoDriver();
    addBlending(driver);
    guardJpegLoader(driver);
    focusWithoutWindowManager(driver);
    return device;
}

core::dimension2du engine::desktopSize() {
    // Stays open until the program ends: a server that loses its last client begins anew, and would refuse
    // the window that comes next.
    static Display* const display = XOpenDisplay(nullptr);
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

video::IImage* engine::captureWindow(video::IVideoDriver& driver) {
    const core::dimension2du size = driver.getScreenSize();
    Display* display = displayOf(driver);
    // X refuses when a part of the window is off the screen; its usual handler would end the process.
    const auto usualHandler = XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
    XImage* picture = XGetImage(display, driver.getExposedVideoData().OpenGLLinux.X11Window, 0, 0, size.Width,
                                size.Height, AllPlanes, ZPixmap);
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
