/*
 * Lends one device on a private Xvfb server to one test window after another. The first window
 * starts the server and opens the device, later ones find both ready, and Google Test calls
 * TearDown after the last test. Since the device outlives each window, the constructor sets the
 * size anew and the destructor clears what the test has left.
 */
#include "support/TestWindow.h"

#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <vector>

#include "foundation/clock.h"
#include "shell/EventReceiver.h"
#include "support/resizeWindow.h"

#include <GL/gl.h>
#include <X11/Xlib.h>  // last: it defines None, Bool and others as macros

using namespace irr;

#if defined(__SANITIZE_THREAD__)
// Otherwise the threads of Mesa's software renderer are reported.
extern "C" const char* __tsan_default_options() { return "ignore_noninstrumented_modules=1"; }
#endif

namespace {

/// The X server and the device, from the first window of a test until all tests have run.
class SharedDevice : public testing::Environment {
public:
    // Starts nothing before the first call, so tests without a window need no X server. The server
    // comes first because it sets DISPLAY, which the device needs to connect.
    IrrlichtDevice& get() {
        if (!device_) {
            startServer();
            device_ = engine::openDevice({800, 480}, false, 0);
            if (!device_) fail("The X server for tests has no OpenGL.");
        }
        return *device_;
    }

    void TearDown() override {
        if (device_) {
            device_->closeDevice();
            // closeDevice() only asks for the end; run() lets the device act on it before drop()
            // gives up the reference.
            device_->run();
            device_->drop();
            device_ = nullptr;
        }
        // The server may overlook a signal as it falls asleep, and then sleeps on for ten minutes.
        while (server_ > 0 && waitpid(server_, nullptr, WNOHANG) == 0) {
            // waitpid returns 0 as long as the server lives, so the signal is repeated until the
            // process has gone and has been reaped.
            kill(server_, SIGTERM);
            delay(5);
        }
        server_ = 0;
    }

private:
    [[noreturn]] static void fail(const char* why) {
        std::fprintf(stderr, "%s\n", why);
        std::_Exit(1);
    }

    void startServer() {
        int number[2];
        if (pipe(number) != 0) fail("No pipe to the X server for tests.");
        const std::string numberTo = std::to_string(number[1]);
        const pid_t tests = getpid();
        server_ = fork();
        if (server_ == 0) {
            // Has the kernel end the server when the tests die without reaching TearDown. The
            // setting survives execlp.
            prctl(PR_SET_PDEATHSIG, SIGTERM);
            if (getppid() != tests) _exit(1);  // died before the line above
            close(number[0]);
            execlp("Xvfb", "Xvfb", "-displayfd", numberTo.c_str(), "-screen", "0", "2560x1600x24",
                   "-nolisten", "tcp", "-noreset", nullptr);
            _exit(1);
        }
        // With this end still open here, read() below would wait forever if Xvfb died without
        // writing.
        close(number[1]);
        std::string display = ":";
        // Xvfb writes the number of the display it has chosen and a line break: "7\n" becomes
        // ":7". If it ends without a number, only the colon is left.
        for (char digit; read(number[0], &digit, 1) == 1 && digit != '\n';) display += digit;
        close(number[0]);
        if (display.size() == 1) fail("Xvfb did not start.");
        setenv("DISPLAY", display.c_str(), 1);
    }

    IrrlichtDevice* device_ = nullptr;
    pid_t server_ = 0;
};

}  // namespace

// Registered while statics are initialised, hence before RUN_ALL_TESTS. Google Test owns the
// object and deletes it.
static auto& shared = static_cast<SharedDevice&>(*testing::AddGlobalTestEnvironment(new SharedDevice));

TestWindow::TestWindow(core::dimension2du size)
    : device(shared.get()), driver(*device.getVideoDriver()), gui(*device.getGUIEnvironment()) {
    EventReceiver::doubleTapSecs = 0;
    resize(size);
    gui.drawAll();  // takes the new size over
}

TestWindow::~TestWindow() {
    device.setEventReceiver(nullptr);
    gui.clear();
    device.getSceneManager()->clear();
}

void TestWindow::resize(core::dimension2du size) {
    if (!resizeWindow(device, size)) ADD_FAILURE() << "The window did not take its new size.";
}

void TestWindow::click(core::position2di place) {
    const video::SExposedVideoData& window = driver.getExposedVideoData();
    auto* x = static_cast<Display*>(window.OpenGLLinux.X11Display);
    XEvent event{};
    event.xbutton.button = Button1;
    event.xbutton.x = place.X;
    event.xbutton.y = place.Y;
    for (const int type : {ButtonPress, ButtonRelease}) {
        event.type = type;
        // With an empty event mask, X sends the event to the client that created the window, which
        // is this process.
        XSendEvent(x, window.OpenGLLinux.X11Window, 0, NoEventMask, &event);
    }
    XSync(x, 0);
}

void TestWindow::save(const std::string& path) {
    const core::dimension2du size = driver.getScreenSize();
    std::vector<u8> rows(size_t{size.Width} * size.Height * 4);
    glReadPixels(0, 0, static_cast<s32>(size.Width), static_cast<s32>(size.Height), GL_BGRA, GL_UNSIGNED_BYTE,
                 rows.data());
    video::IImage* image = driver.createImage(video::ECF_A8R8G8B8, size);
    for (u32 y = 0; y < size.Height; ++y) {
        // OpenGL delivers the bottom row first and the image wants the top one first: at a height
        // of 480, y = 0 takes row 479.
        const u8* row = rows.data() + size_t{size.Height - 1 - y} * size.Width * 4;
        std::copy_n(row, size.Width * 4, static_cast<u8*>(image->lock()) + size_t{y} * image->getPitch());
    }
    image->unlock();
    EXPECT_TRUE(driver.writeImageToFile(image, path.c_str()));
    image->drop();
}

testing::AssertionResult isNear(video::SColor actual, video::SColor expected) {
    // Subtracts the smaller from the larger, as the values are unsigned and 0 - 1 would wrap
    // around. Alpha isn't compared.
    const auto near = [](u32 a, u32 b) { return std::max(a, b) - std::min(a, b) <= 1; };
    if (near(actual.getRed(), expected.getRed()) && near(actual.getGreen(), expected.getGreen()) &&
        near(actual.getBlue(), expected.getBlue()))
        return testing::AssertionSuccess();
    const auto text = [](video::SColor colour) {
        return std::to_string(colour.getRed()) + " " + std::to_string(colour.getGreen()) + " " +
               std::to_string(colour.getBlue());
    };
    return testing::AssertionFailure() << text(actual) << " instead of " << text(expected);
}
