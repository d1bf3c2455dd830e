/*
 * Starts and stops the whole program in a test window, with a home directory of its own whose
 * files a test may overwrite before the start. The fixture holds the running program, and the
 * tests look at what it leaves behind: settings, logbook, messages on the screen and global
 * objects. Files, taps in dialogs and environment must be prepared before start(), because the
 * program reads its settings and may ask questions there. Further tests cover the pace of frames,
 * a change of the screen size and the end when a file is missing.
 */
#include "app/Application.h"

#include <algorithm>
#include <cstdlib>

#include "aircraft/LogbookManager.h"
#include "app/SensorHost.h"
#include "app/frame.h"
#include "foundation/clock.h"
#include "foundation/files/Logger.h"
#include "foundation/text/LanguageManager.h"
#include "foundation/text/utf8.h"
#include "graphics/skin/Skin.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "gui/markup/AMLBox.h"
#include "net/web/IRPC.h"
#include "panels/PanelManager.h"
#include "shell/EventReceiver.h"
#include "shell/input/InputSystem.h"
#include "shell/system/defaultSettings.h"
#include "support/ProgramHome.h"
#include "support/reading.h"
#include "support/taps.h"
#include "support/waitUntil.h"

using namespace irr;

class Starting : public testing::Test {
protected:
    // The reference is valid until stop(). A second start without stop() would build the new
    // program while the old one still exists, since the old one goes only when the pointer is
    // assigned.
    Context& start() {
        context_ = std::make_unique<Application>(&window.device, home.program.c_str(), true);
        return *context_;
    }
    void stop() { context_.reset(); }
    // The program must be gone before the GUI is cleared. Left to the members' own destruction, it
    // would come down after that.
    ~Starting() override {
        stop();
        window.gui.clear();
    }

    TestWindow window;
    const ProgramHome home;

private:
    std::unique_ptr<Context> context_;
};

TEST_F(Starting, TakesItselfDownWhole) {
    Context& context = start();
    EXPECT_EQ(context.getPath("media/tick.png"), home.path("media/tick.png"));
    EXPECT_EQ(window.device.getEventReceiver(), context.eventReceiver.get());
    EXPECT_EQ(window.gui.getSkin(), context.skin);
    EXPECT_TRUE(lmgr && logger);
    // What start() has installed, the event receiver, the language manager and the logger, must be
    // gone after this.
    stop();
    EXPECT_EQ(window.device.getEventReceiver(), nullptr);
    EXPECT_FALSE(lmgr || logger);
    drawState(window.device, L"The end");  // in a plain skin and font again
}

TEST_F(Starting, ReplacesSettingsOfAnotherVersion) {
    const std::string settings = home.path("data/config.ini");
    const std::string standard = getStandardConfig().toString();

    // The backslash keeps the space in the value, and the three bytes are the arrow U+2193 in
    // UTF-8. A file of the current version must also survive the run byte for byte.
    const std::string mine = "major = 3\nminor = 1\npreLandingReminder = Gear\\ \xE2\x86\x93\n";
    writeBytes(settings, mine);
    EXPECT_EQ(start().getPreLandingReminder(), L"Gear \u2193");
    stop();
    EXPECT_EQ(readBytes(settings), mine);

    // The order matters: each replaced file is kept under the next free name, so the second
    // becomes old2 because old is taken. The last one is a standard file cut off in the middle.
    const std::pair<std::string, const char*> others[] = {
        {"major = 3\nminor = 2\n\n", "data/config.old.ini"},
        {"major = 2\nminor = 1\n\n", "data/config.old2.ini"},
        {"minor = 1\n\n", "data/config.old3.ini"},
        {standard.substr(0, standard.size() / 2), "data/config.old4.ini"}};
    for (const auto& [other, kept] : others) {
        writeBytes(settings, other);
        // The taps are arranged first, because the question comes up within start().
        tapInDialog(window, {L"Custom", L"OK"});  // has no sensors any more, and asks for them
        start();
        stop();
        EXPECT_EQ(readBytes(settings), standard) << other;
        EXPECT_EQ(readBytes(home.path(kept)), other);
    }
}

