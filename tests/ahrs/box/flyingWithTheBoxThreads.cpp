// From the main menu to the sensor box, and from its datagrams to the needles.

#include "ahrs/box/FlyingBox.h"
#include "ahrs/sensor/FlightStateIMUFactory.h"
#include "ahrs/sensor/fusionSources.h"
#include "panels/instruments/Altimeter.h"
#include "panels/instruments/Compass.h"
#include "panels/instruments/SpeedIndicator.h"
#include "sensors/core/ISensorDataReceiver.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/sensorSettings.h"
#include "sensors/records/LocGs_Data.h"
#include "support/Pilot.h"

namespace {

class WithTheBox : public Pilot {
protected:
    WithTheBox() { factory.setNodrixAddress(box.getAddress()); }

    /// From now on the client's time passes only when it waits, and then at once. Meanwhile the user is
    /// impatient.
    void handInTheTime() {
        factory.setNodrixClock({.getSecs = [this] { return now; },
                                .delay =
                                    [this](std::uint32_t ms) {
                                        now += ms / 1000.0;
                                        window.click(at(L"Cancel")().value());
                                        postKey(engine::KeyBrowserBack);
                                    }});
    }

    /// Boxes take a frame to go.
    static Place later(Place next) {
        return [next, frames = 0]() mutable { return ++frames < 3 ? std::nullopt : next(); };
    }
    Place atProfile() { return later(at(L"Pelmar Radezori Nodrix")); }

    /// As soon as the box has taken that roll on trial and the screen shows it.
    Place withRoll(double degrees, Place next) {
        return [this, degrees, next = later(next)] {
            return box.getState().trial.roll == degrees ? next() : std::nullopt;
        };
    }
    Place atRollPlus() {
        return [this] {
            const int style = context.skin->getButtonStyle("roll_rightNormal");
            return window.gui.getRootGUIElement()
                ->getElementFromId(style, true)
                ->getAbsolutePosition()
                .getCenter();
        };
    }

    bool awaitHeading(Trust trust) {
        return waitUntil([&] {
            sensors.Update();
            return Compass::getHeading(sensors).trust == trust;
        });
    }

