/*
 * Takes a test cockpit through flights and compares the logbook's entries, messages and files with
 * what is expected. A test first sets the receiver's data, its warnings or the height, then passes
 * them on with fly, whereupon the logbook decides whether a flight begins, goes on or ends. Three
 * clocks play a part: the receiver's time of day, the steady clock that measures durations, and
 * the computer's date, which may leap. Opening the logbook anew ends a flight under way, so a test
 * must ask about a running flight before it calls readFile.
 */
#include "aircraft/LogbookManager.h"

#include <gtest/gtest.h>

#include "aircraft/TestCockpit.h"
#include "sensors/core/ISeekableSensor.h"
#include "support/TemporaryFolder.h"

using Entry = LogbookManager::Entry;
using Height = ILogbookHost::Height;

namespace {

/// Over the airport at six in the morning.
class Recording : public ISeekableSensor {
public:
    Recording() {
        flight_.time.hours = 6;
        flight_.position = {8.5, 47.25, 1};
    }
    std::string getName() const override { return "Recording"; }
    bool Update() override { return false; }
    bool lastTimeUpdated(ISensorData::Type type) const override { return flight_.lastTimeUpdated(type); }
    ISensorData* getData(ISensorData::Type type) override { return flight_.getData(type); }
    bool isDataTypeSupported(ISensorData::Type type) const override {
        return flight_.isDataTypeSupported(type);
    }
    std::vector<ISensorData::Type> getSupportedDataTypes() const override { return {}; }
    WarningLevel getWarning(ISensorData::Type) const override { return WRONG; }
    float getPlayPosition() const override { return 0; }
    void setPlayPosition(float) override {}

private:
    TestCockpit::Receiver flight_;
};

struct RecordingFactory : TestSensorFactory {
    std::unique_ptr<ISensor> Create() override { return std::make_unique<Recording>(); }
};

}  // namespace

class LogbookManagerTest : public testing::Test {
protected:
    LogbookManagerTest() {
        Aircraft& aircraft =
            *cockpit.aircrafts.getAircraft(cockpit.aircrafts.addAircraft(std::make_unique<Aircraft>()));
        aircraft.Name = "Glider";
        aircraft.callsign = "HB-123";
    }

    /// What the file holds, read anew.
    std::vector<Entry> readFile() {
        // This also closes the previous logbook, which gives a flight still under way its arrival.
        cockpit.openLogbook();
        return cockpit.getFlights();
    }

    /// After some seconds by the other clocks.
    void flyOn(int secs, const std::string& time, double knots) {
        // The clocks move first, so that the logbook finds them at their new time when the fix
        // arrives. Calling fly alone leaves them standing while the receiver's time goes on.
        cockpit.steadySecs += secs;
        cockpit.date += secs;
        cockpit.fly(time, knots);
    }

    // Declared before cockpit and so destroyed after it, as a logbook may still write its file
    // when it goes.
    const TemporaryFolder folder;
    TestCockpit cockpit{folder.path("")};
};

