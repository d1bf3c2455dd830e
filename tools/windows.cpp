// Opens every window of the program at the sizes and in the skins that its users have, and takes a picture of
// each: build/dev/windows <folder> [<part of a window's name> [<font size>]]. The folder then has a sheet
// with all of them for each size and skin, and the single pictures.

#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <iostream>
#include <list>
#include <set>
#include <span>
#include <thread>

#include "Receiver.h"
#include "foundation/clock.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "panels/PanelManager.h"
#include "shell/system/defaultSettings.h"
#include "support/InstalledProgram.h"
#include "support/ports.h"
#include "support/prepareHome.h"
#include "updates/UpdateManager.h"

#include <X11/Xlib.h>  // last, for its macros
#include <X11/Xutil.h>

using namespace irr;
namespace fs = std::filesystem;

namespace {

// Only points to its texts, which are literals or arguments of the program and so live long
// enough.
struct Look {
    core::dimension2du size;
    const char* skin;
    const char* fontSize;

    // Names the folder of the pictures, such as 480x272-Dark. The font size isn't in it, so a run
    // with another one replaces the pictures.
    std::string getName() const {
        return std::to_string(size.Width) + "x" + std::to_string(size.Height) + "-" + skin;
    }
};

// Four sizes in two skins make eight looks. One of the sizes stands upright.
std::vector<Look> listLooks(const char* fontSize) {
    std::vector<Look> all;
    for (const core::dimension2du size : {core::dimension2du(480, 272), core::dimension2du(800, 480),
                                          core::dimension2du(480, 800), core::dimension2du(1280, 720)})
        for (const char* skin : {"Dark", "Light"}) all.push_back({size, skin, fontSize});
    return all;
}

/// A window, and what one taps to get there from the first page: captions and rows. "/caption" is at the end
/// of a strip that scrolls, "@x y" a place in shares of the screen, and "=text" is typed.
struct Way {
    // Prepared is a copy of the prepared home with a few settings changed, WithoutSettings begins
    // with the standard configuration, and Empty has no data folder at all.
    enum Home { Prepared, WithoutSettings, Empty };
    const char* name;
    std::vector<const char*> taps;
    Home home = Prepared;  // the other ones can't be used for a second window
};

// Shares of the panel area, so one pair of numbers suits every size of the screen.
constexpr char map[] = "@0.8 0.8", view[] = "@0.2 0.2";  // of the first page, which stands upright as well

// The ways that don't begin with a prepared home must stay in front, because main() splits the
// list at the first prepared one. A name is also the name of a file, so it must be unique and
// can't have a slash. The captions in the taps must match those that the program shows.
const std::vector<Way> ways = {
    {"First start", {}, Way::Empty},
    {"First start, sensors", {}, Way::WithoutSettings},
    {"First start, custom", {"/Custom"}, Way::WithoutSettings},
    {"First start, question", {"/Custom", "OK"}, Way::WithoutSettings},
    {"First start, second question", {"/Custom", "OK", "VFR"}, Way::WithoutSettings},
    {"First start, welcome", {"/Custom", "OK", "VFR", "Dark"}, Way::WithoutSettings},
    {"First start, packages", {"/Custom", "OK", "VFR", "Dark", "OK"}, Way::WithoutSettings},

    // The pages
    {"View and map", {}},
    {"Map and side view", {">"}},
    {"View", {">", ">"}},
    {"Map", {">", ">", ">"}},
    {"View, map and side view", {">", ">", ">", ">"}},
    {"Instruments", {">", ">", ">", ">", ">"}},
    {"Glider page", {">", ">", ">", ">", ">", ">"}},
    {"Checklist", {"<", "<"}},
    {"Checklist editor", {"<", "<", "New"}},
    {"Details", {"<"}},
    {"Details of the weather", {"<", "Weather"}},
    {"Buttons of the map", {map}},
    {"Map options", {map, "Options"}},
    {"Creation", {map, "Create"}},
    {"Info", {map, "Info"}},
    {"Help of the map", {map, "Help"}},
    {"Buttons of the view", {view}},
    {"View options", {view, "Options"}},

    // The menu
    {"Plan, empty", {"Plan"}},
    {"Go to", {"Go to"}},
    {"Go to, found", {"Go to", "=XSM"}},
    {"Direct", {"Go to", "=XSM", "Sample Field", "Direct", "Next"}},
    {"Approach", {"Go to", "=XSM", "Sample Field", "RWY 06 Approach", "Next"}},
    {"Holding", {"Go to", "=FIKTO", "Holding", "Next"}},
    {"Intercept", {"Go to", "=FIKTO", "Intercept Airway/Radial", "Next"}},
    {"Saved plans", {"Plan", "Saved plans"}},
    {"Plan", {"Plan", "Saved plans", "Load"}},
    {"Plan, settings", {"Plan", "Saved plans", "Load", "Settings"}},
    {"Plan, name", {"Plan", "Saved plans", "Load", "Save"}},
    {"Plan, question", {"Plan", "Saved plans", "Load", "Delete all"}},
    {"Altimeter", {"Altimeter"}},
    {"Weather", {"Weather"}},
    {"Weather, found", {"Weather", "Along route"}},
    {"Calibration", {"Calib."}},
    {"Sensors", {"Sensors"}},
    {"Sensors, custom", {"Sensors", "/Custom"}},
    {"Sensors, advanced", {"Sensors", "/Custom", "Advanced Setup"}},
    {"Sensors, settings", {"Sensors", "/Custom", "Edit Settings"}},

    // Data
    {"Data", {"Data"}},
    {"Packages", {"Data", "Packages"}},
    {"Packages, folder", {"Data", "Packages", "Folder..."}},
    {"Packages, map tiles", {"Data", "Packages", "Map tiles"}},
    {"Packages, move data", {"Data", "Packages", "Move data"}},
    {"Packages, account", {"Data", "Packages", "Account"}},
    {"User data", {"Data", "User data"}},
    {"User data, file", {"Data", "User data", "Save to file"}},
    {"Logbook", {"Data", "Logbook"}},
    {"Logbook, entry", {"Data", "Logbook", "Add"}},
    {"Aircraft", {"Data", "Aircraft"}},
    {"Aircraft, form", {"Data", "Aircraft", "Edit"}},
    {"Own elements", {"Data", "Own elements"}},
    {"Own elements, kinds", {"Data", "Own elements", "New"}},
    {"Own elements, form", {"Data", "Own elements", "New", "Airport"}},
    {"Chart vendor", {"Data", "Chart vendor"}},

    // Setup
    {"Setup", {"Setup"}},
    {"General Setup", {"Setup", "General Setup"}},
    {"General Setup, color", {"Setup", "General Setup", "/Color of input devices"}},
    {"Panels", {"Setup", "Panels"}},
    {"Panels, add", {"Setup", "Panels", "Compass", "Add"}},
    {"Forwarding", {"Setup", "Forwarding"}},
    {"Forwarding, log file", {"Setup", "Forwarding", "Add LogFile"}},
    {"Forwarding, UDP", {"Setup", "Forwarding", "Add UDP"}},
    {"Preferences", {"Setup", "Preferences"}},
    {"Settings Profiles", {"Setup", "Settings Profiles"}},
    {"Settings Profiles, save", {"Setup", "Settings Profiles", "Save"}},
    {"Hardware Buttons", {"Setup", "Hardware Buttons"}},
    {"Language", {"Setup", "Language"}},
    {"Wi-Fi", {"Setup", "Wi-Fi"}},
    {"Help", {"Setup", "Help"}},
    {"Feedback", {"Setup", "Feedback"}},
    {"Exit", {"Setup", "Exit"}},

    {"Flight planning", {"Sensors", "Flight Planning Mode\n(Position Simulation)"}},  // without a receiver
};

fs::path getPicture(const fs::path& folder, const Look& look, const Way& way) {
    return folder / look.getName() / (std::string(way.name) + ".png");
}

/// The installed program beside the sample receiver, in a process of its own.
class Tour : public InstalledProgram {
public:
    // Works on a copy of the home, so the tours that run at the same time don't change each
    // other's data.
    Tour(const fs::path& preparedHome, const Look& look, Way::Home kind) {
        window.resize(look.size);
        fs::copy(preparedHome, home.path(), fs::copy_options::recursive | fs::copy_options::copy_symlinks);
        if (kind == Way::Empty) fs::remove_all(home.path("data"));
        if (kind == Way::Empty) return;

        const std::string places = home.path("data/data.ini");
        // This file contains paths into the home that it was copied from. They have to lead into
        // the copy instead.
        writeBytes(places, replaceString(readBytes(places), preparedHome.string(), home.path()));
        const std::string path = home.path("data/config.ini");
        IniFile settings = kind == Way::Prepared ? IniFile(path) : getStandardConfig();
        // Each tour has a port of its own, so the program hears only the receiver of its own
        // process.
        settings.set(getSensorSection(1), "port", std::to_string(port_));
        settings.set("", "skinMode", look.skin);
        settings.set("", "fontOffset", look.fontSize);
        settings.set("", "messagesDisabled", "1");
        // The exception ends the process without a count. takePictures() then goes on with the
        // next way, and main() reports the picture as missing.
        if (!settings.save(path)) throw std::runtime_error("Can't write " + path);
        if (kind == Way::Prepared) return;
        // Takes away what remains of an earlier start, so that the program asks its first
        // questions again. The empty folders are created anew below.
        for (const char* name :
             {"data/preferences.ini", "data/builtInConfig.ini", "data/Packages", ".Aurilon"})
            fs::remove_all(home.path(name));
        for (const char* kind : {"Images", "Terrain", "ChartData", "Logs"})
            fs::create_directories(home.path(std::string(".Aurilon/") + kind));
    }

