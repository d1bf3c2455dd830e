/*
 * Checks recording a flight to a file and playing it back, down to the bytes. record drives a
 * LogFileForwarder by moving nowMs on, play puts a LogFileSensor on the same path, and pass and
 * seek return the heading shown then, which mostly tells the time in the flight. Other tests build
 * files from toBytes and makeRecord to set times, gaps and damage exactly. A recording has to be
 * closed, at the end of its scope, before its index can be relied on, but files without one are
 * played as well.
 */
#include <sys/resource.h>

#include <cmath>
#include <csignal>
#include <set>

#include "devices/SensorBench.h"
#include "devices/logs/LogFileForwarder.h"
#include "devices/logs/LogFileSensor.h"
#include "devices/logs/LogFileSensorFactory.h"
#include "devices/logs/RawPlayer.h"
#include "devices/logs/logFormat.h"
#include "foundation/files/disk.h"
#include "sensors/core/TestSensor.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "support/TemporaryFolder.h"
#include "support/corruption.h"
#include "support/ownMounts.h"

using enum ISensorData::Type;

namespace {

std::string toBytes(std::initializer_list<std::uint32_t> numbers) {
    ByteWriter bytes;
    for (const std::uint32_t number : numbers) bytes.little<std::uint32_t>(number);
    return bytes.getBytes();
}

std::string makeRecord(std::uint32_t timeMs, ISensorData&& data) {
    // A record is its time, type and image length, then the image. A heading takes 12 + 12 = 24
    // bytes and an attitude 12 + 80 = 92; the offsets in the tests rest on that.
    const std::string image(data.serialize());
    return toBytes({timeMs, std::uint32_t(data.getType()), std::uint32_t(image.size())}) + image;
}

/// No file grows beyond the size while it lives.
class FullDisk {
public:
    explicit FullDisk(rlim_t size) {
        // The default action of SIGXFSZ ends the process. When it is ignored, the write fails with
        // an error instead.
        std::signal(SIGXFSZ, SIG_IGN);
        testing::internal::CaptureStdout();  // may be a file, too
        getrlimit(RLIMIT_FSIZE, &before_);
        // The hard limit stays as it is, so the destructor may raise the soft one again.
        const rlimit limit{size, before_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &before_);
        testing::internal::GetCapturedStdout();
    }

private:
    rlimit before_;
};

class LogFiles : public SensorBench {
protected:
    /// Ten passes a second. The heading tells the time of the flight in seconds.
    void record(int seconds, std::vector<int> resetSeconds = {}) {
        heading.heading = 0;
        // The recorder writes the state at its start already, so heading 0 stands at time 0 and
        // record(1) leaves 11 passes, not 10. Its destructor adds the index.
        LogFileForwarder recorder(host, path, {{ATTITUDE, &source}, {HEADING, &source}}, clock);
        for (int ms = 100; ms <= seconds * 1000; ms += 100) {
            nowMs += 100;
            heading.heading = ms / 1000.0;
            attitude.resetMode = ms % 1000 == 0 && std::ranges::count(resetSeconds, ms / 1000) ? 2 : 0;
            recorder.forward(source);
        }
    }

    LogFileSensor& play() {
        // sensors keeps a pointer to the player, so it has to let go before emplace destroys the
        // former one.
        sensors.unload();
        return player.emplace(host, sensors, path, ISensor::GOOD, clock);
    }
    /// The time of the flight that is shown then.
    double pass(int milliseconds) {
        nowMs += milliseconds;
        player->Update();
        return player->getData(HEADING) ? get<Heading_Data>(*player, HEADING).heading : -1;
    }
    double seek(float position) {
        player->setPlayPosition(position);
        return pass(0);
    }

    const TemporaryFolder folder;
    const std::string path = folder.path("flight.dat");
    TestSensor source{"source"};
    Heading_Data& heading = source.add(Heading_Data());
    Attitude_Data& attitude = source.add(Attitude_Data());
    std::optional<LogFileSensor> player;
    // An index offset of 0 means that there is no index yet. The 5 numbers take 20 bytes, and
    // there the first record begins.
    const std::string shortHeader = toBytes({1, 0, 2, ATTITUDE, HEADING});
};

}  // namespace

