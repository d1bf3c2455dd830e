/*
 * Runs InternalSensorFusion with its real thread, but with a played clock, played sensors and a
 * calibration file in a temporary folder. Waiting on the main thread moves the clock and feeds the
 * source, so minutes of flight pass quickly. The tests go through start, failure, calibration and
 * shutdown, and compare the file afterwards. Since an engine may write its calibration when it is
 * destroyed, they destroy it before they look at what it has left.
 */
#include <random>

#include "PlayedSource.h"
#include "ahrs/fusion/InternalSensorFusion.h"
#include "ahrs/near.h"
#include "foundation/text/IniFile.h"
#include "support/TemporaryFolder.h"

using testing::HasSubstr;

namespace {

// The tests rely on these numbers: raw rates of -0.002 about X cancel the bias, and a pitch of 12
// appears in the attitude.
const std::string storedCalibration =
    "AccLenBias = 0.05\nGyroBias.X = 0.002\nGyroBias.Y = 0\nGyroBias.Z = 0\nPitch = 12\nRoll = 0\nYaw = 0\n";

/// Keeps what it is told to show.
struct Screens : IFusionScreens {
    explicit Screens(std::vector<std::wstring>& shown) : shown(shown) {}
    // No answer yet, which keeps an engine that asks for its source from starting.
    std::optional<GnssSource> askForGnssSource(const std::string&) override { return {}; }
    void printMessage(const std::wstring& text) override { shown.push_back(text); }
    void keepWindowAlive() override {}
    void showError(const std::wstring& text) override { shown.push_back(text); }
    // Refers to the fixture's list, so the texts can still be read when the engine and its screens
    // are gone.
    std::vector<std::wstring>& shown;
};

/// The engine with its thread. Time passes only when the main thread waits, and the sensors then read
/// `sample`.
class FusionEngine : public testing::Test {
protected:
    FusionEngine() { writeBytes(path, storedCalibration); }

    void make(bool hasSensors, const FusionSettings& settings = {}) {
        // The old engine has to end first: it may still save what it has learnt, and the new one
        // is to find that in the file. The pointer to its source is void from then on.
        engine.reset();
        source = nullptr;
        FusionPlatform platform;
        platform.calibrationPath = path;
        platform.extSensorConfigPath = folder.path("extSensorConfig.ini");
        platform.screens = std::make_unique<Screens>(shown);
        platform.getSecs = [this] { return now.load(); };
        // The engine calls this from both threads. Only the main thread may move the clock; any
        // other really sleeps for a moment, so that it neither spins nor makes time run.
        platform.delay = [this](std::uint32_t ms) {
            std::this_thread::get_id() == mainThread
                ? advance(ms)
                : std::this_thread::sleep_for(std::chrono::microseconds(100));
        };
        platform.createThread = [this](pthread_t& id, std::function<void()> function, bool joinable,
                                       int stack) {
            // With canStartThread unset this reports a failure without trying, as a system that
            // refuses a thread would.
            return canStartThread && createThread(id, std::move(function), joinable, stack);
        };
        if (hasSensors)
            platform.openSources = [this](const auto&, const auto&) {
                auto sensors = std::make_unique<PlayedSource>(true);
                // The engine owns the source. This pointer is for feeding it and is null until an
                // engine has opened its sources.
                source = sensors.get();
                return RawSources(nullptr, std::move(sensors));
            };
        engine = std::make_unique<InternalSensorFusion>(
            settings, createRotationEstimations(createRotationEstimationFactories(), now),
            std::move(platform));
    }

    void advance(std::uint32_t ms) {
        // The sample is played before the clock moves, so a pass that sees the new time also finds
        // the reading that belongs to it.
        sample.time = now + ms / 1000.0;
        if (source) source->play(sample);
        now = sample.time;
    }

    bool update() { return engine->Update(message, durationMs, isWarning); }

    /// Frames 50 ms apart, in each of which the thread has had a pass.
    void run(double secs) {
        for (const double end = now + secs; now < end;) {
            // The time of the raw record equals the clock only when the thread has had a pass at
            // this very time. The clock stands still during the wait, so the numbers can be
            // compared exactly.
            advance(50);
            while (!update() || get<Raw_Data>(ISensorData::RAW).deltaT1 != now) delay(0);
        }
    }