    /// Takes the pictures one after the other. Ends the process with their number, at the latest with a
    /// window that it can't reach or leave.
    [[noreturn]] void visit(std::span<const Way> ways,
                            const std::function<fs::path(const Way&)>& getPicture) {
        // Sends the sample flight from a thread of its own, so the data goes on while a dialog of
        // the program waits. The first minute is flown without sending, so the pictures don't
        // begin at the start of the take-off.
        const std::jthread receiver([this](const std::stop_token& end) {
            constexpr int secondsToFirstTurn = 60;
            Receiver sample(port_);
            for (int i = 0; i < secondsToFirstTurn * Receiver::ticksPerSecond; ++i) sample.fly();
            for (; !end.stop_requested(); delay(1000 / Receiver::ticksPerSecond)) {
                sample.fly();
                sample.report();
            }
        });
        // Runs after each drawn frame, also while a dialog has its own loop, which is why the tour
        // is a state machine and not a sequence. It taps its way to the window, lets it settle,
        // takes the picture, goes back to the flight and begins the next way. The number of
        // finished ways and the state are kept between the calls in the lambda itself.
        const auto act = [&, done = std::size_t{0}, isTaken = false](u32) mutable {
            constexpr int framesToSettle = 10, mostFrames = 70;
            // During the start there is no program yet, and only the windows of a first start can
            // be visited then.
            if (!program && ways.front().home == Way::Prepared) return;
            ++frames_;
            if (isTaken && isFlying()) {
                isTaken = false;
                if (++done == ways.size()) end(done);
                startOn(ways[done]);
            } else if (isTaken) {
                // The window can't be left. Its picture is taken, so it counts, and a new process
                // goes on with the next way.
                if (frames_ > mostFrames) end(done + 1);
                // Tries every third frame, to give the program time to react, and takes turns:
                // frame 3 looks for a button, frame 6 uses the back key.
                if (frames_ % 3 == 0) goBack(frames_ % 2 == 0);
            } else if (!tapNext() && frames_ > (places_.empty() ? framesToSettle : mostFrames)) {
                if (places_.empty()) saveShown(getPicture(ways[done]));
                // Either a place was not found or this was the last way. The way counts in both
                // cases, so the next process doesn't try it again.
                if (!places_.empty() || done + 1 == ways.size()) end(done + 1);
                isTaken = true;
                frames_ = 0;
            }
        };
        // Before the callback is added, as that one needs the list of places with its first call.
        startOn(ways.front());
        new CallbackInsertGUIElement(&window.gui, ElementOptions{}, {.onPostRender = act});
        switchOn();
        program->updateManager->checkInstalled();
        // What is visible now, before any tap, is what isFlying() later expects to find again.
        shownInFlight_ = listShown();
        while (window.device.run()) {
            // Counts only the frames of this loop. A dialog that waits in its own loop leaves the
            // number as it is, and isFlying() notices that.
            ++flownFrames_;
            runFrame(*program);
        }
        end(ways.size());
    }

private:
    void TestBody() override {}