TEST_F(LogbookManagerTest, LogsAFlightByItself) {
    cockpit.airport = {"LSZH", "Zurich"};
    // Exactly 30 knots don't begin a flight yet; it takes more, as the 30.1 below.
    for (const auto& [time, knots] : {std::pair("09:59:58", 0.), {"09:59:59", 18.}, {"10:00:00", 30.}})
        cockpit.fly(time, knots);
    EXPECT_TRUE(cockpit.getFlights().empty());

    cockpit.fly("10:00:01", 30.1);
    // Until the landing, the cells after the departure time stay empty.
    const Entry departed = {"2021-05-04", "Glider", "HB-123", "LSZH\nZurich", "10:00:01"};
    EXPECT_EQ(cockpit.getFlights(), std::vector{departed});
    cockpit.airport = {"LSZB", ""};
    flyOn(2399, "10:40:00", 65);
    // Once begun, the flight goes on at 30 and even at 18 knots. It ends only below 18, so a speed
    // that wavers around one limit can't start and stop it again and again.
    flyOn(3000, "11:30:00", 30);
    cockpit.fly("11:30:00", 18);
    EXPECT_EQ(cockpit.getFlights(), std::vector{departed});

    flyOn(1, "11:30:01", 17.9);
    // 2399 + 3000 + 1 s are 5400 s, or 1.5 hours. The second airport has no name, so its code
    // stands without a line break.
    const Entry landed = {"2021-05-04", "Glider", "HB-123",   "LSZH\nZurich",
                          "10:00:01",   "LSZB",   "11:30:01", "01:30:00",
                          "1.5",        "1",      ""};
    EXPECT_EQ(cockpit.getFlights(), std::vector{landed});
    EXPECT_EQ(cockpit.messages,
              std::vector<std::wstring>({L"Logbook: Logging started", L"Logbook: Logging stopped"}));
    EXPECT_EQ(readFile(), std::vector{landed});
}

TEST_F(LogbookManagerTest, EndsAFlightUnseenWhenTheScreenIsGone) {
    cockpit.fly("10:00:00", 70);
    flyOn(600, "10:10:00", 70);
    cockpit.messages.clear();
    // The landing is written at once and without a message, so nothing is left to do when the
    // cockpit goes.
    cockpit.logbook->finish();
    const std::string file = readBytes(folder.path("logbook.csv"));
    EXPECT_NE(file.find("10:10:00"), file.npos) << "already on the disk";
    EXPECT_EQ(file, cockpit.logbook->exportCSV());
    EXPECT_TRUE(cockpit.messages.empty());
}

TEST_F(LogbookManagerTest, EndsNoFlightInACircle) {
    cockpit.fly("10:00:00", 43);
    for (const Height height : {Height::High, Height::Unknown}) {
        cockpit.height = height;
        for (int circle = 0; circle < 10; ++circle)
            for (const auto& [secs, knots] : {std::pair(15, 70), {1, 0}, {14, 16}})
                flyOn(secs, "10:05:00", knots);
    }
    EXPECT_TRUE(cockpit.logbook->isLogging());
    EXPECT_EQ(cockpit.getFlights().size(), 1U);
}

TEST_F(LogbookManagerTest, TellsALandingFromAStrongWind) {
    struct Case {
        const char* name;
        Height height;
        double knots;
        int secs;
        bool hasLanded;
        const char* arrival;  // also when the program ends then
    };
    // Near the ground, less than 18 knots are a landing at once. At an unknown height they must
    // last 15 s. High up, 12 knots don't end the flight even in an hour, while 1 knot does after
    // 120 s.
    for (const Case& slow : {
             Case{"landing", Height::Low, 17.9, 0, true, "10:10:00"},
             {"maybe in a circle", Height::Unknown, 17.9, 14, false, "10:10:00"},
             {"no longer in a circle", Height::Unknown, 17.9, 15, true, "10:10:00"},
             {"in a wave", Height::High, 12, 3600, false, "11:10:00"},
             {"maybe still in a wave", Height::High, 1, 119, false, "10:10:00"},
             {"parked with a wrong pressure", Height::High, 1, 120, true, "10:10:00"},
         }) {
        cockpit.height = slow.height;
        cockpit.fly("10:00:00", 70);
        flyOn(600, "10:10:00", slow.knots);
        // 36600 s are 10:10:00, the time at which it became slow.
        flyOn(slow.secs, createTimeString(36600 + slow.secs), slow.knots);
        EXPECT_EQ(cockpit.logbook->isLogging(), !slow.hasLanded) << slow.name;
        const std::vector<Entry> flights = readFile();
        ASSERT_EQ(flights.size(), 1U) << slow.name;
        EXPECT_EQ(flights[0][LogbookManager::ARRIVAL_TIME], slow.arrival) << slow.name;
        cockpit.logbook->removeAllEntries();
    }
}

