/*
 * Starts the real program as a child process on a test X server and watches it from outside: by
 * its windows, exit code, output and files. `Program` gives it a home, starts it and ends it at
 * the latest when it goes out of scope. The functions below it find the window and send it events
 * as another X client. What the program does takes time, so the tests poll with a deadline and
 * don't act on a state before they have seen it.
 */
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <functional>

#include "Receiver.h"
#include "devices/gdl90/GDL90SensorFactory.h"
#include "foundation/clock.h"
#include "foundation/threads/processes.h"
#include "net/sockets/IPv4UDPSocket.h"
#include "sensors/core/sensorSettings.h"
#include "support/ProgramHome.h"
#include "support/TestWindow.h"
#include "support/ports.h"

#include <X11/Xatom.h>  // these last, for their macros
#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace {

/// The program itself, started from a home of its own, or from that of another one.
class Program {
public:
    Program(
        std::vector<std::string> arguments, const std::string& display,
        const std::function<void(const ProgramHome&)>& prepare = [](const ProgramHome&) {},
        const std::string& otherProgram = "") {
        // Runs before the fork, so the files are there when the program starts.
        prepare(home);
        arguments.insert(arguments.begin(), otherProgram.empty() ? home.program : otherProgram);
        // The parent returns at once. The child must not get past this constructor, or it would
        // run the tests a second time; it ends in `execv` or `_exit`.
        process_ = fork();
        if (process_ != 0) return;
        std::vector<char*> words;
        // The words point into `arguments`, which has to live until `execv`. That call also wants
        // a null pointer at the end.
        for (std::string& argument : arguments) words.push_back(argument.data());
        words.push_back(nullptr);
        // The output goes to the home of this object, even when the executable is that of another
        // one. So two programs in the same home can be told apart.
        const bool redirected =
            freopen(home.path("out").c_str(), "w", stdout) && freopen(home.path("err").c_str(), "w", stderr);
        // Mesa's unloaded driver would count as a leak.
        setenv("ASAN_OPTIONS", "detect_leaks=0", 1);
        setenv("DISPLAY", display.c_str(), 1);
        if (redirected) execv(words[0], words.data());
        // Unlike `exit`, this runs none of the exit handlers that the child has inherited from the
        // tests. 127 is what a shell reports for a command it can't start.
        _exit(127);
    }
    ~Program() {
        // 0 means that `wait()` has already collected the process. `kill` with 0 would hit the
        // whole process group of the tests.
        if (process_ == 0) return;
        kill(process_, SIGKILL);
        // Collects the killed process, which would otherwise remain as a zombie.
        waitpid(process_, nullptr, 0);
    }
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    void send(int signal) const { kill(process_, signal); }

    /// The exit code, or -1 when the program crashed or goes on.
    int wait() {
        for (int tries = 0; tries < 3000; ++tries, delay(10)) {
            int status = 0;
            // With WNOHANG, 0 means that it still runs. After 3000 rounds of 10 ms, about 30
            // seconds, `process_` keeps its value, so the destructor ends the program.
            if (waitpid(process_, &status, WNOHANG) == 0) continue;
            process_ = 0;
            return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
        }
        return -1;
    }

    const ProgramHome home;

private:
    pid_t process_ = 0;
};

}  // namespace

/// The only window of that name beside the tests' own one, once it is there; 0 after half a minute.
static Window findWindow(Display* display, const std::string& name) {
    for (int tries = 0; tries < 3000; ++tries, delay(10)) {
        Window root = 0, parent = 0, *windows = nullptr, found = 0;
        unsigned count = 0;
        // Lists the direct children of the root. A window manager may put a frame in between, so
        // the test that has one looks for the focus instead.
        XQueryTree(display, DefaultRootWindow(display), &root, &parent, &windows, &count);
        for (unsigned i = 0; i < count; ++i) {
            char* title = nullptr;
            if (XFetchName(display, windows[i], &title) && std::string(title).starts_with(name))
                found = windows[i];
            if (title) XFree(title);
        }
        if (windows) XFree(windows);
        if (found) return found;
    }
    return 0;
}

