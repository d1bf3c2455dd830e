/*
 * Covers how the attitude sensor reads its settings, asks the user for a mode or a calibration,
 * and stores what was confirmed. The fixture loads the sensor from an IniFile and updates it
 * through the SensorManager. Where a dialog holds the program until it is closed, the taps are
 * queued before it opens; other questions are answered directly between updates. TiltedDevice
 * stands in for the hardware on the calibration screen.
 */
#include "ahrs/screens/CalibrationScreen.h"
#include "ahrs/sensor/FlightStateIMUFactory.h"
#include "gui/CMBox.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/sensorSettings.h"
#include "sensors/records/Acceleration_Data.h"
#include "support/Pilot.h"

namespace {

TEST(AttitudeSettings, ReadModeAndEstimatorFromOneNumber) {
    // Entry, mode and estimator. One number encodes both: 1 and 11 are mode 1 with the estimators
    // 0 and 10, 12 and 22 the same for mode 2, so the estimator is the entry less 1 or less 12. An
    // entry of -1 ends up at mode 1 with estimator 2.
    const int cases[][3] = {{0, 0, 3},  {1, 1, 0},  {11, 1, 10}, {12, 2, 0}, {22, 2, 10},
                            {23, 3, 0}, {24, 4, 1}, {25, 5, 2},  {26, 5, 3}, {-1, 1, 2}};
    for (const auto& [entry, mode, type] : cases) {
        IniFile ini;
        ini.set("S", "lmodeSelected", std::to_string(entry));
        const FusionSettings settings = readFusionSettings(ini, "S");
        EXPECT_EQ(static_cast<int>(settings.estimationMode), mode) << entry;
        EXPECT_EQ(settings.estimatorType, type) << entry;
    }
}

TEST(AttitudeSettings, AskTheUserUnlessTheModeIsSpeltExactly) {
    // The comparison minds the case: "nodrix" gives 0, not 1.
    for (const auto& [text, mode] : {std::pair{"NODRIX", 1}, {"EXT_GNSS_ONLY", 5}, {"nodrix", 0}, {"", 0}}) {
        IniFile ini;
        ini.set("S", "configMode", text);
        EXPECT_EQ(readConfigMode(ini, "S"), mode) << text;
    }
}

/// A device at rest.
class TiltedDevice final : public ISensorFusion {
public:
    bool Update(std::string&, int&, bool&) override { return true; }
    bool isNew(ISensorData::Type) const override { return true; }
    ISensorData* getData(ISensorData::Type) override {
        // Gravity as felt in the true installation, corrected by the angles on trial. Once both
        // agree, the matrices cancel out and (0, -gravity, 0) remains, as in a level device.
        const auto felt = createInstallationMatrix(trial) *
                          createInstallationMatrix(installed).getTranspose() *
                          irr::core::vector3d<double>(0, -gravity, 0);
        // Points into the device, so the next call overwrites what an earlier one returned.
        return &(acceleration_ = {felt.X, felt.Y, felt.Z});
    }
    bool isDataTypeSupported(ISensorData::Type) const override { return true; }
    std::vector<ISensorData::Type> getSupportedDataTypes() const override { return {}; }
    ISensor::WarningLevel getWarning(ISensorData::Type) const override { return ISensor::GOOD; }
    std::string getSensorDetails() const override { return ""; }
    void setFallbackSpeed(double) override {}
    // Angles are tried first and saved by an event of their own; reverting goes back to the last
    // saved ones. The values arrive in the order of the fields of InstallationAngles.
    void OnCalibrationEvent(CALIBRATION_EVENT event, std::span<const double> values) override {
        if (event == GYRO_RATE_CALIBRATION) ++gyroCalibrations;
        if (event == SET_INSTALLATION_ANGLES) trial = {values[0], values[1], values[2]};
        if (event == REVERT_INSTALLATION_ANGLES) trial = saved;
        if (event == SAVE_INSTALLATION_ANGLES) saved = trial;
    }
    int getCalibrationVersion() const override { return 0; }
    InstallationAngles getInstallationCalibration() const override { return told.value_or(trial); }
    bool manualGyroCalibrationDone() const override { return false; }

