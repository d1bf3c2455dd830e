/*
 * Checks what is read from battery folders and which warnings follow. The tests write capacity and
 * status files into a temporary folder, move a clock of their own and call update(). The results
 * show in the getters and in the messages that the host has recorded. Files must be written before
 * the update that is to see them.
 */
#include "sensors/core/BatteryWatch.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "sensors/core/RecordingHost.h"
#include "support/TemporaryFolder.h"

namespace {

class BatteryWatchTest : public testing::Test {
protected:
    // May be called again for the same battery, as an existing folder is no error to
    // create_directory.
    void charge(const std::string& name, const std::string& capacity, const std::string& status) const {
        std::filesystem::create_directory(folder.path(name));
        writeBytes(folder.path(name + "/capacity"), capacity + "\n");
        writeBytes(folder.path(name + "/status"), status + "\n");
    }
    /// Lets more than a second pass.
    void pass(const std::string& capacity, const std::string& status) {
        charge("BAT1", capacity, status);
        battery.update(now += 1.5);
    }

    TemporaryFolder folder;
    RecordingHost host;
    double now = 5;
    // Needs the host, the clock and the folder, so it is declared after them.
    BatteryWatch battery{host, now, folder.path()};
};

TEST_F(BatteryWatchTest, IsSilentWithoutABattery) {
    for (int i = 0; i < 5; ++i) battery.update(++now);
    EXPECT_EQ(battery.getState(), BatteryWatch::NO_BATTERY);
    // Any value would do that shows the argument is left alone on failure.
    double speed = 7;
    EXPECT_FALSE(battery.getChargeSpeed(speed));
    EXPECT_EQ(speed, 7);
    EXPECT_EQ(host.messagesSet, 0);
}

TEST_F(BatteryWatchTest, ReadsOnceASecond) {
    pass("80", "Charging");
    EXPECT_EQ(battery.getFill(), 0.8);
    EXPECT_EQ(battery.getState(), BatteryWatch::POWERED);
    // Serves as a probe: once this is read, the fill drops to 0. Exactly one second after the last
    // reading it is still 0.8.
    writeBytes(folder.path("BAT1/capacity"), "no number\n");
    battery.update(now + 1);
    EXPECT_EQ(battery.getFill(), 0.8);
    battery.update(now + 1.01);
    EXPECT_EQ(battery.getFill(), 0);
}

TEST_F(BatteryWatchTest, WarnsWhilePowerIsLost) {
    // Power has to be seen first, for only then can it be lost.
    pass("80", "Full");
    EXPECT_EQ(host.getText(), L"");
    pass("80", "Discharging");
    EXPECT_EQ(host.getText(), L"\nExternal power lost.\n");
    EXPECT_EQ(host.messages.begin()->second.level, ISensorHost::RED);
    EXPECT_EQ(host.messages.begin()->second.timeOutMs, -1);
    pass("80", "Charging");
    EXPECT_EQ(host.getText(), L"");
}

TEST_F(BatteryWatchTest, LosesPowerWithWhicheverBatteryDischarges) {
    // One discharging battery is enough for the warning. The rows share one watch, so the message
    // must also vanish and return between them.
    for (const auto& [first, second, isLost] : {std::tuple{"Full", "Charging", false},
                                                {"Not charging", "Discharging", true},
                                                {"Discharging", "Unknown", true},
                                                {"Unknown", "Charging", false},
                                                {"Discharging", "Discharging", true},
                                                {"Not charging", "Not charging", false}}) {
        // Written before pass(), which does the update. The fill remains 0.8 from this battery,
        // not the other's 0.5.
        charge("BAT0", "80", first);
        pass("50", second);
        EXPECT_EQ(host.getText(), isLost ? L"\nExternal power lost.\n" : L"") << first << ", " << second;
        EXPECT_EQ(battery.getFill(), 0.8);
    }
}

TEST_F(BatteryWatchTest, WarnsWhileTheFillIsLow) {
    pass("16", "Discharging");
    // Discharging from the start is no loss of power, and 16% is not yet low.
    EXPECT_EQ(host.messagesSet, 0);
    pass("15", "Discharging");
    EXPECT_EQ(host.getText(), L"\nLow Battery: 15%\n");
    pass("15", "Discharging");
    // An unchanged fill does not set the message again.
    EXPECT_EQ(host.messagesSet, 1);
    pass("14", "Discharging");
    EXPECT_EQ(host.getText(), L"\nLow Battery: 14%\n");
    pass("16", "Charging");
    EXPECT_EQ(host.getText(), L"");
}

TEST_F(BatteryWatchTest, KnowsHowFastItDischarges) {
    double speed = 0;
    pass("80", "Discharging");
    // One reading gives no speed.
    EXPECT_FALSE(battery.getChargeSpeed(speed));
    // With the 1.5 seconds of pass() this makes a minute. One percent less in 60 seconds is -0.01
    // / 60 a second, negative while discharging.
    now += 58.5;
    pass("79", "Discharging");
    EXPECT_EQ(battery.getLastMeasurementTime(), now);
    ASSERT_TRUE(battery.getChargeSpeed(speed));
    EXPECT_NEAR(speed, -0.01 / 60, 1e-9);
}

}  // namespace