    // _exit() runs no destructors, so the home is removed by hand. It also ends the receiver
    // without waiting for its thread. The status tells takePictures() how many ways are done, and
    // as only 8 bits of it arrive, there can't be more than 255 ways.
    [[noreturn]] void end(std::size_t status) const {
        std::error_code ignored;
        fs::remove_all(home.path(), ignored);
        _exit(static_cast<int>(status));
    }

    void startOn(const Way& way) {
        frames_ = 0;
        places_.clear();
        // Only prepares the search for each place. The search itself runs in tapNext(), as most of
        // the windows aren't open yet.
        for (const char* tap : way.taps) places_.push_back(find(convertUtf8ToWString(tap)));
    }

    /// False when the next place can't be seen, or there is none.
    bool tapNext() {
        const auto place = places_.empty() ? std::nullopt : places_.front()();
        if (!place) return false;
        // Taken from the list before the tap, so that no frame drawn meanwhile can tap the same
        // place again.
        places_.pop_front();
        postTap(window.device, *place);
        frames_ = 0;
        return true;
    }

    /// By the back key, which ends typing, or the frontmost button that closes something.
    void goBack(bool byKey) {
        if (byKey) {
            SEvent event = engine::zeroEvent(EET_KEY_INPUT_EVENT);
            event.KeyInput.Key = engine::KeyBrowserBack;
            // A key is pressed and released, as on a real keyboard.
            for (const bool down : {true, false}) {
                event.KeyInput.PressedDown = down;
                window.device.postEventFromUser(event);
            }
            return;
        }
        const auto& elements = getRoot().getChildren();
        // The last child is the frontmost one, so the search begins there. Stepping back from the
        // first child gives the end of an Irrlicht list, which ends the loop. The order of the
        // captions matters too: Cancel is tried before Ok, to leave a window without a change
        // where that is possible.
        for (auto element = elements.getLast(); element != elements.end(); --element)
            for (const wchar_t* caption :
                 {L"Cancel", L"Close", L"Back", L"No", L"Ok", L"OK", L"Use Last Settings"})
                if (const gui::IGUIElement* const button = findText(*element, caption))
                    return postTap(window.device, button->getAbsolutePosition().getCenter());
    }