TEST_F(LogbookManagerTest, TakesNobodyForSlowWhomItDoesNotWatch) {
    cockpit.height = Height::Unknown;
    cockpit.fly("10:00:00", 70);
    flyOn(600, "10:10:00", 16);
    // The 70 knots go unseen because of the warning. Both slow fixes are 120 s apart, far more
    // than 15 s, but nobody knows the speed between them, so the count must begin anew.
    cockpit.receiver().warnings[ISensorData::GROUND_SPEED] = ISensor::WRONG;
    flyOn(60, "10:11:00", 70);
    cockpit.receiver().warnings[ISensorData::GROUND_SPEED] = ISensor::GOOD;
    flyOn(60, "10:12:00", 16);
    EXPECT_TRUE(cockpit.logbook->isLogging());

    cockpit.logbook->setLogMode(LogbookManager::MANUAL);
    flyOn(1800, "10:42:00", 70);
    cockpit.logbook->stopLogging(true);
    // The slow fix of 10:12:00 no longer matters, or the arrival would be dated back to it.
    EXPECT_EQ(cockpit.getFlights().at(0)[LogbookManager::ARRIVAL_TIME], "10:42:00");
}

TEST_F(LogbookManagerTest, TakesNoFailedSourceForALanding) {
    cockpit.fly("10:00:00", 100);
    cockpit.receiver().warnings[ISensorData::GROUND_SPEED] = ISensor::WRONG;
    cockpit.fly("10:10:00", 0);
    EXPECT_TRUE(cockpit.logbook->isLogging());

    // A doubtful speed still counts; only a wrong one is disregarded.
    cockpit.receiver().warnings[ISensorData::GROUND_SPEED] = ISensor::MAYBE_WRONG;
    cockpit.fly("10:20:00", 0);
    EXPECT_FALSE(cockpit.logbook->isLogging());
}

TEST_F(LogbookManagerTest, TakesNeitherPlaceNorTimeFromARecording) {
    cockpit.logbook->setLogMode(LogbookManager::MANUAL);
    cockpit.airport = {"LSZH", ""};
    cockpit.fly("10:00:00", 100);
    cockpit.logbook->startLogging(false);

    cockpit.sensors.addSensorFactory(std::make_unique<RecordingFactory>());
    IniFile playback;
    // The D keys make the recording, sensor 1, the default for three types of data.
    playback.setFromString("SensorCount = 2\nD0 = 1\nD4 = 1\nD6 = 1\n[S1]\nFactoryIndex = 1\n");
    cockpit.sensors.loadSensorSettingsFromIni(playback);
    cockpit.sensors.Update();
    // Without a position from the recording, the missing places below would prove nothing.
    ASSERT_TRUE(cockpit.sensors.getDefaultData<Position_Data>(ISensorData::POSITION));
    // The date stays behind on purpose: the arrival at 12:00:00 is the departure plus two hours of
    // the steady clock, not the recording's six o'clock.
    cockpit.steadySecs += 2 * 3600;
    cockpit.logbook->stopLogging(false);
    cockpit.date += 3600;
    cockpit.logbook->startLogging(false);
    cockpit.logbook->stopLogging(false);
    const Entry forgotten = {"2021-05-04", "Glider",   "HB-123",   "LSZH", "10:00:00",
                             "-",          "12:00:00", "02:00:00", "2.0",  "1"};
    // This flight begins during the playback, so its times come from the computer's date and both
    // places stay unknown.
    const Entry added = {"2021-05-04", "Glider",   "HB-123",   "-",   "13:30:00",
                         "-",          "13:30:00", "00:00:00", "0.0", "1"};
    EXPECT_EQ(cockpit.getFlights(), std::vector({forgotten, added}));
}

