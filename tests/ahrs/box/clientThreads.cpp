#include <map>
#include <optional>

#include "ahrs/box/PlayedBox.h"
#include "ahrs/box/RadioClient.h"
#include "ahrs/box/SensorFusionClient.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/LocGs_Data.h"
#include "sensors/records/Traffic_Data.h"
#include "sensors/records/UATUplink_Data.h"

namespace {

using namespace std::string_literals;

const std::string registration = "PREA\x02\x02POST";

class NodrixClient : public testing::Test {
protected:
    void start(const NodrixAddress& address) {
        client.emplace(SensorFusionClient::Surroundings{
                           .setMessage = [this](const void* owner, const std::wstring& text,
                                                IScreen::MESSAGECOLOR, int) { shown[owner] = text; },
                           .createSensorData = [](ISensorData::Type type) -> std::unique_ptr<ISensorData> {
                               if (type == ISensorData::TRAFFIC) return std::make_unique<Traffic_Data>();
                               if (type == ISensorData::LOCALIZER) return std::make_unique<LocGs_Data>(true);
                               if (type == ISensorData::UAT_UPLINK) return std::make_unique<UATUplink_Data>();
                               return std::make_unique<Acceleration_Data>();
                           },
                           .waitForGyroCalibration = [this] { ++countdowns; },
                           .getSecs = [this] { return now; }},
                       address);
        update();  // opens the data port
    }
    void connect() {
        start({PlayedBox::address, box.getControlPort(), box.dataPort, 65536, 0});
        ASSERT_TRUE(box.hears(registration));
    }

    bool update() {
        box.listen();
        return client->Update(message, durationMs, isWarning);
    }
    double getX() { return dynamic_cast<Acceleration_Data&>(*client->getData(ISensorData::ACCELERATION)).X; }
    bool isShown(const std::wstring& words) const {
        return std::ranges::any_of(shown,
                                   [&](const auto& one) { return one.second.find(words) != words.npos; });
    }

    static std::string status(const std::string& warnings) {
        ByteWriter payload;
        payload.text("\x01\x07....");
        for (const double angle : {1.5, -90.0, 3.0}) payload.little<double>(angle);
        return PlayedBox::packet(PacketFromBox::Status, payload.getBytes() + warnings);
    }