TEST_F(Starting, FliesWithStandardSettingsWhereNoneCanBeStored) {
    std::filesystem::remove(home.path("data/config.ini"));
    std::filesystem::create_directory(home.path("data/config.ini"));  // so that no file can be
    tapInDialog(window, {L"Custom", L"OK"});
    EXPECT_TRUE(start().getFlexibleFont());
}

TEST_F(Starting, HasThePilotsColorsBeforeItAsksForSensors) {
    writeBytes(home.path("data/config.ini"), "major = 3\nminor = 1\nskinMode = Light\n");
    const Application context(&window.device, home.program.c_str(), false);  // comes as far as that question
    EXPECT_GT(context.skin->getBackgroundColor().getAverage(), 128);
}

TEST_F(Starting, NamesAMissingFontAndShowsEveryPage) {
    namespace fs = std::filesystem;
    // The media directory is built anew from links, except for sdff, which is a real copy. The
    // test deletes a font and overwrites the table in there, and through a link that would hit the
    // program's own files.
    fs::remove(home.path("media"));
    fs::create_directory(home.path("media"));
    for (const fs::directory_entry& entry : fs::directory_iterator(AURILON_HOME "/media"))
        if (entry.path().filename() != "sdff")
            fs::create_symlink(entry, home.path("media") / entry.path().filename());
    fs::copy(AURILON_HOME "/media/sdff", home.path("media/sdff"));
    const std::string table = "media/sdff/fonts.ini";
    const std::string font = "media/sdff/" + IniFile(home.path(table)).get("Ubuntu (Regular)", "File");
    const auto isNamed = [this](const std::string& file) {
        return isSaidIn(*window.gui.getRootGUIElement(), convertUtf8ToWString(file));
    };

    ASSERT_TRUE(fs::remove(home.path(font)));
    Context& context = start();
    EXPECT_TRUE(isNamed(font));
    // Goes on until nextPage has come round to page 0, so that pages are drawn without the font.
    do {
        drawFrame(context);
        context.panelManager->nextPage();
    } while (context.panelManager->getCurrentPage() != 0);

    writeBytes(home.path(table), "[Roboto]\nFile = Rob");  // cut off before the font in use
    // Makes sure that the message found below comes from loading the fonts again.
    EXPECT_FALSE(isNamed(table));
    context.panelManager->loadFontSettingsFromIni(getStandardConfig());
    EXPECT_TRUE(isNamed(table));
}

TEST_F(Starting, StoresTheFlightThatItsEndInterrupts) {
    writeBytes(home.path("data/aircrafts.ini"),
               "aircraftCount = 1\n[A0]\nName = Glider\ncallsign = HB-123\n");
    Context& context = start();
    EXPECT_EQ(SensorHost(context).getOwnAircraft().callsign, "HB-123");
    // Nothing ends this flight but stop(), which has to write it to the logbook.
    context.logbookManager->startLogging(true);
    stop();
    EXPECT_NE(readBytes(home.path("data/logbook.csv")).find("\"Glider\",\"HB-123\",\"-\""),
              std::string::npos);
}

TEST_F(Starting, OpensLinksWithoutAnyShell) {
    const std::string browser = home.path("xdg-open"), opened = home.path("opened");
    // The script writes the number of its arguments and then each of them, so one link gives
    // "1|link|", and a link split in two would begin with "2|". It writes to another name and
    // renames the file, so that the waiting test can't read half of it.
    writeBytes(browser,
               "#!/bin/sh\nprintf '%s|' $# \"$@\" > " + opened + ".new && mv " + opened + ".new " + opened);
    std::filesystem::permissions(browser, std::filesystem::perms::owner_all);
    // The old path is copied, since setenv may invalidate what getenv returned. It is put back at
    // the end for the tests that follow in this process.
    const std::string path = getenv("PATH");
    setenv("PATH", (home.path() + ":" + path).c_str(), 1);

    const auto takeOpened = [&opened] {
        waitUntil([&] { return std::filesystem::exists(opened); });
        const std::string text = readBytes(opened);
        std::filesystem::remove(opened);
        return text;
    };
    Context& context = start();
    for (const std::string url :
         {"https://www.invalid/a?b=c&d=e", "https://x/$(touch${IFS}pwned)`id`;id", "\"; id; \"'"}) {
        context.gotoURL(url);
        EXPECT_EQ(takeOpened(), "1|" + url + "|");
    }
    context.gotoLocationApp({.longitude = 11.5, .latitude = 48.25});
    EXPECT_TRUE(takeOpened().ends_with("/maps/place/48.25,11.5/@48.25,11.5,14z|"));

    // No browser can be found in this directory, so the program has to show the link instead.
    setenv("PATH", home.path("media").c_str(), 1);
    context.gotoURL("https://www.invalid/");
    EXPECT_TRUE(findText(window.gui.getRootGUIElement(),
                         L"No web browser could be started. The page is:\nhttps://www.invalid/"));
    setenv("PATH", path.c_str(), 1);
}