    InstallationAngles installed{10, 0, -20};
    // A value far from 9.81 makes the device look as if it were not at rest.
    double gravity = 9.81;
    InstallationAngles trial, saved;
    // While set, the device keeps answering with these angles, whatever was sent to it.
    std::optional<InstallationAngles> told;  // until it tells of others
    int gyroCalibrations = 0;

private:
    Acceleration_Data acceleration_;
};

class AttitudeSensor : public Pilot {
protected:
    // Sets up sensor 1 in the given mode. Calling it again replaces the sensors, and with them
    // what they remember of questions already asked.
    void load(const char* mode) {
        IniFile ini;
        setSensorCount(ini, 2);
        setFactory(ini, 1, 0, FlightStateIMU::name);
        ini.set(getSensorSection(1), "configMode", mode);
        sensors.setAllPossibleDefaults(ini, 1);
        sensors.loadSensorSettingsFromIni(ini);
    }
    /// Boxes take a frame to go.
    void willTap(std::vector<Place> places) {
        for (Place& place : places)
            place = [next = place, frames = 0]() mutable { return ++frames < 3 ? std::nullopt : next(); };
        tapPlacesInDialog(window, std::move(places));
    }
    // Finds a button without a text by its style. The search runs at the moment of the tap and in
    // the last child of the root, which is the window in front.
    Place atStyle(const char* style) {
        return [this, style] {
            const auto* root = *window.gui.getRootGUIElement()->getChildren().getLast();
            return root->getElementFromId(context.skin->getButtonStyle(style), true)
                ->getAbsolutePosition()
                .getCenter();
        };
    }