    PlayedBox box;
    double now = 10;
    std::map<const void*, std::wstring> shown;
    int countdowns = 0;
    std::string message;
    int durationMs = 0;
    bool isWarning = false;
    std::optional<SensorFusionClient> client;
};

TEST_F(NodrixClient, FindsTheBoxThatAnnouncesItself) {
    const int port = findFreePort();
    const std::jthread announcer([port](const std::stop_token& end) {
        for (; !end.stop_requested(); delay(5)) {
            PlayedBox::sendTo(port, "Somebody else", PlayedBox::stranger);
            PlayedBox::sendTo(port, "\0Here is Aurilon-Nodrix 2"s);
        }
    });
    start({"192.0.2.1", box.getControlPort(), box.dataPort, port, 10});
    EXPECT_TRUE(waitUntil([this] { return update(), !client->getIPAddress().empty(); }));
    EXPECT_EQ(client->getIPAddress(), PlayedBox::address);
    EXPECT_TRUE(isShown(L"Hint: Enter 127.0.0.2 in your"));
    EXPECT_TRUE(box.hears(registration));
}

TEST_F(NodrixClient, FindsABoxThatSendsBeforeItAnnouncesItself) {
    const int port = findFreePort();
    start({PlayedBox::stranger, box.getControlPort(), box.dataPort, port, 10});
    const std::string record = PlayedBox::packet(Acceleration_Data(1, 0, 0));
    box.send(record);  // after a former registration
    EXPECT_FALSE(update());
    PlayedBox::sendTo(port, "Aurilon-Nodrix");
    update();
    EXPECT_EQ(client->getIPAddress(), PlayedBox::address);
    EXPECT_TRUE(box.hears(registration));
    box.send(record);
    EXPECT_TRUE(update());
}

TEST_F(NodrixClient, RegistersWithEachConnectionAndSignsOff) {
    connect();
    EXPECT_TRUE(box.hears("PREA\x04\x04POST"));
    box.hangUp();
    EXPECT_TRUE(box.hears(registration));
    update();
    client.reset();
    EXPECT_TRUE(box.hears("PREA\x03\x03POST"));
    EXPECT_FALSE(isShown(L"disconnected"));
}

TEST_F(NodrixClient, TakesWhatTheBoxSendsAndNothingOfAStranger) {
    connect();
    const std::string record = PlayedBox::packet(Acceleration_Data(2, 0, 0));
    box.send(PlayedBox::packet(Acceleration_Data(1, 0, 0)) + record.substr(0, 9));
    box.send(PlayedBox::packet(Acceleration_Data(666, 0, 0)), PlayedBox::stranger);
    box.send(record.substr(9) + status("\x03\0\x19\0\x01\xFF"s));
    box.send(PlayedBox::packet(Acceleration_Data(std::numeric_limits<double>::infinity(), 0, 0)));
    box.send(PlayedBox::packet(PacketFromBox::Details, "\x02\0\0\0okay"s));
    box.send(PlayedBox::packet(PacketFromBox::Message, "\x01\x88\x13\0\0\x03\0\0\0Hot"s));
    EXPECT_TRUE(update());
    EXPECT_EQ(getX(), 2);
    EXPECT_EQ(client->getSupportedDataTypes(), std::vector{ISensorData::ACCELERATION});
    EXPECT_EQ(client->getWarning(ISensorData::ACCELERATION), ISensor::GOOD);
    EXPECT_EQ(client->getWarning(ISensorData::ATTITUDE), ISensor::WRONG);
    EXPECT_EQ(client->getWarning(ISensorData::HEADING), ISensor::MAYBE_WRONG);
    EXPECT_EQ(client->getInstallationCalibration(), (InstallationAngles{1.5, -90, 3}));
    EXPECT_EQ(client->getCalibrationVersion(), 7);
    EXPECT_TRUE(client->manualGyroCalibrationDone());
    EXPECT_EQ(client->getSensorDetails(), "External Nodrix:\nok");
    EXPECT_EQ(std::tie(message, durationMs, isWarning), std::tuple("Hot", 5000, true));
}

TEST_F(NodrixClient, KeepsWhatItKnowsThroughShortPackets) {
    connect();
    box.send(PlayedBox::packet(Acceleration_Data(2, 0, 0)) + status(""));
    for (int type = 0; type < 5; ++type)
        for (std::size_t size = 0; size < 25; ++size)
            box.send(PlayedBox::packet(static_cast<PacketFromBox>(type), std::string(size, '\x03')));
    box.send("PREA\0POST"s);
    update();
    EXPECT_EQ(getX(), 2);
    EXPECT_EQ(client->getInstallationCalibration(), (InstallationAngles{1.5, -90, 3}));
    EXPECT_EQ(client->getSensorDetails(), "Details not received yet.\n");
    EXPECT_EQ(message, "");
}

TEST_F(NodrixClient, WarnsOfSilenceAndTellsTheSpeedAgainAfterIt) {
    connect();
    client->setFallbackSpeed(120);
    const std::string speed = "PREA\x01\0\0\0\0\0\0\x5E\x40\x9FPOST"s;
    EXPECT_TRUE(box.hears(speed));
    Traffic_Data traffic;
    traffic.targets[7].icaoAddress = 7;
    LocGs_Data beam(true);
    beam.amplitude90Hz = 1;
    box.send(PlayedBox::packet(std::move(traffic)) + PlayedBox::packet(std::move(beam)));
    EXPECT_TRUE(update());
    EXPECT_EQ(dynamic_cast<LocGs_Data&>(*client->getData(ISensorData::LOCALIZER)).amplitude90Hz, 1);
    EXPECT_TRUE(client->isNew(ISensorData::LOCALIZER) && client->isNew(ISensorData::TRAFFIC));
    box.send(status("\x03\0"s));
    EXPECT_FALSE(update());
    EXPECT_FALSE(client->isNew(ISensorData::LOCALIZER) || client->isNew(ISensorData::TRAFFIC));
    now += 1.9;
    update();
    EXPECT_EQ(client->getWarning(ISensorData::ACCELERATION), ISensor::GOOD);

    now += 0.2;
    update();
    for (int type = 0; type < ISensorData::typeCount; ++type)
        EXPECT_EQ(client->getWarning(static_cast<ISensorData::Type>(type)), ISensor::WRONG);
    EXPECT_EQ(client->getSensorDetails(), "External Nodrix: DISCONNECTED\n");
    EXPECT_TRUE(isShown(L"Nodrix disconnected"));

    box.send(PlayedBox::packet(Acceleration_Data(1, 0, 0)));
    EXPECT_TRUE(update());
    EXPECT_TRUE(isShown(L"Nodrix connected"));
    EXPECT_FALSE(isShown(L"Nodrix disconnected"));
    EXPECT_TRUE(box.hears(speed));
}

TEST_F(NodrixClient, NeedNotVouchForWhatItOnlyPassesOn) {
    connect();
    const auto judge = [this](const std::string& levels) {
        box.send(status(levels));
        update();
    };
    const auto getWarnings = [this] {
        return std::array{client->getWarning(ISensorData::ATTITUDE), client->getWarning(ISensorData::HEADING),
                          client->getWarning(ISensorData::TRAFFIC),
                          client->getWarning(ISensorData::LOCALIZER)};
    };
    using enum ISensor::WarningLevel;
    for (int flight = 0; flight < 2; ++flight) {
        now += 2.1;
        update();
        box.send(PlayedBox::packet(Traffic_Data()) + PlayedBox::packet(LocGs_Data(true)));
        update();
        EXPECT_EQ(getWarnings(), (std::array{WRONG, WRONG, WRONG, WRONG})) << "it hasn't spoken yet";
        judge("\x01\0"s);
        EXPECT_EQ(getWarnings(), (std::array{GOOD, WRONG, GOOD, GOOD}));
        judge("\x10\x02"s);
        judge("\x01\0"s);
        EXPECT_EQ(getWarnings(), (std::array{GOOD, WRONG, GOOD, WRONG})) << "its word counts";
    }
}

TEST_F(NodrixClient, LosesNoUplinkThatComesWithAnother) {
    connect();
    const auto send = [this](std::uint8_t byte) {
        UATUplink_Data uplink;
        uplink.packages = {{byte}};
        box.send(PlayedBox::packet(std::move(uplink)));
    };
    const auto receive = [this] {
        update();
        return dynamic_cast<UATUplink_Data&>(*client->getData(ISensorData::UAT_UPLINK)).packages;
    };
    send(1);
    send(2);
    EXPECT_EQ(receive(), (std::vector<UATUplinkPackage>{{1}, {2}}));
    send(3);
    EXPECT_EQ(receive(), std::vector<UATUplinkPackage>{{3}});
}

TEST_F(NodrixClient, CountsDownOnlyForACalibrationThatWasSent) {
    start({"no address", 0, box.dataPort, 65536, 0});
    client->OnCalibrationEvent(ISensorFusion::GYRO_RATE_CALIBRATION, {});
    EXPECT_EQ(countdowns, 0);

    connect();
    client->OnCalibrationEvent(ISensorFusion::SET_INSTALLATION_ANGLES, std::array{0.0, 0.0, 2.0});
    client->OnCalibrationEvent(ISensorFusion::GYRO_RATE_CALIBRATION, {});
    EXPECT_TRUE(box.hears("PREA\0\x01\x03"s + std::string(23, '\0') + "\x40\x44POST"));
    EXPECT_TRUE(box.hears("PREA\0\0\0\0POST"s));
    EXPECT_EQ(countdowns, 1);
}

TEST_F(NodrixClient, TellsWhatThePilotHasDecidedAlsoToABoxThatWasUnplugged) {
    connect();
    const std::string angles = "PREA\0\x01\x03"s + std::string(23, '\0') + "\x40\x44POST",
                      revert = "PREA\0\x02\0\x02POST"s, save = "PREA\0\x03\0\x03POST"s;
    const auto tryAngles = [this] {
        client->OnCalibrationEvent(ISensorFusion::SET_INSTALLATION_ANGLES, std::array{0.0, 0.0, 2.0});
    };
    const auto unplug = [this] {
        box.hangUp();
        ASSERT_TRUE(waitUntil([this] { return update(), !client->isConnected(); }));
    };
    const auto learns = [this](const std::string& bytes) {
        return waitUntil([&] { return update(), box.listen().find(bytes) != std::string::npos; }) &&
               box.hears(bytes);
    };

    unplug();
    tryAngles();
    client->OnCalibrationEvent(ISensorFusion::SAVE_INSTALLATION_ANGLES, {});
    EXPECT_TRUE(learns(angles) && learns(save));
    unplug();
    EXPECT_TRUE(learns(angles) && learns(save)) << "it may have been unplugged before anybody noticed";
    unplug();
    client->OnCalibrationEvent(ISensorFusion::REVERT_INSTALLATION_ANGLES, {});
    EXPECT_TRUE(learns(angles) && learns(save)) << "he has only looked at them once more";

    now += 5;
    update();
    tryAngles();
    EXPECT_TRUE(learns(angles));
    unplug();
    client->OnCalibrationEvent(ISensorFusion::REVERT_INSTALLATION_ANGLES, {});
    ASSERT_TRUE(waitUntil([&] { return update(), box.listen().find(revert) != std::string::npos; }));
    EXPECT_EQ(box.listen().find(angles), std::string::npos);
    EXPECT_EQ(box.listen().find(save), std::string::npos);
}

TEST(RadioClient, HasARecordOfEachSignalUntilSilence) {
    PlayedBox box;
    double now = 10;
    RadioClient radio(PlayedBox::address, box.getControlPort(), box.dataPort, [&now] { return now; });
    ASSERT_TRUE(box.hears(registration));
    radio.Update();
    EXPECT_TRUE(radio.getRecords().empty());

    LocGs_Data localizer(true);
    localizer.amplitude90Hz = 0.25f;
    box.send(PlayedBox::packet(std::move(localizer)) + PlayedBox::packet(Acceleration_Data()));
    box.send(PlayedBox::packet(LocGs_Data(false)), PlayedBox::stranger);
    radio.Update();
    ASSERT_EQ(radio.getRecords().size(), 1u);
    EXPECT_EQ(dynamic_cast<LocGs_Data&>(*radio.getRecords()[0]).amplitude90Hz, 0.25f);

    now += 2.1;
    radio.Update();
    EXPECT_TRUE(radio.getRecords().empty());
}

}  // namespace