/// As the user does.
static void closeWindow(Display* display, Window window) {
    XEvent event{};
    event.xclient.type = ClientMessage;
    event.xclient.window = window;
    // Asks the program to close, as a window manager does for the close button; the decision stays
    // with the program. With an empty event mask the message goes to the client that made the
    // window.
    event.xclient.message_type = XInternAtom(display, "WM_PROTOCOLS", False);
    event.xclient.format = 32;
    event.xclient.data.l[0] = static_cast<long>(XInternAtom(display, "WM_DELETE_WINDOW", False));
    XSendEvent(display, window, False, NoEventMask, &event);
    // Sends out what Xlib still holds in its buffer; otherwise the request could wait there while
    // the test polls.
    XSync(display, False);
}

// Sends press and release straight to the window, so it doesn't need the focus. The server's
// keyboard map turns the name into a key code.
static void pressKey(Display* display, Window window, const char* name) {
    for (const int type : {KeyPress, KeyRelease}) {
        XEvent event{};
        event.xkey.type = type;
        event.xkey.display = display;
        event.xkey.window = window;
        event.xkey.keycode = XKeysymToKeycode(display, XStringToKeysym(name));
        XSendEvent(display, window, False, NoEventMask, &event);
    }
    XSync(display, False);
}

/// False after a minute.
static bool pollUntil(const std::function<bool()>& condition) {
    for (int tries = 0; tries < 3000; ++tries, delay(20))
        if (condition()) return true;
    return false;
}

// Sets up a second sensor, index 1, that listens on this port, and makes it the source of the
// types it can deliver. Has to be called before the program starts, from `prepare`.
static void listenToReceiver(const ProgramHome& home, int port) {
    IniFile settings(home.path("data/config.ini"));
    setSensorCount(settings, 2);
    setFactory(settings, 1, 6, GDL90SensorFactory::name);
    settings.set(getSensorSection(1), "port", std::to_string(port));
    for (const ISensorData::Type type : GDL90Sensor::getTypes()) setSource(settings, type, 1);
    EXPECT_TRUE(settings.save(home.path("data/config.ini")));
}

TEST(Program, RunsUntilItsWindowIsClosed) {
    TestWindow server;  // for its X server
    Display* display = XOpenDisplay(nullptr);
    Program program({}, DisplayString(display));
    const Window window = findWindow(display, "Aurilon [");  // the frame rate appears with the first frames
    ASSERT_TRUE(window) << readBytes(program.home.path("out"));
    XWindowAttributes place;
    XGetWindowAttributes(display, window, &place);
    // 90% of the 2560 pixels of the screen, and 9/16 of that: 2304 and 1296.
    EXPECT_EQ(place.width, 2304) << "leaves some of the desktop free";
    EXPECT_EQ(place.height, 1296);
    closeWindow(display, window);
    EXPECT_EQ(program.wait(), 0) << readBytes(program.home.path("err"));
    XCloseDisplay(display);
}

/// Whether the program has the focus, in a window that fills the screen and that a window manager knows.
static bool hasScreen(Display* display) {
    Window focused = None, child = None;
    int next = 0, x = 0, y = 0;
    XGetInputFocus(display, &focused, &next);
    char* title = nullptr;
    // None and PointerRoot, 0 and 1, stand for no window at all and must not be asked for a name.
    if (focused <= PointerRoot || !XFetchName(display, focused, &title)) return false;
    const bool isProgram = std::string(title).starts_with("Aurilon [");
    XFree(title);

    // A window manager puts this property on the windows it looks after. Without properties the
    // list is null and the count 0, so the search finds nothing.
    const Atom managed = XInternAtom(display, "WM_STATE", False);
    int count = 0;
    Atom* const properties = XListProperties(display, focused, &count);
    const bool isManaged = std::find(properties, properties + count, managed) != properties + count;
    if (properties) XFree(properties);

    XWindowAttributes place;
    XGetWindowAttributes(display, focused, &place);
    // The place in the attributes is relative to the parent, which may be a frame. This turns it
    // into a place on the screen.
    XTranslateCoordinates(display, focused, place.root, 0, 0, &x, &y, &child);
    return isProgram && isManaged && x == 0 && y == 0 && place.width == 2560 && place.height == 1600;
}

