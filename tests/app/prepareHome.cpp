/*
 * Prepares a home for the program in a temporary folder and checks what lies in it, partly by
 * starting an Application there and partly by reading, spoiling or removing files. The fixture
 * calls prepareHome before each test, so a test that calls it again tries a second run over an
 * existing home. The call returns 0 when the home is ready and 3 when a running program holds it.
 */
#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "app/Application.h"
#include "foundation/geo/geodesy.h"
#include "foundation/text/IniFile.h"
#include "procedures/ProcedureManager.h"
#include "routes.h"
#include "sensors/core/ISensor.h"
#include "sensors/core/SensorManager.h"
#include "shell/system/HomeLock.h"
#include "support/TemporaryFolder.h"
#include "support/TestWindow.h"
#include "support/prepareHome.h"

namespace {

class PreparedHome : public testing::Test {
protected:
    PreparedHome() { EXPECT_EQ(prepareHome(home), 0); }

    // Must stay ahead of home, whose path is made from it, since members are built in the order of
    // their declaration.
    const TemporaryFolder folder;
    const std::string home = folder.path("home");
};

}  // namespace

TEST_F(PreparedHome, LetsTheProgramListenToAReceiverWithoutQuestions) {
    TestWindow window;
    const Application context(&window.device, (home + "/aurilon").c_str(),
                              true);  // a question would wait here
    for (const auto type : {ISensorData::ATTITUDE, ISensorData::POSITION, ISensorData::TRAFFIC})
        EXPECT_EQ(context.sensorManager->getDefaultSensor(type)->getName(), "GDL90 compatible device");
    EXPECT_EQ(IniFile(home + "/data/builtInConfig.ini").get("", "serialPort"), "None")
        << "may be a GPS mouse";
}

TEST_F(PreparedHome, BeginsWithTheViewAhead) {
    const IniFile settings(home + "/data/config.ini");
    int views = 0;
    for (const auto& [section, keys] : settings.getSections()) {
        if (settings.get(section, "FactoryName") == "3D-Map" && settings.get(section, "Page") == "0") ++views;
    }
    EXPECT_EQ(views, 2);  // one for each orientation of the screen
}

TEST_F(PreparedHome, KeepsItsSettings) {
    const auto files = {"/data/config.ini", "/data/builtInConfig.ini", "/desktopConfig.ini"};
    // The word need not make sense as settings, as it is only compared with what the second run
    // leaves.
    for (const char* file : files) writeBytes(home + file, "mine");
    EXPECT_EQ(prepareHome(home), 0);
    for (const char* file : files) EXPECT_EQ(readBytes(home + file), "mine") << file;
}

TEST_F(PreparedHome, GetsTheNewProgram) {
    writeBytes(home + "/aurilon", "old");
    // Media of the former program must vanish and not be mixed with the new ones.
    writeBytes(home + "/media/old.png", "old");
    EXPECT_EQ(prepareHome(home), 0);
    // The size is enough to tell the program from the three bytes written above.
    EXPECT_EQ(std::filesystem::file_size(home + "/aurilon"),
              std::filesystem::file_size(AURILON_HOME "/aurilon"));
    for (const char* former : {"/media/old.png", "/arriving"})
        EXPECT_FALSE(std::filesystem::exists(home + former)) << former;
}

TEST_F(PreparedHome, IsLeftAloneWhileTheProgramRunsThere) {
    const HomeLock lock(home);
    ASSERT_TRUE(lock.take());
    // With the program file gone, a run that went ahead in spite of the lock would give itself
    // away by bringing it back.
    std::filesystem::remove(home + "/aurilon");
    EXPECT_EQ(prepareHome(home), 3);
    EXPECT_FALSE(std::filesystem::exists(home + "/aurilon"));
}

TEST_F(PreparedHome, NamesTheCornersOfTheSampleFlight) {
    ASSERT_EQ(prepareHome(home, true), 0);
    TestWindow window;
    const Application context(&window.device, (home + "/aurilon").c_str(), true);
    context.procedureManager->retrieveFlightPlan("Sample Flight");
    std::vector<std::string> names;
    for (const auto& leg : context.procedureManager->getProcedures()) {
        names.push_back(leg->getName());
        // The approach at the end has no corner to compare, but its name already stands in the
        // list.
        if (leg->getType() != IProcedure::TYPE_DIRECT) continue;
        // The leg's own name has been added before, so the first leg looks up index 1 and passes
        // over the take-off at 0.
        const RoutePoint& corner = ownRoute.at(names.size());  // the first point is the take-off
        const double metres = calcDistance2(leg->getLocationPosition(), locate(corner.forward, corner.right));
        EXPECT_LT(metres, 10) << names.back();
    }
    EXPECT_THAT(names,
                testing::ElementsAre("Direct: BLUFA", "Direct: FABLO", "Direct: HOAXA", "Direct: JESTA",
                                     "Direct: MYTHO", "Direct: PHONI", "Direct: SHAMO", "App: RWY 06 XSMP"));
}
