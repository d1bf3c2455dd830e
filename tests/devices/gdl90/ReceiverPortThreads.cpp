/*
 * Checks a receiver on a serial port, played by a pseudo terminal: it is heard after each plugging
 * in, failures are reported, and a slow opening holds nobody up. In the fixture `choose` loads
 * settings that name a symbolic link, `plugIn` points that link at a new terminal, and `isHeard`
 * sends and updates until a position arrives.
 */
#include "devices/gdl90/ReceiverPort.h"

#include <gtest/gtest.h>

#include <future>
#include <optional>

#include "devices/gdl90/GDL90SensorFactory.h"
#include "devices/gdl90/receiver.h"
#include "foundation/clock.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/UnitConverter.h"
#include "net/PseudoTerminal.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/SensorDataFactory.h"
#include "support/TemporaryFolder.h"
#include "support/waitUntil.h"

namespace {

/// A receiver that is the program's only sensor.
class SerialReceiver : public testing::Test {
protected:
    SerialReceiver() {
        addSensorDataFactories(sensors);
        sensors.addSensorFactory(std::make_unique<GDL90SensorFactory>(host, sensors));
    }

    void choose() {
        IniFile ini;
        ini.setFromString("SensorCount = 2\n[S1]\nuseSerial = 1\nbaudRate = 230400\ndeviceNode = " + port);
        sensors.loadSensorSettingsFromIni(ini);
    }

    void plugIn() {
        receiver.emplace();  // unplugs the former one
        // The old link has to go first, because `create_symlink` fails on an existing name;
        // removing a missing one does no harm.
        std::filesystem::remove(port);
        std::filesystem::create_symlink(receiver->path, port);
    }

    bool isHeard() {
        const std::string position =
            frameFromHex("0A 00 123456 222222 088888 0B49 A9 064010 40 01 4445412020202020 00");
        return waitUntil([&] {
            // Sent anew in each round, as the port may be opened only after some updates.
            if (receiver->isOpen()) receiver->send(position);
            sensors.Update();
            return sensors.getSensorInterface(1).lastTimeUpdated(ISensorData::POSITION);
        });
    }

    const TemporaryFolder folder;
    const std::string port = folder.path("ttyUSB0");
    std::optional<PseudoTerminal> receiver;
    RecordingHost host;
    const units::UnitConverter unitConverter{true};
    SensorManager sensors{host, unitConverter};
};

}  // namespace

TEST_F(SerialReceiver, IsHeardWheneverItIsPluggedIn) {
    const std::vector<std::wstring> failure{L"Error while opening the device node."};
    choose();
    EXPECT_EQ(host.errors, failure);
    plugIn();
    EXPECT_TRUE(isHeard());
    plugIn();
    EXPECT_TRUE(isHeard());
    // The whole list is compared, so a second report of the same failure would show.
    EXPECT_EQ(host.errors, failure) << "once is enough";

    sensors.unload();
    EXPECT_FALSE(receiver->isOpen()) << "the setup needs it";
}

TEST_F(SerialReceiver, IsToldWhenItsPortIsNone) {
    // A plain file can be opened but is no terminal, and its error may take several updates to
    // arrive.
    writeBytes(port, "");
    choose();
    EXPECT_TRUE(waitUntil([this] { return sensors.Update(), !host.errors.empty(); }));
}

TEST(ReceiverPort, NeverWaitsForASlowDevice) {
    PseudoTerminal device;
    std::promise<void> answer;
    const auto fail = [] { ADD_FAILURE(); };
    const auto openSlowly = [&, answered = answer.get_future().share()](RS232& port) {
        answered.wait();
        port.open(9600, device.path, false, false);
    };
    const auto open = [&](RS232& port) { port.open(19200, device.path, false, false); };

    char byte = 0;
    auto former = std::make_unique<ReceiverPort>(device.path, openSlowly, fail);
    EXPECT_EQ(former->recv(&byte, 1), 0);
    // Has to return although the opener still waits for `answer`.
    former.reset();
    ReceiverPort port(device.path, open, fail);
    EXPECT_EQ(port.recv(&byte, 1), 0);
    // Gives a port opened too early the time to show itself.
    delay(50);
    EXPECT_FALSE(device.isOpen()) << "the former one would change its speed";

    answer.set_value();
    EXPECT_TRUE(waitUntil([&] {
        if (device.isOpen()) device.send("a");
        return port.recv(&byte, 1) == 1;
    }));
    const termios settings = device.getSettings();
    // The former port asks for 9600, so 19200 proves that the new one had the last word.
    EXPECT_EQ(cfgetospeed(&settings), speed_t{B19200});
}