    /// On the first page without any window. No frame of the flight is drawn while a dialog waits.
    bool isFlying() {
        // Compares the frames at the last call with those of now and remembers the new number.
        // From 40 to 41 the flight goes on; 41 twice means that a dialog waits.
        const bool isWaiting = std::exchange(seenFrames_, flownFrames_) == flownFrames_;
        if (isWaiting) return false;
        // Turns one page with each call and says no, so the check is repeated until the first page
        // is there.
        if (program->panelManager->getCurrentPage() != 0) {
            program->panelManager->nextPage();
            return false;
        }
        return listShown() == shownInFlight_;
    }
    // Only the direct children of the root, compared by their addresses. An additional window, or
    // an element that is hidden now, makes the set differ from the one in flight.
    std::set<const gui::IGUIElement*> listShown() {
        std::set<const gui::IGUIElement*> shown;
        for (const gui::IGUIElement* element : getRoot().getChildren())
            if (element->isVisible()) shown.insert(element);
        return shown;
    }

    /// The last whole frame; this one isn't complete.
    void saveShown(const std::string& path) const {
        const auto& x11 = window.driver.getExposedVideoData().OpenGLLinux;
        const core::dimension2du size = window.driver.getScreenSize();
        // Reads the window from the X server and not from the driver. The pixels are passed on as
        // they are, so the screen has to store 32 bits for each.
        XImage* const shown = XGetImage(static_cast<Display*>(x11.X11Display), x11.X11Window, 0, 0,
                                        size.Width, size.Height, AllPlanes, ZPixmap);
        // The driver copies the pixels, so the X image can be destroyed while the picture still
        // exists.
        const Counted<video::IImage> picture(
            window.driver.createImageFromData(video::ECF_A8R8G8B8, size, shown->data));
        window.driver.writeImageToFile(picture.get(), path.c_str());
        XDestroyImage(shown);
    }