    FlyingBox box;
    SensorManager& sensors = *context.sensorManager;
    FlightStateIMUFactory& factory = dynamic_cast<FlightStateIMUFactory&>(*sensors.getSensorFactories()[0]);
    double now = 10;  // no data port is opened in the first 3 s
};

TEST_F(WithTheBox, TheProfileIsRefusedUntilTheBoxAnswersAndThenFeedsTheInstruments) {
    const Place switchOn = [this] {
        const auto place = answering(L"Error: Nodrix not connected.")();
        if (!place) return place;
        EXPECT_EQ(IniFile(home.path("data/config.ini")).get("S1", "configMode"), "");
        box.isOn = true;
        return place;
    };
    tapPlacesInDialog(window, {atProfile(), switchOn, atProfile()});
    type(irr::KEY_F7);
    ASSERT_TRUE(window.device.run());
    EXPECT_EQ(IniFile(home.path("data/config.ini")).get("S1", "configMode"), "NODRIX");

    ASSERT_TRUE(awaitHeading(Trust::Good));
    EXPECT_NEAR(Compass::getHeading(sensors).degrees, 90, 0.1);
    EXPECT_NEAR(SpeedIndicator::getSpeed(sensors).knots, 100, 0.1);
    EXPECT_NEAR(Altimeter::getHands(sensors, *context.unitConverter).thousands, 36, 0.1);
    EXPECT_EQ(sensors.getDefaultData<Position_Data>(ISensorData::POSITION)->latitude, 48);
    const Traffic_Data* traffic = nullptr;  // new with the box's next packet: the first one connected it
    ASSERT_TRUE(waitUntil([&] {
        sensors.Update();
        return (traffic = sensors.getDefaultData<Traffic_Data>(ISensorData::TRAFFIC)) != nullptr;
    }));
    EXPECT_EQ(traffic->targets.at(0xABCDEF).name, "DEXYZ");
    EXPECT_TRUE(waitUntil([&] { return box.getState().fallbackSpeedKnots == 120; }));

    box.isOn = false;
    EXPECT_TRUE(awaitHeading(Trust::None));
    EXPECT_TRUE(isNodrixInReach(context, box.getAddress())) << "a second client would disturb the first";
    box.isOn = true;
    EXPECT_TRUE(awaitHeading(Trust::Good));
}

TEST_F(WithTheBox, AllElseFliesOnWhileItIsLookedFor) {
    struct : ISensorDataReceiver {
        void OnSensorUpdate(SensorManager&) override { ++updates; }
        int updates = 0;
    } receiver;
    sensors.registerSensorDataReceiver(receiver);
    IniFile settings;
    setSensorCount(settings, 2);
    setFactory(settings, 1, 0, FlightStateIMU::name);
    settings.set(getSensorSection(1), "configMode", "NODRIX");
    sensors.setAllPossibleDefaults(settings, 1);
    const auto updateAndTap = [&](std::vector<Place> places) {
        receiver.updates = 0;
        tapPlacesInDialog(window, std::move(places));
        sensors.Update();
        ASSERT_TRUE(window.device.run());
        EXPECT_GE(receiver.updates, 3);
    };

    sensors.loadSensorSettingsFromIni(settings);
    updateAndTap({later(answering(L"Looking for the Nodrix.", L"Cancel"))});
    updateAndTap({later(at(L"GPS / GNSS only"))});

    // The error goes when it is no longer true.
    sensors.loadSensorSettingsFromIni(settings);
    const Place switchOn = [this]() -> std::optional<irr::core::position2di> {
        const bool isRefused = isSaid(L"Error: Nodrix not connected.");
        if (isRefused) box.isOn = true;
        if (isRefused || !box.isOn) return {};
        return irr::core::position2di(1, 1);
    };
    updateAndTap({switchOn});
    EXPECT_TRUE(awaitHeading(Trust::Good));
    sensors.unregisterSensorDataReceiver(receiver);
}

TEST_F(WithTheBox, HandsOnWhatOnlyTheRadioBoxHasReceived) {
    PlayedBox radio;
    NodrixAddress address = box.getAddress();
    address.radioControlPort = radio.getControlPort();
    address.radioDataPort = radio.dataPort;
    factory.setNodrixAddress(address);
    box.isOn = true;
    handInTheTime();
    tapPlacesInDialog(window, {atProfile()});
    type(irr::KEY_F7);
    ASSERT_TRUE(awaitHeading(Trust::Good));
    ASSERT_TRUE(radio.hears("PREA\x02\x02POST"));

    box.isOn = false;
    delay(50);  // it may be sending
    ISensor& sensor = *sensors.getDefaultSensor(ISensorData::LOCALIZER);
    ASSERT_TRUE(waitUntil([&sensor] { return !sensor.Update(); }));
    radio.send(PlayedBox::packet(LocGs_Data(true)));
    EXPECT_TRUE(sensor.Update()) << "else nobody records or forwards it";
    EXPECT_TRUE(sensor.lastTimeUpdated(ISensorData::LOCALIZER));
}

TEST_F(WithTheBox, CalibratesItByTaps) {
    box.isOn = true;
    handInTheTime();
    tapPlacesInDialog(window, {atProfile()});
    type(irr::KEY_F7);
    ASSERT_TRUE(awaitHeading(Trust::Good));

    tapAndAnswer(L"Calib.", {later(atRollPlus()), withRoll(1, at(L"Cancel"))});
    EXPECT_TRUE(waitUntil([&] { return box.getState().trial.roll == 0; }));

    const double start = now;
    tapAndAnswer(L"Calib.",
                 {later(atRollPlus()), withRoll(1, atRollPlus()), withRoll(2, at(L"Calibrate Gyro")),
                  answering(L"Do you whish to calibrate?", L"Yes"), later(at(L"OK"))});
    EXPECT_GE(now - start, 15) << "the box needs that long at rest";
    EXPECT_TRUE(waitUntil([&] { return box.getState().saved == InstallationAngles{0, 0, 2}; }));
    EXPECT_EQ(box.getState().gyroCalibrations, 1);
    EXPECT_TRUE(awaitHeading(Trust::Good));
}

}  // namespace