TEST_F(LogFiles, HaveTheirBytesAlsoWhenTheClockWraps) {
    // 25 ms after 0xFFFFFFF0 the 32-bit clock has wrapped to 9. Records keep that raw time, while
    // the index has the time since the start, 25.
    nowMs = 0xFFFFFFF0;
    {
        LogFileForwarder recorder(host, path, {{ATTITUDE, &source}, {HEADING, &source}}, clock);
        attitude.resetMode = 2;
        for (const int pauseMs : {15, 10}) {  // the first is too short
            nowMs += pauseMs;
            recorder.forward(source);
        }
        recorder.setPause(true);
        nowMs += 100;
        recorder.forward(source);
    }
    // The header has 3 + 21 numbers, 96 bytes. Two passes of 92 + 24 bytes follow, so the index
    // begins at 96 + 232 = 328.
    std::string expected = toBytes({1, 328, 21});
    for (std::uint32_t type = 0; type < 21; ++type) expected += toBytes({type});
    // The index is the count of records, a time and an offset for each, then the count of resets
    // and their places: entry 2, counted from 0, is the attitude with reset mode 2.
    expected += makeRecord(0xFFFFFFF0, Attitude_Data()) + makeRecord(0xFFFFFFF0, Heading_Data()) +
                makeRecord(9, Attitude_Data(attitude)) + makeRecord(9, Heading_Data()) +
                toBytes({4, 0, 96, 0, 188, 25, 212, 25, 304, 1, 2});
    EXPECT_EQ(readBytes(path), expected);

    calculateLogIndex(path);
    EXPECT_EQ(readBytes(path), expected);
}

TEST_F(LogFiles, PlayAtAnySpeedPauseAndLoop) {
    record(60);
    play();
    EXPECT_EQ(sensors.getPrimarySeekableSensor(), &*player);
    EXPECT_EQ(pass(0), 0);
    EXPECT_EQ(pass(1000), 1);
    EXPECT_EQ(getNewTypes(*player), (std::vector<int>{ATTITUDE, HEADING}));
    EXPECT_FALSE(player->getData(POSITION)) << "none was recorded";
    sensors.setPlaybackSpeed(2);
    EXPECT_EQ(pass(2000), 5);

    sensors.setPlaybackState(SensorManager::PAUSED);
    for (int i = 0; i < 10; ++i) EXPECT_EQ(pass(1000), 5);
    EXPECT_EQ(seek(1.5), 30);
    sensors.setPlaybackState(SensorManager::PLAYING);
    // At speed 2, 16 s of the clock are 32 s of flight: 30 + 32 - 60 = 2 after the loop.
    EXPECT_EQ(pass(16000), 2);
    EXPECT_EQ(get<Attitude_Data>(*player, ATTITUDE).resetMode, 1);

    sensors.setPlaybackLoop(false);
    EXPECT_EQ(pass(40000), 60);
    EXPECT_EQ(player->getPlayPosition(), 1);
    EXPECT_EQ(pass(5100), -1) << "the flight is over";
    sensors.setPlaybackState(SensorManager::AT_START);
    EXPECT_EQ(pass(40), 0);

    EXPECT_TRUE(player->OnCalibrate());
    EXPECT_EQ(host.playbackWindows, 1);
    EXPECT_EQ(host.notices.size(), 1U);
}

TEST_F(LogFiles, AgeAsTheyArePlayed) {
    std::string bytes = shortHeader;
    for (std::uint32_t second = 0; second <= 60; second += 2) {
        if (second <= 30) bytes += makeRecord(second * 1000, Heading_Data(second, 1));
        bytes += makeRecord(second * 1000, Attitude_Data());
    }
    writeBytes(path, bytes);
    play();
    sensors.setPlaybackSpeed(0.25f);
    // At a quarter of the speed, 8 s of the clock cover the 2 s between headings: after 15 s the
    // flight is at 3.75 s and shows 2. The heading stays live that long because its age is counted
    // in time of flight.
    for (int secs = 1; secs < 30; ++secs) EXPECT_EQ(pass(1000), secs / 8 * 2);
    sensors.setPlaybackState(SensorManager::PAUSED);
    EXPECT_EQ(pass(100000), 6);
    // 0.8 is 48 s, 18 s after the last heading, while attitudes go on. At 0.55, or 33 s, it is 3 s
    // old and still shown.
    EXPECT_EQ(seek(0.8f), -1) << "there was none there";
    EXPECT_EQ(seek(0.55f), 30);
    EXPECT_EQ(seek(0), 0);
    EXPECT_TRUE(player->getData(ATTITUDE));
}