    // The first character decides how a tap is understood. The result is a function that finds the
    // place when it is called, or nothing as long as it isn't visible.
    Place find(const std::wstring& tap) {
        if (tap.starts_with(L'=')) return typing(tap.substr(1), [] { return core::position2di(); });
        if (tap.starts_with(L'/')) return scrolledDownTo(tap.substr(1));
        if (tap.starts_with(L'@'))
            return [this, tap] {
                // On a panel area of 800 by 480 at the corner of the screen, "@0.8 0.8" is (640,
                // 384). The program must be running by then, so such a tap is only for ways from a
                // prepared home.
                float x = 0, y = 0;
                std::wistringstream(tap.substr(1)) >> x >> y;
                const core::recti area = program->getPanelArea();
                return area.UpperLeftCorner +
                       core::position2di(s32(x * float(area.getWidth())), s32(y * float(area.getHeight())));
            };
        return [this, tap]() -> std::optional<core::position2di> {
            // A caption has precedence over a row of a list with the same text.
            const auto place = text(tap)();
            return place ? place : row(tap)();
        };
    }

    // Chosen before the body of the constructor runs, which writes it into the settings.
    const int port_ = findFreePort();
    std::list<Place> places_;  // that are still to be tapped
    int frames_ = 0;           // since the last tap
    // The first is counted by the loop in visit(), the second is its value at the last call of
    // isFlying().
    int flownFrames_ = 0, seenFrames_ = 0;
    std::set<const gui::IGUIElement*> shownInFlight_;
};

// Runs the task in a child process and returns its id at once to the parent. The tasks open their
// windows in the child, so each has its own connection to the X server.
pid_t start(const std::function<void()>& task) {
    const pid_t process = fork();
    if (process != 0) return process;
    std::freopen("/dev/null", "w", stdout);  // the program tells a lot
    std::freopen("/dev/null", "w", stderr);
    task();
    // The child must not return, or it would go on with the code of the parent and clean up
    // folders that the parent still uses.
    _exit(0);
}

/// Returns the exit code.
int waitFor(pid_t process) {
    int status = 0;
    waitpid(process, &status, 0);
    // A process that was ended by a signal has no exit code and gives 0, the same as a tour that
    // got nowhere.
    return WIFEXITED(status) ? WEXITSTATUS(status) : 0;
}

/// At the same time.
void runAll(const std::vector<std::function<void()>>& tasks) {
    // All are started before the first one is waited for. The exit codes aren't used, as main()
    // looks for the pictures themselves.
    std::vector<pid_t> processes;
    for (const auto& task : tasks) processes.push_back(start(task));
    for (const pid_t process : processes) waitFor(process);
}

/// All pictures of a look side by side, on as many sheets as they need.
void makeSheets(const fs::path& folder, const Look& look, const std::vector<Way>& shown) {
    TestWindow window({1920, 1500});
    engine::beginFrame(window.driver, 0);  // the first one after a resize still has the old size
    window.driver.endScene();
    gui::IGUIFont& font = *window.gui.getBuiltInFont();
    // For 800 by 480 there are 4 columns. Each picture is 1920 / 4 - 8 = 472 wide and 283 high,
    // and with the caption a row takes 299. Five rows fit into 1500, so a sheet has 20 pictures.
    // Upright screens are narrow and get 8 columns.
    const int columns = look.size.Width > look.size.Height ? 4 : 8, gap = 8, caption = 16;
    const int width = 1920 / columns - gap;
    const int height = width * int(look.size.Height) / int(look.size.Width);
    const int perSheet = columns * (1500 / (height + caption));
    for (int first = 0; first < int(shown.size()); first += perSheet) {
        engine::beginFrame(window.driver, 0xFF808080);
        for (int i = first; i < std::min(first + perSheet, int(shown.size())); ++i) {
            const int place = i - first;
            // Place 5 of four columns is the second one in the second row.
            const core::position2di corner(place % columns * (width + gap),
                                           place / columns * (height + caption));
            font.draw(shown[i].name, {corner, core::dimension2di(width, caption)}, 0xFFFFFFFF, false, true);
            const fs::path path = getPicture(folder, look, shown[i]);
            const Counted<video::IImage> picture(window.driver.createImageFromFile(path.c_str()));
            // The caption is already drawn, so a missing picture leaves an empty place with its
            // name.
            if (!picture) continue;
            const Counted<video::IImage> small(
                window.driver.createImage(video::ECF_A8R8G8B8, core::dimension2du(width, height)));
            // The box filter averages the pixels while it makes the picture smaller, so thin lines
            // and small text don't break up.
            picture->copyToScalingBoxFilter(small.get());
            window.driver.draw2DImage(window.driver.addTexture(path.c_str(), small.get()),
                                      corner + core::position2di(0, caption));
        }
        window.driver.endScene();
        // Sheets are counted from 1: the one that begins with picture 20 is number 2.
        window.save(folder / (look.getName() + "-" + std::to_string(first / perSheet + 1) + ".png"));
    }
}

// Starts one process after the other until all ways are done. If five ways are left and the tour
// ends with 3, the next one begins with the fourth. A home that isn't a prepared one serves for a
// single way, so those tours get only the first.
void takePictures(const fs::path& preparedHome, const fs::path& folder, const Look& look,
                  std::span<const Way> shown) {
    while (!shown.empty()) {
        const Way::Home kind = shown.front().home;
        const int taken = waitFor(start([&] {
            // Created in the child, so the window, the port and the copy of the home belong to
            // that process alone.
            Tour(preparedHome, look, kind)
                .visit(kind == Way::Prepared ? shown : shown.first(1),
                       [&](const Way& way) { return getPicture(folder, look, way); });
        }));
        // At least one way is dropped, even if the process broke down, so the loop comes to an
        // end.
        shown = shown.subspan(std::max(taken, 1));
    }
}

}  // namespace