TEST_F(LogbookManagerTest, TakesThemFromASimulatorOnlyWhenTheFlightBeganThere) {
    cockpit.logbook->setLogMode(LogbookManager::MANUAL);
    cockpit.airport = {"LSZH", ""};
    const auto logUntilSimulated = [this](bool isReal) {
        cockpit.receiver().isUsable = isReal;
        cockpit.fly("10:00:00", 100);
        cockpit.logbook->startLogging(false);
        cockpit.receiver().isUsable = false;
        // The steady clock goes two hours on while the simulator tells of one, so the arrival
        // shows which of them was taken: 11:00:00 from the simulator, 12:00:00 from the clock.
        cockpit.steadySecs += 2 * 3600;
        cockpit.fly("11:00:00", 0);
        cockpit.logbook->stopLogging(false);
        const Entry flight = cockpit.getFlights().at(0);
        cockpit.logbook->removeAllEntries();
        return flight[LogbookManager::ARRIVAL_PLACE] + " " + flight[LogbookManager::ARRIVAL_TIME];
    };
    EXPECT_EQ(logUntilSimulated(false), "LSZH 11:00:00");
    EXPECT_EQ(logUntilSimulated(true), "- 12:00:00");
}

TEST_F(LogbookManagerTest, KnowsWhereHeStoodWhenTheReceiverWasSwitchedOff) {
    cockpit.logbook->setLogMode(LogbookManager::MANUAL);
    cockpit.airport = {"LSZH", ""};
    const auto logWithSilence = [this](double lastKnots, double silentSecs, bool isSpeedTold = false) {
        cockpit.fly("10:00:00", 100);
        cockpit.logbook->startLogging(false);
        cockpit.fly("11:00:00", lastKnots);
        // Only the speed gets a new time stamp. The position stays as old as the last fix, which
        // was made at 100 knots.
        if (isSpeedTold) cockpit.receiver().speed = {0, ++cockpit.receiver().speed.timeStamp};
        // Lets time pass without new data, as if the receiver were silent.
        cockpit.sensors.Update(getSecs() + silentSecs);
        cockpit.logbook->stopLogging(false);
        const Entry flight = cockpit.getFlights().at(0);
        cockpit.logbook->removeAllEntries();
        return flight[LogbookManager::ARRIVAL_PLACE];
    };
    // The last place holds only if he stood still there and the silence is short: 600 s will do,
    // 1000 s won't.
    EXPECT_EQ(logWithSilence(0, 600), "LSZH");
    EXPECT_EQ(logWithSilence(0, 1000), "-") << "he may have flown on";
    EXPECT_EQ(logWithSilence(12, 600), "-") << "as a balloon does";
    EXPECT_EQ(logWithSilence(100, 600, true), "-") << "he stands now, but where?";
}

TEST_F(LogbookManagerTest, SavesFlightsWhenTheirDiskIsBack) {
    const std::string pulledOut = folder.path() + "-pulled-out";
    // Moving the folder away makes writing fail, while the flight stays in memory.
    std::filesystem::rename(folder.path(), pulledOut);
    cockpit.fly("10:00:00", 100);
    cockpit.fly("10:30:00", 0);
    EXPECT_EQ(cockpit.messages.back(), L"Logbook: The flight couldn't be saved. Aurilon will try again.");

    std::filesystem::rename(pulledOut, folder.path());
    // Closing the logbook tries to save once more. It must happen after the folder is back and
    // before the file is read.
    cockpit.logbook.reset();
    EXPECT_EQ(readFile().size(), 1U);
}