TEST(Program, FillsTheScreenOfAWindowManager) {
    TestWindow server;
    Display* display = XOpenDisplay(nullptr);
    // The window manager must run before the program, which is to find it there.
    ASSERT_EQ(startProgram("openbox", {}), 0);
    Program program({}, DisplayString(display), [](const ProgramHome& home) {
        writeBytes(home.path("desktopConfig.ini"), "fullscreen = yes\n");
    });
    EXPECT_TRUE(pollUntil([display] { return hasScreen(display); }));
    program.send(SIGTERM);
    EXPECT_EQ(program.wait(), 0) << readBytes(program.home.path("err"));
    EXPECT_EQ(startProgram("openbox", {"--exit"}), 0);
    XCloseDisplay(display);
}

TEST(Program, FillsABareScreenThatIsTurned) {
    TestWindow server;
    Display* display = XOpenDisplay(nullptr);
    // The property on the root window names a window that no manager owns. Taking the property
    // alone as proof, the program would leave its size to a manager that isn't there.
    const Window ended = 1;  // a window manager, whose note is still there
    XChangeProperty(display, DefaultRootWindow(display),
                    XInternAtom(display, "_NET_SUPPORTING_WM_CHECK", False), XA_WINDOW, 32, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(&ended), 1);
    Program program({}, DisplayString(display), [](const ProgramHome& home) {
        writeBytes(home.path("desktopConfig.ini"), "fullscreen = yes\n");
    });
    const Window window = findWindow(display, "Aurilon [");
    ASSERT_TRUE(window);
    const auto hasSize = [&](int width, int height) {
        XWindowAttributes place;
        XGetWindowAttributes(display, window, &place);
        return place.width == width && place.height == height;
    };
    EXPECT_TRUE(hasSize(2560, 1600));
    // Adds a mode of 1200 by 1600 to the output and switches to it. The steps are joined by &&, so
    // a result of 0 means that all of them worked.
    const std::string turnScreen =
        "xrandr --newmode turned 25 1200 1208 1216 1232 1600 1602 1604 1608 &&"
        "xrandr --addmode screen turned && xrandr --output screen --mode turned";
    ASSERT_EQ(startProgram("sh", {"-c", turnScreen}), 0);
    // The window has to follow the screen to its new size by itself.
    EXPECT_TRUE(pollUntil([&] { return hasSize(1200, 1600); }));

    // Takes the window away without asking the program, which must then end with an error.
    XDestroyWindow(display, window);
    XSync(display, False);
    EXPECT_EQ(program.wait(), 1) << "it must not fly on unseen";
    XCloseDisplay(display);
}

TEST(Program, EndsInOrderWhenTheComputerShutsDown) {
    TestWindow server;
    Display* display = XOpenDisplay(nullptr);
    Program program({"800", "480"}, DisplayString(display));
    ASSERT_TRUE(findWindow(display, "Aurilon ["));
    program.send(SIGHUP);
    EXPECT_EQ(program.wait(), 0) << readBytes(program.home.path("err"));
    XCloseDisplay(display);
}

/// Of the last button of the menu, or of the window that covers it.
static unsigned long getCornerColour(Display* display, Window window) {
    // Reads one pixel, 5 away from the right and the lower edge of a window of 800 by 480. Its
    // colour tells whether another page has come up.
    XImage* const picture = XGetImage(display, window, 795, 475, 1, 1, AllPlanes, ZPixmap);
    const unsigned long colour = picture ? XGetPixel(picture, 0, 0) : 0;
    if (picture) XDestroyImage(picture);
    return colour;
}