TEST_F(Starting, KeepsFramesApart) {
    Context& context = start();
    // This call brings the test to the start of a frame. The five that follow must then take at
    // least 5 * 0.035 = 0.175 seconds.
    context.yieldAndUpdate();
    const double begin = getSecs();
    for (int i = 0; i < 5; ++i) context.yieldAndUpdate();
    EXPECT_GE(getSecs() - begin, 5 * 0.035);

    double shortest = 1;  // of some, since other programs may keep the processor busy
    for (int i = 0; i < 10; ++i) {
        delay(40);
        const double late = getSecs();
        context.yieldAndUpdate();
        shortest = std::min(shortest, getSecs() - late);
    }
    EXPECT_LT(shortest, 0.03) << "a late frame waits for nothing";
}

TEST_F(Starting, FitsItselfToAnotherScreen) {
    window.resize({1920, 1080});
    Context& context = start();
    EXPECT_EQ(context.getRecommendedButtonWidth(), 182);
    EXPECT_EQ(context.getRecommendedButtonHeight(), 71);
    EXPECT_FALSE(context.isPortrait());

    int rebuilds = 0;
    // The callback runs during the rebuild, when the new sizes already apply and further resizing
    // is locked.
    context.addResizeCallback([&] {
        ++rebuilds;
        EXPECT_EQ(context.getRecommendedButtonWidth(), 78);
        EXPECT_TRUE(context.isResizeLocked());
    });
    EXPECT_EQ(context.yieldAndUpdate(), 0);
    window.resize({480, 800});
    const double changed = getSecs();
    int result = 0;
    // The result is 2 while the program waits for the size to settle, which takes more than a
    // second, then 1 for the rebuild and 0 again afterwards.
    while ((result = context.yieldAndUpdate()) == 2) {
    }
    EXPECT_GT(getSecs() - changed, 1);
    EXPECT_EQ(result, 1);
    EXPECT_EQ(context.yieldAndUpdate(), 0);
    EXPECT_EQ(rebuilds, 1);
    EXPECT_TRUE(context.isPortrait());
    EXPECT_FALSE(context.isResizeLocked());
}

TEST_F(Starting, ClosesBoxesThatDontFitAnotherScreen) {
    Context& context = start();
    const auto& elements = window.gui.getRootGUIElement()->getChildren();
    // The list is a live reference, so its size is stored before the three boxes are added. Two of
    // them close, and one stays.
    const auto count = elements.size();
    new CMBox(window.device, L"Ready?", 0.75f, 0.75f, L"Yes", L"No");
    new AMLBox(context, 4, {}, L"OK");
    auto* staying = new CMBox(window.device, L"Steady?", 0.75f, 0.75f, L"Yes", L"No");
    staying->setCloseOnScreenResize(false);
    window.resize({480, 800});
    do window.gui.drawAll();
    while (context.yieldAndUpdate() != ScreenWatch::Rebuild);
    EXPECT_EQ(elements.size(), count + 1);
    EXPECT_TRUE(findGUIElement(window.gui.getRootGUIElement(), staying));
}

TEST_F(Starting, WaitsForTheEndWhenAFileIsMissing) {
    // In this style the child process runs the test from its start instead of going on from a
    // fork, which matters for a program with threads.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    Context& context = start();
    // A file that exists lets the call return, so the exit below is due to the missing one.
    context.assertExistance(home.program);
    const auto closeWindow = [&] {
        // The window is closed first, so that the wait for its end is over at once.
        window.device.closeDevice();
        context.assertExistance("/no/such/file");
    };
    EXPECT_EXIT(closeWindow(), testing::ExitedWithCode(EXIT_FAILURE), "");
}