TEST_F(LogbookManagerTest, LogsOnlyWhatItShall) {
    // Data that is real but not usable doesn't begin a flight by itself, though it can supply the
    // date of one begun by hand.
    cockpit.receiver().isUsable = false;
    cockpit.receiver().isReal = true;
    cockpit.fly("10:00:00", 100);
    EXPECT_FALSE(cockpit.logbook->isLogging());

    cockpit.receiver().isUsable = true;
    cockpit.logbook->setLogMode(LogbookManager::MANUAL);
    cockpit.fly("10:00:00", 100);
    EXPECT_FALSE(cockpit.logbook->isLogging());

    const std::string settings = folder.path("logbookConfig.ini");
    EXPECT_EQ(readBytes(settings), "logMode = 1\n\n");
    // If setting the same mode again wrote the file, it would reappear.
    std::filesystem::remove(settings);
    cockpit.logbook->setLogMode(LogbookManager::MANUAL);
    EXPECT_FALSE(std::filesystem::exists(settings)) << "nothing new to write";

    writeBytes(settings, "logMode = 1");
    cockpit.openLogbook();
    EXPECT_EQ(cockpit.logbook->getLogMode(), LogbookManager::MANUAL);
    cockpit.logbook->setLogMode(LogbookManager::AUTOMATIC);
    cockpit.fly("10:00:00", 100);
    EXPECT_TRUE(cockpit.logbook->isLogging());

    // Missing data isn't a speed of 0, so the flight goes on.
    cockpit.sensors.unload();
    cockpit.sensors.Update();
    EXPECT_TRUE(cockpit.logbook->isLogging()) << "no sensor, no landing";
}

TEST_F(LogbookManagerTest, EndsTheFlightWhenTheProgramEnds) {
    cockpit.fly("23:59:59", 100);
    cockpit.setTime("00:01:00");
    // The arrival is earlier in the day than the departure, so the duration is counted across
    // midnight: 61 s, which are 0.0 hours when rounded.
    const Entry landed = {"2021-05-04", "Glider",   "HB-123", "-", "23:59:59", "-",
                          "00:01:00",   "00:01:01", "0.0",    "1", ""};
    EXPECT_EQ(readFile(), std::vector{landed});
    EXPECT_EQ(cockpit.messages.back(), L"Logbook: Logging stopped");
}

TEST_F(LogbookManagerTest, GivesEachFlightItsOwnSecond) {
    cockpit.setTime("23:59:58");
    // Date and departure time together are the key by which setText finds a flight, so no two may
    // share a second. The second flight moves on to 23:59:59 and the third wraps to 00:00:00,
    // which sorts first. Their arrivals move along, so the total stays zero.
    for (int i = 0; i < 3; ++i) {
        cockpit.logbook->startLogging(false);
        cockpit.logbook->stopLogging(false);
    }
    std::vector<std::string> departures;
    for (const Entry& flight : cockpit.getFlights()) {
        departures.push_back(flight[LogbookManager::DEPARTURE_TIME]);
        EXPECT_EQ(flight[LogbookManager::TOTAL_TIME], "00:00:00");
    }
    EXPECT_EQ(departures, std::vector<std::string>({"00:00:00", "23:59:58", "23:59:59"}));
    EXPECT_TRUE(cockpit.messages.empty());
}

TEST_F(LogbookManagerTest, TakesTheReceiversDate) {
    const auto logAt = [this](int day, int month, int year) {
        GPS_Data& fix = cockpit.receiver().time;
        fix.dateAvailable = true;
        fix.day = day;
        fix.month = month;
        fix.year = year;
        cockpit.logbook->removeAllEntries();
        cockpit.fly("10:00:00", 100);
        // Data that isn't usable starts no flight by itself, so it is started by hand.
        if (!cockpit.logbook->isLogging()) cockpit.logbook->startLogging(false);
        cockpit.fly("11:00:00", 0);
        return cockpit.getFlights().at(0)[LogbookManager::DATE];
    };
    // The computer's date is 1 January 1970 from here on, which shows in the entry whenever the
    // receiver's date is refused.
    cockpit.date = 0;
    EXPECT_EQ(logAt(9, 8, 23), "2023-08-09");
    // Years with two digits and with four mean the same.
    EXPECT_EQ(logAt(9, 8, 2023), "2023-08-09");
    EXPECT_EQ(logAt(6, 1, 80), "1970-01-01") << "the receiver has heard no satellite yet";
    EXPECT_EQ(logAt(0, 0, 0), "1970-01-01");

    cockpit.receiver().isUsable = false;
    EXPECT_EQ(logAt(9, 8, 23), "1970-01-01") << "simulators make dates up";
    cockpit.receiver().isReal = true;
    EXPECT_EQ(logAt(9, 8, 23), "2023-08-09") << "another display has the receiver";
}