    template <class Record>
    const Record& get(ISensorData::Type type) {
        // The cast is unchecked: the caller has to name the record that belongs to the type.
        return *static_cast<Record*>(engine->getData(type));
    }
    void send(ISensorFusion::CALIBRATION_EVENT event, const std::vector<double>& values = {}) {
        engine->OnCalibrationEvent(event, values);
    }
    std::string stored(const char* key) { return IniFile(path).get("", key); }

    const TemporaryFolder folder;
    // Built from the folder, so it has to be declared after it.
    const std::string path = folder.path("calibration.ini");
    const std::thread::id mainThread = std::this_thread::get_id();
    // Atomic because the engine's thread reads the clock while the main thread moves it.
    std::atomic<double> now = 1;
    bool canStartThread = true;
    FlightSample sample{
        .acc = accAtRest, .gyro = {}, .mag = magIn(headingRotation(90)), .newFix = {}, .attitude = {}};
    PlayedSource* source = nullptr;
    std::vector<std::wstring> shown;
    std::string message;
    int durationMs = 0;
    bool isWarning = false;
    // Declared last so that it is destroyed first: its thread and its callbacks use the members
    // above until it has ended.
    std::unique_ptr<InternalSensorFusion> engine;
};

TEST_F(FusionEngine, SaysThatThisComputerHasNoSensorsAndShowsNoAttitude) {
    writeBytes(folder.path("extSensorConfig.ini"), "btDevice = GPS-1\nbtAddress = 00:11\n");
    make(false, {.externalGnss = true});
    EXPECT_EQ(engine->getSensorDetails(), "-");
    // The warnings have to be right even before the first update.
    EXPECT_EQ(engine->getWarning(ISensorData::GPS), ISensor::WRONG);
    run(0.2);

    for (const auto type :
         {ISensorData::ATTITUDE, ISensorData::HEADING, ISensorData::ACCELERATION, ISensorData::POSITION,
          ISensorData::ALTITUDE, ISensorData::GROUND_SPEED, ISensorData::VERTICAL_SPEED})
        EXPECT_EQ(engine->getWarning(type), ISensor::WRONG) << type;
    EXPECT_EQ(message, "Warning: Bad gps / Low pose accuracy.\nNo attitude: no motion sensor delivers data.");
    EXPECT_TRUE(isWarning);
    EXPECT_EQ(
        engine->getSensorDetails(),
        "external Bluetooth Sensor: GPS-1\nCONNECTION FAILURE\nRaw Accelerometer: not available\n"
        "Raw Gyroscope: not available\nRaw Magnetometer: not available\nPressure Sensor: not available\n"
        "GPS: not available\n");
    for (const auto type : engine->getSupportedDataTypes()) {
        const bool isMeasured =
            type != ISensorData::INSIDE_PRESSURE && type != ISensorData::INSIDE_TEMPERATURE;
        EXPECT_EQ(engine->isDataTypeSupported(type), isMeasured) << type;
    }

    // A calibration that fails for want of data must leave the stored bias as it was.
    send(ISensorFusion::GYRO_RATE_CALIBRATION);
    run(0.2);
    EXPECT_THAT(message, HasSubstr("calibration failed"));
    engine.reset();
    EXPECT_EQ(stored("GyroBias.X"), "0.002");
    EXPECT_EQ(stored("AccLenBias"), "0.05");
}

TEST_F(FusionEngine, TriesAndKeepsInstallationAngles) {
    // With only a hundredth of the error left after a second, the attitude settles within the few
    // seconds of each run.
    make(true, {.slerpPerSecond = 0.01});
    sample.gyro.X = -0.002;
    run(4);
    const auto attitude = [&] { return get<Attitude_Data>(ISensorData::ATTITUDE).orientation; };
    EXPECT_THAT(attitude(), IsAttitude(90, 12, 0, 0.1));
    EXPECT_NEAR(get<Heading_Data>(ISensorData::HEADING).heading, 90, 0.1);

    // The values are pitch, yaw and roll. They take effect at once, replacing the stored pitch of
    // 12, but are not written until they are saved.
    send(ISensorFusion::SET_INSTALLATION_ANGLES, {0, 0, 5});
    run(6);
    EXPECT_THAT(attitude(), IsAttitude(90, 0, 5, 0.1));
    send(ISensorFusion::REVERT_INSTALLATION_ANGLES);
    EXPECT_EQ(engine->getInstallationCalibration(), (InstallationAngles{12, 0, 0}));
    send(ISensorFusion::SET_INSTALLATION_ANGLES, {1, 2, 3});
    // Angles that are no numbers are refused as a whole: saving afterwards still writes the roll
    // of 3, not 0.
    send(ISensorFusion::SET_INSTALLATION_ANGLES, {NAN, 0, 0});
    EXPECT_EQ(stored("Roll"), "0");
    send(ISensorFusion::SAVE_INSTALLATION_ANGLES);
    EXPECT_EQ(stored("Roll"), "3");
    EXPECT_EQ(stored("GyroBias.X"), "0.002");
}

TEST_F(FusionEngine, CalibratesTheGyroscopeOnRequest) {
    make(true);
    sample.gyro.Y = 0.01;
    sample.acc.Y = -9.7;
    run(0.2);
    const double start = now;
    send(ISensorFusion::GYRO_RATE_CALIBRATION);
    // The call blocks for 5 s of countdown and 10 s of measuring. They pass in the played clock,
    // as the waiting is done on the main thread.
    EXPECT_NEAR(now - start, 15, 0.01);
    EXPECT_TRUE(engine->manualGyroCalibrationDone());
    EXPECT_EQ(shown.front(), L"The gyro rate calibration is starting in 5 seconds...");
    // The five messages before this one count down to the start.
    EXPECT_EQ(shown[5],
              L"Gyro rate calibration in progress...\nDo not touch, move or rotate the tablet.\n10 seconds "
              L"remaining...");
    // The bias is what has to be added to a reading, hence the minus. The length is 9.81 - 9.7 =
    // 0.11.
    EXPECT_EQ(stored("GyroBias.Y"), "-0.01");
    EXPECT_EQ(stored("AccLenBias"), "0.11");

    run(0.2);
    EXPECT_THAT(get<Raw_Data>(ISensorData::RAW).gyr, IsNear({}));
    // The source gets the inverse of the installation angles, so the pitch of 12 appears as -12.
    EXPECT_THAT(source->getCalibration().installation, IsAttitude(0, -12, 0));
}

TEST_F(FusionEngine, KeepsWhatItHasLearntForTheNextStart) {
    const Vector3d iron(20, -35, 8);
    make(true);
    sample.gyro.Z = 0.003;
    // Long enough at rest for the bias to be measured without being asked for.
    run(18);
    for (int i = 0; i < 20; ++i) {
        sample.mag = iron + magIn(makeAttitude(i * 37, i * 11, i * 23));
        run(0.05);
    }
    // Replacing the engine ends the first one, which saves without a request. The second must hand
    // the learnt values to its source.
    make(true);
    run(0.2);
    // The measured bias replaces the stored one, so nothing is left of the 0.002 about X.
    EXPECT_THAT(source->getCalibration().bias.gyro, IsNear({0, 0, -0.003}));
    EXPECT_THAT(source->getCalibration().magOffset, IsNear(-iron, 1));
}

TEST_F(FusionEngine, LeavesTheStoredCalibrationAloneWhenItHasLearntNothing) {
    const std::string withMagSample =
        storedCalibration + "magCount = 1\nmag[0].X = 20\nmag[0].Y = -35\nmag[0].Z = 8\n";
    // Each entry is what happens to an engine without sensors between its making and its end, from
    // nothing at all to a failed calibration.
    const std::function<void()> lives[] = {
        [] {},
        [this] { update(); },
        [this] { run(0.2); },
        [this] { send(ISensorFusion::SAVE_INSTALLATION_ANGLES); },
        [this] { send(ISensorFusion::GYRO_RATE_CALIBRATION); },  // before there is a source
        [this] {
            run(0.2);
            send(ISensorFusion::GYRO_RATE_CALIBRATION);  // with a silent one
        },
        [this] {
            // Nothing sets this back, so this case has to stay the last.
            canStartThread = false;
            update();
        },
    };
    writeBytes(path, withMagSample);
    const std::string before = IniFile(path).toString();
    for (const auto& live : lives) {
        make(false);
        live();
        engine.reset();
        // Comparing parsed files lets the layout differ, but no key or value.
        ASSERT_EQ(IniFile(path).toString(), before) << "case " << &live - lives;
    }
}

TEST_F(FusionEngine, DoesNotUndoTheCalibrationOfItsSuccessor) {
    writeBytes(path, "");
    make(false);
    run(0.2);
    // The next make finds no engine to end, so both live at the same time and share the file.
    auto predecessor = std::move(engine);

    make(true);
    sample.gyro.Y = 0.01;
    run(0.2);
    send(ISensorFusion::GYRO_RATE_CALIBRATION);
    engine.reset();
    const std::string calibrated = readBytes(path);
    // The older engine ends last. It has learnt nothing and must not write its outdated values
    // over the new calibration.
    predecessor.reset();
    EXPECT_EQ(stored("GyroBias.Y"), "-0.01");
    EXPECT_EQ(readBytes(path), calibrated);
}

TEST_F(FusionEngine, StartsOverAfterAFailure) {
    make(true);
    engine.reset();
    make(true, {.askForGnssSource = true});
    // The question for a GNSS source gets no answer, so the update fails, and asking again must
    // not start the engine either.
    EXPECT_FALSE(update());
    EXPECT_FALSE(update()) << "the question is still open";
    make(true);
    EXPECT_EQ(readBytes(path), storedCalibration);

    canStartThread = false;
    EXPECT_FALSE(update());
    // A second try after a failed thread start must fail in the same way and not act as if the
    // engine ran.
    EXPECT_FALSE(update());
    EXPECT_EQ(shown.back(), L"Error: Sensor thread init failed.");
    // All start as true, so the check below proves that the engine has cleared them.
    bool gyroscope = true, accelerometer = true, magnetometer = true, gnss = true;
    engine->checkAvailable(gyroscope, accelerometer, magnetometer, gnss);
    EXPECT_FALSE(gyroscope || accelerometer || magnetometer || gnss);

    canStartThread = true;
    // The same engine recovers once threads can be started. This update still shows nothing, but
    // the run after it gets its passes.
    EXPECT_FALSE(update());
    run(0.1);
    engine->checkAvailable(gyroscope, accelerometer, magnetometer, gnss);
    EXPECT_TRUE(gyroscope && accelerometer && magnetometer && gnss);
    EXPECT_THAT(engine->getSensorDetails(), HasSubstr("GPS: available but not reliable\n"));
}

TEST_F(FusionEngine, LosesNoCalibrationWhateverIsDoneToItAndWhen) {
    sample.gyro.X = -0.002;  // so that measuring finds what is stored
    // The fixed seed gives the same actions in each run, so a failure can be repeated.
    std::mt19937 random(1);
    for (int life = 0; life < 30; ++life) {
        // About one life in four has no sensors. Over 30 lives each of the 6 modes and 11
        // estimator types has its turn.
        make(random() % 4 != 0, {.estimationMode = static_cast<EstimationMode>(life % 6),
                                 .estimatorType = static_cast<IRotationEstimationFactory::Type>(life % 11)});
        for (int actions = random() % 30; actions > 0; --actions) {
            // One number may trigger several actions: 38 sets angles, updates and runs, while 5
            // does nothing but ask for the details.
            const int action = random() % 40;
            if (action == 0) send(ISensorFusion::GYRO_RATE_CALIBRATION);
            if (action == 1) send(ISensorFusion::SAVE_INSTALLATION_ANGLES);
            if (action == 2) send(ISensorFusion::REVERT_INSTALLATION_ANGLES);
            // The pitch stays at the stored 12 and only the roll varies, so the check below holds
            // whether or not the angles get saved.
            if (action % 5 == 3) send(ISensorFusion::SET_INSTALLATION_ANGLES, {12, 0, 1.0 * action});
            if (action % 5 == 4) engine->setFallbackSpeed(action);
            if (action > 20) update();
            if (action > 35) run(0.1);
            EXPECT_FALSE(engine->getSensorDetails().empty());
        }
        engine.reset();
        ASSERT_EQ(stored("GyroBias.X"), "0.002") << life;
        ASSERT_EQ(stored("Pitch"), "12") << life;
    }
}

}  // namespace