TEST_F(LogFiles, GoBackToTheirStartFromALongPause) {
    {
        LogFileForwarder recorder(host, path, {{HEADING, &source}}, clock);
        for (int i = 1; i <= 21; ++i) {
            nowMs += i <= 20 ? 100 : 5000;
            heading.heading = i;
            recorder.forward(source);
        }
    }
    play();
    ASSERT_EQ(pass(4000), 20);
    sensors.setPlaybackState(SensorManager::AT_START);
    EXPECT_EQ(pass(40), 0);
}

TEST_F(LogFiles, BeginWithAllThatWasLive) {
    std::string bytes = toBytes({1, 0, 3, ATTITUDE, HEADING, POSITION});
    for (std::uint32_t ms = 0; ms <= 20000; ms += 100) {
        bytes += makeRecord(ms, Attitude_Data());
        if (ms % 1000 == 900) bytes += makeRecord(ms, Heading_Data(ms, 1));
        if (ms >= 4000) bytes += makeRecord(ms, Position_Data());
    }
    writeBytes(path, bytes);
    play();
    const auto expectStart = [&](const char* when) {
        // Playback stands at 0, yet shows the heading of 900 ms ahead of its time: 1000 ms later
        // it is still 900, not 1900. The position, first recorded at 4000 ms, is too far off to be
        // shown so.
        EXPECT_EQ(pass(0), 900) << when;
        EXPECT_TRUE(player->getData(ATTITUDE)) << when;
        EXPECT_FALSE(player->getData(POSITION)) << when << ": its source had yet to find it";
    };
    expectStart("at first");
    EXPECT_EQ(pass(1000), 900);
    EXPECT_EQ(pass(9000), 9900);
    EXPECT_TRUE(player->getData(POSITION));
    sensors.setPlaybackState(SensorManager::AT_START);
    expectStart("stopped");
    EXPECT_EQ(pass(100000), 900);

    sensors.setPlaybackState(SensorManager::PLAYING);
    EXPECT_EQ(pass(19000), 18900);
    pass(1100);
    expectStart("played again in a loop");
    sensors.setPlaybackState(SensorManager::PAUSED);
    EXPECT_EQ(seek(0.5), 9900);
    seek(0.01f);
    expectStart("taken back in a pause");
}

TEST_F(LogFiles, ShowWhatWasLiveAlsoBesideALongPause) {
    std::string bytes = shortHeader;
    for (const std::uint32_t second : {0, 1, 2, 3, 30, 31})
        bytes += makeRecord(second * 1000, Heading_Data(second, 1)) +
                 makeRecord(second * 1000 + 400, Attitude_Data());
    writeBytes(path, bytes);
    play();
    sensors.setPlaybackState(SensorManager::PAUSED);
    const float duration = 31.4f;
    // The seeks go to and fro. Nothing at all was recorded from 3.4 to 30 s, and at 20 s the
    // heading of 3 s has not aged away.
    for (const float second : {3.5f, 1.5f, 20.f, 2.f, 31.f, 3.9f, 0.3f})
        EXPECT_EQ(seek(second / duration), second == 20 ? 3 : std::floor(second)) << second;
}

TEST_F(LogFiles, LeaveNothingOutOnTheWay) {
    std::string bytes = shortHeader;
    for (std::uint32_t ms = 0; ms <= 60000; ms += 20)
        bytes += ms % 1000 == 500 ? makeRecord(ms, Heading_Data(ms, 1)) : makeRecord(ms, Attitude_Data());
    writeBytes(path, bytes);
    play();
    std::set<double> headings;
    // A pass of 36 ms goes over one or two records 20 ms apart, so an attitude may follow a
    // heading in the same pass and must not hide it. The 1639 passes reach 59004 ms, and the
    // headings from 500 to 58500 ms are 59.
    for (int ms = 0; ms < 59000; ms += 36) headings.insert(pass(36));
    EXPECT_EQ(headings.size(), 59U);
}

TEST_F(LogFiles, StopAtEachResetOnTheWayForward) {
    record(80, {20, 40});
    play();
    // 0.375 is 30 s, but a seek forward halts at the reset of 20 s, and a second call is needed to
    // get there. Going back to 5 s passes the reset without a halt.
    EXPECT_EQ(seek(0.375), 20);
    EXPECT_EQ(get<Attitude_Data>(*player, ATTITUDE).resetMode, 2);
    EXPECT_EQ(seek(0.375), 30);
    EXPECT_EQ(seek(0.0625), 5);
    EXPECT_EQ(pass(0), 5);
    for (const int second : {20, 40, 80}) EXPECT_EQ(seek(1), second);
}