TEST_F(LogbookManagerTest, TimesFlightsWhateverBecomesOfTheComputersClock) {
    // The steady clock counts the true seconds, while leapSecs is what someone adds to the
    // computer's date meanwhile.
    const auto pass = [this](int secs, int leapSecs = 0) {
        cockpit.steadySecs += secs;
        cockpit.date += secs + leapSecs;
    };
    const auto land = [this] {
        cockpit.fly("18:30:00", 0);
        const Entry flight = cockpit.getFlights().at(0);
        cockpit.logbook->removeAllEntries();
        return flight[LogbookManager::DATE] + " " + flight[LogbookManager::DEPARTURE_TIME] + " " +
               flight[LogbookManager::ARRIVAL_TIME] + " " + flight[LogbookManager::TOTAL_TIME];
    };
    const auto depart = [this](bool isTold) {
        cockpit.date = 1620172800;  // 5 May 2021, midnight
        cockpit.receiver().time.timeAvailable = isTold;
        cockpit.fly("18:00:00", 100);
    };
    constexpr int days = 24 * 3600;

    depart(false);
    pass(1800);
    EXPECT_EQ(land(), "2021-05-05 00:00:00 00:30:00 00:30:00");

    depart(false);
    // The date goes from 00:20 on 5 May to 02:20 on 8 May. The departure is reckoned back from
    // there by the 20 minutes of the steady clock, which gives 02:00:00.
    pass(1200, 3 * days + 7200);  // it is set
    cockpit.fly("18:20:00", 100);
    EXPECT_NE(readBytes(folder.path("logbook.csv")).find("2021-05-08"), std::string::npos)
        << "for a power cut";
    pass(600);
    EXPECT_EQ(land(), "2021-05-08 02:00:00 02:30:00 00:30:00");

    depart(false);
    pass(600);
    cockpit.receiver().time.timeAvailable = true;  // from now on
    cockpit.fly("18:10:00", 100);
    pass(1200, days);
    // At 18:10 by the receiver the computer has 00:10 on 5 May. That is 6 hours after 18:10 on 4
    // May but 18 hours before 18:10 on 5 May, so the nearer day is taken. The later leap of a day
    // changes nothing, as the receiver has told the time by then.
    EXPECT_EQ(land(), "2021-05-04 18:00:00 18:30:00 00:30:00") << "midnight is nearer in the evening";

    depart(true);
    // The date is set back and the receiver falls silent, so the arrival is 18:00:00 plus 1800 s
    // of the steady clock.
    pass(1800, -7200);
    cockpit.receiver().time.timeAvailable = false;
    EXPECT_EQ(land(), "2021-05-04 18:00:00 18:30:00 00:30:00");

    depart(false);
    cockpit.logbook->setText("2021-05-0500:00:00", LogbookManager::DEPARTURE_TIME, "17:55:00");
    pass(600);
    cockpit.receiver().time.timeAvailable = true;
    // Reckoned back from 18:30:00, the departure would be 18:20:00, but a time entered by hand is
    // kept and the total follows from it.
    EXPECT_EQ(land(), "2021-05-05 17:55:00 18:30:00 00:35:00") << "the pilot knows better";
}