// Prepares one home, lets the tours take the pictures, then makes the sheets, and at last checks
// that each picture is there. The result is 0 only if none is missing.
int main(int count, char** arguments) {
    if (count < 2 || count > 4) {
        std::cerr << "Takes a picture of every window: "
                     "windows <folder> [<part of a window's name> [<font size>]]\n";
        return 1;
    }
    const fs::path folder = arguments[1];
    const std::vector<Look> looks = listLooks(count > 3 ? arguments[3] : "0");
    std::vector<Way> shown;
    std::ranges::copy_if(ways, std::back_inserter(shown), [&](const Way& way) {
        // The part of the name has to match in upper and lower case too. Without it, all windows
        // are visited.
        return count == 2 || std::string(way.name).find(arguments[2]) != std::string::npos;
    });
    if (shown.empty()) {
        std::cerr << "No window's name contains \"" << arguments[2] << "\".\n";
        return 1;
    }

    // Must exist until all tours have ended, as each process copies it again.
    const TemporaryFolder home;
    if (prepareHome(home.path(), true) != 0) return 1;

    // The windows of the first start are in front of this one. If there are none in one of the two
    // groups, its tour ends at once.
    const auto firstInFlight = std::ranges::find(shown, Way::Prepared, &Way::home);
    std::vector<std::function<void()>> tours, sheets;
    for (const Look& look : looks) {
        // Pictures of an earlier run have to go, or the check at the end would take them for new
        // ones.
        fs::remove_all(folder / look.getName());
        fs::create_directories(folder / look.getName());
        // The tasks refer to variables of main() that exist until it returns, so capturing by
        // reference is enough. Two tours for each of the eight looks make 16 at the same time.
        tours.push_back([&] { takePictures(home.path(), folder, look, {shown.begin(), firstInFlight}); });
        tours.push_back([&] { takePictures(home.path(), folder, look, {firstInFlight, shown.end()}); });
        sheets.push_back([&] { makeSheets(folder, look, shown); });
    }
    runAll(tours);
    // Only after all tours have ended, as the sheets are put together from their pictures.
    runAll(sheets);

    bool isComplete = true;
    for (const Look& look : looks)
        for (const Way& way : shown) {
            const fs::path picture = getPicture(folder, look, way);
            // The files tell whether a tour succeeded, whatever way its process ended. All of the
            // missing ones are listed, not just the first.
            if (fs::exists(picture)) continue;
            std::cerr << picture << " is missing: there is another way to that window.\n";
            isComplete = false;
        }
    return isComplete ? 0 : 1;
}