    SensorManager& sensors = *context.sensorManager;
};

TEST_F(AttitudeSensor, AsksForASourceUntilOneWorks) {
    load("ASK_USER");
    ISensor& sensor = *sensors.getDefaultSensor(ISensorData::ATTITUDE);
    // Until a mode is chosen the sensor has no source: it has no details to show and calls its
    // attitude wrong, but does not complain about a localizer.
    EXPECT_EQ(sensor.getSensorDetails(), "n/A");
    EXPECT_EQ(sensor.getWarning(ISensorData::ATTITUDE), ISensor::WRONG);
    EXPECT_EQ(sensor.getWarning(ISensorData::LOCALIZER), ISensor::GOOD);

    // The first choice is refused for want of sensors and the question comes back. The second
    // leads on to the choice of a source, which is confirmed as it stands.
    willTap({after([this] { EXPECT_TRUE(isSaid(L"GPS / GNSS: not available")); },
                   at(L"Internal Sensors with Attitude")),
             answering(L"does not have the required sensors"), at(L"GPS / GNSS only"),
             answering(L"Select source of gps data:", L"Ok")});
    for (int i = 0; i < 3; ++i) sensors.Update();
    ASSERT_TRUE(window.device.run());
    EXPECT_TRUE(sensor.isDataTypeSupported(ISensorData::POSITION));
    // Fixes alone supply a position but no attitude.
    EXPECT_EQ(sensor.getWarning(ISensorData::ATTITUDE), ISensor::WRONG);
}

TEST_F(AttitudeSensor, AsksBehindAQuestionThatIsOpen) {
    load("ASK_USER");
    showMessageBox(window.device, L"A logfile is in use.");
    // The older message has to be in front and is dismissed first; then the sensor's own question
    // can be reached.
    tapPlacesInDialog(window, {[this] {
                                   const auto* front =
                                       *window.gui.getRootGUIElement()->getChildren().getLast();
                                   EXPECT_TRUE(dynamic_cast<const CMBox*>(front));
                                   return at(L"OK")();
                               },
                               at(L"GPS / GNSS only")});
    sensors.Update();
    ASSERT_TRUE(window.device.run());
    EXPECT_FALSE(isSaid(L"A logfile is in use."));
}

TEST_F(AttitudeSensor, OffersACalibrationOnceAndMayGoWhileItAsks) {
    const auto fly = [this] {
        for (int i = 0; i < 4; ++i) sensors.Update();
    };
    load("INTERNAL_AHRS");
    fly();
    EXPECT_TRUE(isSaid(L"DO NOT TOUCH"));
    tapText(L"Cancel");
    fly();
    // Cancelling counts as an answer, so further updates do not ask again.
    EXPECT_FALSE(findText(L"Calibrate now"));

    load("INTERNAL_AHRS");
    showMessageBox(window.device, L"News");
    fly();
    EXPECT_FALSE(findText(L"Calibrate now")) << "under a finger on its way to the other box";
    tapText(L"OK");
    fly();
    EXPECT_TRUE(findText(L"Calibrate now"));
    // The sensor is replaced while its question is open, and the question has to vanish with it.
    load("INTERNAL_GNSS_ONLY");
    EXPECT_FALSE(findText(L"Calibrate now"));
}

TEST_F(AttitudeSensor, KeepsInstallationAnglesOnlyWhenConfirmed) {
    TiltedDevice device;
    // The button is found by its place, the fourth from the end of all buttons, so adding or
    // moving buttons on the screen can break this.
    const Place take = [this] {
        return findAll<irr::gui::IGUIButton>().end()[-4]->getAbsolutePosition().getCenter();
    };
    // Taking the angles finds pitch and roll from gravity, which says nothing about yaw; two taps
    // to the left make that 2. The gyroscope is calibrated once, as the first request is answered
    // with "No".
    willTap({take, atStyle("yaw_leftNormal"), atStyle("yaw_leftNormal"), at(L"Calibrate Gyro"), at(L"No"),
             at(L"Calibrate Gyro"), at(L"Yes"), at(L"OK")});
    CalibrationScreen(context, device).run();
    EXPECT_NEAR(device.saved.pitch, 10, 1e-3);
    EXPECT_NEAR(device.saved.roll, -20, 1e-3);
    EXPECT_EQ(device.saved.yaw, 2);
    EXPECT_EQ(device.gyroCalibrations, 1);

    // The device now insists on zero angles. Two taps still have to add up to a yaw of 2; if the
    // screen started from the device's answer each time, it would get 0 + 1 twice.
    device.told = InstallationAngles();
    willTap({atStyle("yaw_leftNormal"), atStyle("yaw_leftNormal"), at(L"OK")});
    CalibrationScreen(context, device).run();
    EXPECT_EQ(device.saved.yaw, 2) << "a tap is lost while the device is silent";

    // This empties the optional instead of setting zero angles, so the device tells its trial
    // angles again.
    device.told = {};
    device.gravity = 7;
    device.trial = device.saved = {};
    // With a gravity of 7 the angles are not taken, and the roll of 1 from the tap before is all
    // that has changed. It is checked before "Cancel" reverts it.
    const auto isTurned = [&] { EXPECT_EQ(device.trial, (InstallationAngles{0, 0, 1})); };
    willTap({atStyle("roll_rightNormal"), take, after(isTurned, at(L"Cancel"))});
    CalibrationScreen(context, device).run();
    EXPECT_TRUE(window.device.run());
    EXPECT_EQ(device.trial, InstallationAngles());

    device.gravity = 9.81;
    // Angles this close to zero have to be shown as a plain "0", without a sign or an exponent.
    device.installed = {-1e-7, 0, 1e-7};
    std::vector<std::wstring> angles;
    const auto readAngles = [&] {
        for (const auto* box : findAll<irr::gui::IGUIEditBox>()) angles.push_back(box->getText());
    };
    willTap({take, after(readAngles, at(L"Cancel"))});
    CalibrationScreen(context, device).run();
    EXPECT_EQ(angles, std::vector<std::wstring>(3, L"0"));
}

TEST_F(AttitudeSensor, WritesItsSettingsOnlyWhenConfirmed) {
    ISensorFactory& factory = *sensors.getSensorFactories()[0];
    IniFile ini;
    willTap({at(L"Cancel")});
    // Cancelling reports false and does not even create the section.
    EXPECT_FALSE(factory.setup(ini, "S"));
    EXPECT_FALSE(ini.isSectionAvailable("S"));

    ini.setFromString(
        "[S]\nAccSigma = 0.330000\ntimeout = 1500.7\nlmodeSelected = 25\nconfigMode = NODRIX\n");
    // The tap on the label switches the filter off, which shows below as "UseGPSFilter" 0.
    willTap({at(L"GPS Filter:"), at(L"Ok")});
    EXPECT_TRUE(factory.setup(ini, "S"));
    // Confirming writes the full set, with defaults for the keys that were absent. Numbers are put
    // into their short form, 0.330000 as 0.33, and the timeout loses its fraction without
    // rounding: 1500.7 becomes 1500.
    const IniFile::Section expected = {{"AccSigma", "0.33"},
                                       {"AngularSigma", "1.5"},
                                       {"FallbackSpeed", "120"},
                                       {"MagSigma", "0.33"},
                                       {"MaxAcc", "1"},
                                       {"RollContribution", "0.25"},
                                       {"UseGPSFilter", "0"},
                                       {"autoCalibFactor", "0.4"},
                                       {"autoCalibRecoveryTime", "36000"},
                                       {"configMode", "NODRIX"},
                                       {"gpsK", "1"},
                                       {"lmodeSelected", "25"},
                                       {"restAccThreshhold", "0.1"},
                                       {"restGyrThreshhold", "0.24"},
                                       {"slerpPerSecond", "0.7"},
                                       {"timeout", "1500"}};
    EXPECT_EQ(ini.getSection("S"), expected);
}

}  // namespace