TEST_F(LogFiles, PlayUpToWhereTheyWereCutOff) {
    std::string whole = shortHeader;
    for (std::uint32_t second = 0; second < 3; ++second)
        whole += makeRecord(5000 + second * 1000, Heading_Data(second, 1));
    const std::string next = makeRecord(8000, Heading_Data(3, 1));
    // The tails are nothing, part of a head, a head with 8 of its 12 image bytes, zeros, and a
    // head whose length plus its own 12 bytes overflows 32 bits to 0.
    const std::string ends[] = {"", next.substr(0, 5), next.substr(0, 20), std::string(100, '\0'),
                                toBytes({8000, HEADING, 0xFFFFFFF4})};
    sensors.setPlaybackLoop(false);
    for (const std::string& end : ends) {
        writeBytes(path, whole + end);
        play();
        EXPECT_EQ(seek(1), 2);
        // The index goes behind the damaged tail, which stays in the file. Its times count from
        // the first record, at 5000 ms, and its offsets go up by 24 from the 20 bytes of the
        // header.
        EXPECT_EQ(readBytes(path).substr(whole.size() + end.size()),
                  toBytes({3, 0, 20, 1000, 44, 2000, 68, 0}));
    }
}

TEST_F(LogFiles, TellOfAFullDiskAndPlayAlsoWhileItIsFull) {
    // The header, ten whole passes and 50 bytes of the eleventh. The first pass is at 0, so the
    // last whole heading is 0.9.
    constexpr std::size_t size = 96 + 10 * 116 + 50;
    {
        const FullDisk disk(size);
        record(5);
    }
    EXPECT_EQ(host.messagesSet, 1);
    EXPECT_EQ(host.messages.begin()->second.level, ISensorHost::RED);
    const std::string cut = readBytes(path);
    {
        const FullDisk disk(size + 40);  // for half the index
        play();
    }
    EXPECT_EQ(seek(1), 0.9);
    EXPECT_EQ(readBytes(path), cut);

    play();
    EXPECT_EQ(seek(1), 0.9);
    EXPECT_GT(readBytes(path).size(), cut.size());
}

TEST_F(LogFiles, EndWhileThereIsRoomForSettings) {
    inOwnMounts([this] {
        ASSERT_EQ(mount("none", folder.path().c_str(), "tmpfs", 0, "size=33m"), 0);
        LogFileForwarder recorder(host, path, {{HEADING, &source}}, clock);
        // After a failure the loop still adds 1 to the heading before it ends. If the try with 500
        // fails, heading is 501 and the last one recorded is 499.
        for (heading.heading = 0; heading.heading < 100000 && !recorder.fail(); ++heading.heading) {
            nowMs += 100;
            recorder.forward(source);
        }
        EXPECT_EQ(host.getText(), L"Recording stopped: its disk is nearly full");
        EXPECT_GE(std::filesystem::space(folder.path()).available, roomForSettings - 4096);
        std::ifstream file(path, std::ios::binary);
        // The recorder is still alive here, so the index was written when it stopped, not by its
        // destructor.
        EXPECT_GT(LogHeader::read(file).value().indexOffset, 0u) << "there was room for the index, too";
        play();
        EXPECT_EQ(seek(1), heading.heading - 2) << "the one before the last try";
    });
}

TEST_F(LogFiles, PlayWithoutTheEndOfTheirIndex) {
    record(5);
    const std::string bytes = readBytes(path);
    writeBytes(path, bytes.substr(0, bytes.size() - 10));
    play();
    EXPECT_EQ(seek(1), 5);
}

TEST_F(LogFiles, TellOfAFolderThatIsMissing) {
    EXPECT_TRUE(
        LogFileForwarder(host, folder.path("missing/flight.dat"), {{HEADING, &source}}, clock).fail());
    EXPECT_EQ(host.messagesSet, 1);
}

TEST_F(LogFiles, GoOnPlayingWhileTheyAreRecordedAnew) {
    record(60);
    play();
    record(1);
    // record(1) moved the clock on by 1 s, which the next Update adds to the 30 s sought.
    EXPECT_EQ(seek(0.5), 31);
}

TEST_F(LogFiles, AreNotSpoiledByTheEndOfARecordingThatTheyReplaced) {
    const DataSources sources{{HEADING, &source}};
    std::optional<LogFileForwarder> replaced(std::in_place, host, path, sources, clock);
    {
        LogFileForwarder recorder(host, path, sources, clock);
        replaced.reset();
        for (heading.heading = 1; heading.heading <= 3; ++heading.heading) {
            nowMs += 1000;
            recorder.forward(source);
        }
    }
    play();
    EXPECT_EQ(seek(1), 3);
}