TEST(Program, KeepsTheFlightWhenItEndsInsideADialog) {
    TestWindow server;
    Display* display = XOpenDisplay(nullptr);
    // First SIGTERM ends the program, with exit code 0. Then its connection to the X server is
    // cut, which gives 1. The flight must be in the logbook either way.
    for (const bool isDesktopFirst : {false, true}) {
        const int port = findFreePort();
        Program program({"800", "480"}, DisplayString(display),
                        [port](const ProgramHome& home) { listenToReceiver(home, port); });
        const Window window = findWindow(display, "Aurilon [");
        ASSERT_TRUE(window);

        const auto readLogbook = [&program] { return readBytes(program.home.path("data/logbook.csv")); };
        Receiver receiver(port);
        ASSERT_TRUE(pollUntil([&] {
            // A quarter of a second of flight goes with each poll, and polls are about 20 ms
            // apart, so the take-off comes sooner than in real time.
            for (int tick = 0; tick < Receiver::ticksPerSecond / 4; ++tick) receiver.fly();
            receiver.report();
            return readLogbook().find("\"Default\"") != std::string::npos;
        })) << "the take-off is stored";
        const std::string oneLanding = ",\"1\",";
        // The landing must not be there yet, or finding it in the end would prove nothing.
        EXPECT_EQ(readLogbook().find(oneLanding), std::string::npos);

        for (const char* key : {"Escape", "F7"}) {  // from the packages to the menu and on to the sensors
            // The next key may go out only when the page has changed, as it is meant for the new
            // one.
            const unsigned long before = getCornerColour(display, window);
            pressKey(display, window, key);
            ASSERT_TRUE(pollUntil([&] { return getCornerColour(display, window) != before; })) << key;
        }
        if (isDesktopFirst)
            XKillClient(display, window);
        else
            program.send(SIGTERM);
        XSync(display, False);
        EXPECT_EQ(program.wait(), isDesktopFirst) << readBytes(program.home.path("err"));
        EXPECT_NE(readLogbook().find(oneLanding), std::string::npos) << readLogbook();
    }
    XCloseDisplay(display);
}

// The second program runs the executable in the home of the first, so both want the same files. It
// must wait and say so, and take over once the first is gone.
TEST(Program, RunsOnceInAHome) {
    TestWindow server;
    Display* display = XOpenDisplay(nullptr);
    auto first = std::make_unique<Program>(std::vector<std::string>{"800", "480"}, DisplayString(display));
    const Window window = findWindow(display, "Aurilon [");
    ASSERT_TRUE(window);
    const std::string list = first->home.path("data/remList.txt");
    // Written after the first program has started. While the file exists, no later one has got to
    // the work of its start.
    writeBytes(list, "");

    const auto startAnother = [&] {
        return std::make_unique<Program>(
            std::vector<std::string>{"640", "360"}, DisplayString(display), [](const ProgramHome&) {},
            first->home.program);
    };
    const auto isTold = [](const Program& program) {
        return readBytes(program.home.path("err")).find("Aurilon already runs in") != std::string::npos;
    };
    auto second = startAnother();
    ASSERT_TRUE(pollUntil([&] { return isTold(*second); }));
    second->send(SIGTERM);
    EXPECT_EQ(second->wait(), 0);
    EXPECT_TRUE(std::filesystem::exists(list)) << "which a start works off";

    second = startAnother();
    ASSERT_TRUE(pollUntil([&] { return isTold(*second); }));
    // The first can't tidy up after SIGKILL, so the home must become free without its help. Death
    // by a signal makes `wait()` return -1.
    first->send(SIGKILL);
    EXPECT_EQ(first->wait(), -1);
    EXPECT_TRUE(pollUntil([&] { return !std::filesystem::exists(list); })) << "the home is free";
    // The first is dead by now, so this is the window of the second.
    EXPECT_TRUE(findWindow(display, "Aurilon ["));
    second->send(SIGTERM);
    EXPECT_EQ(second->wait(), 0) << readBytes(second->home.path("err"));
    XCloseDisplay(display);
}

TEST(Program, SaysThatThereIsNoDisplay) {
    // DISPLAY is empty here. The error must be a single line, which counting the line breaks
    // shows.
    Program program({"800", "480"}, "");
    EXPECT_EQ(program.wait(), 1);
    const std::string message = readBytes(program.home.path("err"));
    EXPECT_EQ(std::count(message.begin(), message.end(), '\n'), 1) << message;
    EXPECT_TRUE(message.ends_with("needs a display with OpenGL.\n")) << message;
}

TEST(Program, ExplainsItsArguments) {
    // One number is not enough for a size. The usage appears although there is no display, so the
    // arguments are looked at first, and explaining them counts as success.
    Program program({"800"}, "");
    EXPECT_EQ(program.wait(), 0);
    const std::string name = program.home.program;
    EXPECT_EQ(readBytes(program.home.path("out")),
              "Usage: " + name + " without parameters or " + name +
                  " <resolution width> <resolution height> [<fullscreen 0|1 (optional)>]\n");
}