TEST_F(LogbookManagerTest, CorrectsTheDepartureWhenTheReceiverKnowsBetter) {
    GPS_Data& fix = cockpit.receiver().time;
    const auto tell = [&fix](int day, int month, int year, bool hasFix) {
        std::tie(fix.day, fix.month, fix.year) = std::tuple(day, month, year);
        fix.dateAvailable = year > 0;
        fix.status = hasFix;
    };
    const auto flyFrom = [&](const std::string& departure) {
        cockpit.date = 300;  // a board without a battery
        cockpit.fly(departure, 100);
        tell(4, 5, 26, true);
        // The first full date and time correct the departure: 09:10:00 less the 600 s flown is
        // 09:00:00.
        flyOn(600, "09:10:00", 100);
        // The correction changes the flight's key, so the entry has to be replaced and not added a
        // second time.
        EXPECT_EQ(cockpit.getFlights().size(), 1U);
        EXPECT_EQ(cockpit.getFlights()[0][LogbookManager::DEPARTURE_TIME], "09:00:00");
        flyOn(600, "09:20:00", 0);
        const Entry flight = cockpit.getFlights().at(0);
        cockpit.logbook->removeAllEntries();
        return flight[LogbookManager::DATE] + " " + flight[LogbookManager::TOTAL_TIME];
    };
    tell(6, 1, 80, false);
    EXPECT_EQ(flyFrom("00:00:32"), "2026-05-04 00:20:00") << "it has only counted";
    tell(0, 0, 0, true);
    EXPECT_EQ(flyFrom("09:00:00"), "2026-05-04 00:20:00") << "the date comes after the time";
}

TEST_F(LogbookManagerTest, KeepsTheDepartureThatASureReceiverHasTold) {
    GPS_Data& fix = cockpit.receiver().time;
    std::tie(fix.day, fix.month, fix.year) = std::tuple(4, 5, 26);
    fix.dateAvailable = true;
    fix.status = 1;
    cockpit.fly("23:30:00", 100);
    const std::vector<Entry> departed = cockpit.getFlights();
    // The date comes after midnight; later the receiver starts anew and only counts.
    for (const auto& [secs, time, day] :
         {std::tuple(1800, "00:00:00", 4), {1, "00:00:01", 5}, {3600, "00:00:09", 0}}) {
        fix.day = day;
        fix.status = fix.dateAvailable = day > 0;
        flyOn(secs, time, 100);
        // Reckoning anew would spoil a good departure. At 00:00:00, still dated the 4th, 1800 s
        // back lead to 23:30 on the 3rd, and 5401 s before 00:00:09 it was 22:30:08.
        EXPECT_EQ(cockpit.getFlights(), departed) << time;
    }
}

TEST_F(LogbookManagerTest, WorksWithoutAnAircraft) {
    // He was the only aircraft, so none is current. The flight is logged all the same, with an
    // empty model.
    cockpit.aircrafts.removeAircraft(0);
    cockpit.fly("10:00:00", 100);
    EXPECT_EQ(cockpit.getFlights()[0][LogbookManager::AIRCRAFT_MODEL], "");
}

TEST_F(LogbookManagerTest, KnowsTheDepartureAfterAPowerCut) {
    cockpit.fly("10:00:00", 100);
    // The first cockpit is still flying, so the second one finds the file just as it was written
    // at the departure. It shows the open flight but neither goes on with it nor ends it.
    TestCockpit restarted(folder.path(""));
    Entry flight = {"2021-05-04", "Glider", "HB-123", "-", "10:00:00"};
    EXPECT_EQ(restarted.getFlights(), std::vector{flight});
    EXPECT_FALSE(restarted.logbook->isLogging());
    EXPECT_TRUE(restarted.messages.empty());

    flight[LogbookManager::DEPARTURE_TIME] = "09:59:00";
    // The key is the date and the old departure time without a space between them. After this
    // change the flight has a new key.
    EXPECT_TRUE(restarted.logbook->setText("2021-05-0410:00:00", LogbookManager::DEPARTURE_TIME, "09:59:00"));
    EXPECT_EQ(restarted.getFlights(), std::vector{flight}) << "no total time without an arrival";
}