TEST_F(LogFiles, TakeAnyNumberOfRecordsOfOneTime) {
    std::string bytes = shortHeader + makeRecord(7, Heading_Data(1, 1));
    for (int i = 0; i < 100000; ++i) bytes += toBytes({7, POSITION, 0});  // not in the header
    writeBytes(path, bytes + makeRecord(7, Heading_Data(2, 1)));
    EXPECT_EQ(play().getSupportedDataTypes(), (std::vector{ATTITUDE, HEADING}));
    // Of records of one time the last wins. The flight lasts 0 ms, and its position is then 0.
    EXPECT_EQ(pass(100), 2);
    EXPECT_EQ(player->getPlayPosition(), 0);
}

TEST_F(LogFiles, SurviveAnyDamage) {
    EXPECT_FALSE(play().Update()) << "there is no file";
    EXPECT_TRUE(host.getText().starts_with(L"There is no flight in "));
    const std::string later = toBytes({2, 0, 0}) + makeRecord(0, Heading_Data());
    writeBytes(path, later);
    EXPECT_FALSE(play().Update());
    EXPECT_EQ(readBytes(path), later);

    record(1, {1});
    const std::string good = readBytes(path);
    std::mt19937 random(3);
    testing::internal::CaptureStdout();
    for (int i = 0; i < 500; ++i) {
        // Every other time the damage is in the index.
        const std::size_t spared = i % 2 ? good.size() - 190 : 0;
        // Eleven passes leave 22 records and one reset, so the index has 4 + 22 * 8 + 4 + 4 = 188
        // bytes, all within the last 190.
        writeBytes(path, good.substr(0, spared) + corrupt(good.substr(spared), random));
        play();
        for (const float position : {0.7f, 0.2f, 1.f}) seek(position);
        pass(300);
        EXPECT_LE(player->getPlayPosition(), 1);
    }
    testing::internal::GetCapturedStdout();
}

TEST_F(LogFiles, AreListedTheNewestFirst) {
    record(1);
    const std::string cutOff = readBytes(path).substr(0, 1000);
    auto time = std::filesystem::last_write_time(path) - std::chrono::hours(24);
    for (const char* name :
         {"Logfile-2.dat", "Logfile-10.DAT", "Logfile-1.dat", "._Logfile-1.dat", "c.dat.bak", "dat"}) {
        writeBytes(folder.path(name), cutOff);
        std::filesystem::last_write_time(folder.path(name), time += std::chrono::hours(1));
    }
    std::filesystem::create_directory(folder.path("folder.dat"));
    // Adding an index writes to the file, which would make it the newest. Its old time has to be
    // kept for it to be listed last.
    calculateLogIndex(folder.path("Logfile-2.dat"));  // as its first playback does
    EXPECT_EQ(findLogFiles(folder.path("/")),
              (std::vector<std::string>{"flight.dat", "Logfile-1.dat", "Logfile-10.DAT", "Logfile-2.dat"}));
}

TEST_F(LogFiles, OfRawRecordsPlayInTheirRhythm) {
    const std::string index = folder.path("index");
    writeBytes(path, "abbccc");
    // Entries are offset, time and length: the second is 2 bytes from offset 1 at 100 ms, "bb".
    // The 4 bytes of "rest" are too few for an entry.
    writeBytes(index, toBytes({0, 0, 1, 1, 100, 2, 3, 250, 3}) + "rest");
    RawPlayer raw(path, index, clock);
    // Reading starts behind the first record, so "a" comes only after the loop, with no pause
    // after "ccc".
    const std::pair<int, std::string> steps[] = {{99, ""}, {1, "bb"}, {149, ""},  {1, "ccc"},
                                                 {0, "a"}, {0, ""},   {100, "bb"}};
    for (const auto& [pauseMs, record] : steps) {
        nowMs += pauseMs;
        EXPECT_EQ(raw.read(), record);
    }
    raw.setPlayPosition(1);
    EXPECT_EQ(raw.read(), "a");

    // The second entry is longer than the file, and the third would end at 4 + 3 = 7 of 6 bytes.
    // Both read as nothing.
    writeBytes(index, toBytes({0, 0, 1, 0, 0, 0xFFFFFFFF, 4, 0, 3}));
    RawPlayer damaged(path, index, clock);
    for (const char* record : {"", "", "a"}) EXPECT_EQ(damaged.read(), record);
    EXPECT_EQ(RawPlayer(path, folder.path("missing")).read(), "");
}
