/*
 * Builds a working set of sensors, aircraft and logbook around a simulated receiver, so that tests
 * can log flights without a device. A test calls `fly()`, which writes time and speed into the
 * receiver and updates the sensors; `getFlights()` then shows what was logged. The logbook asks
 * back through the host interface, where a test can choose the height and the airport and read the
 * messages.
 */
#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "aircraft/AircraftManager.h"
#include "aircraft/ILogbookHost.h"
#include "aircraft/LogbookManager.h"
#include "aircraft/durations.h"
#include "foundation/text/UnitConverter.h"
#include "sensors/core/RecordingHost.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/TestSensor.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Position_Data.h"

/// Sensors, aircraft and logbook without a window. It flies on 4 May 2021 and later, as told by its receiver.
class TestCockpit : public ILogbookHost {
public:
    class Receiver : public TestSensor {
    public:
        // The body runs once the members below are initialised, so `time` already refers to its
        // record.
        Receiver() : TestSensor("Receiver") { time.timeAvailable = isUsable = true; }

        GPS_Data& time = add(GPS_Data());
        GroundSpeed_Data& speed = add(GroundSpeed_Data());
        Position_Data& position = add(Position_Data());
    };

    /// `dataFolder` ends with a slash.
    explicit TestCockpit(const std::string& dataFolder)
        : dataFolder(dataFolder), aircrafts(dataFolder + "aircrafts.ini") {
        // The factory has to be there before the settings are loaded, because they pick it by its
        // index 0 for the section S1.
        sensors.addSensorFactory(std::make_unique<ReceiverFactory>());
        IniFile ini;
        ini.setFromString("SensorCount = 2\nD0 = 1\nD4 = 1\nD6 = 1\n[S1]\nFactoryIndex = 0\n");
        sensors.loadSensorSettingsFromIni(ini);
        openLogbook();
    }

    /// As at the start of the program.
    void openLogbook() {
        logbook.reset();
        // Both clocks are read through the cockpit at each call, so a test may change `date` or
        // `steadySecs` at any moment.
        logbook.emplace(
            sensors, aircrafts, *this, dataFolder, [this] { return date; }, [this] { return steadySecs; });
    }

    // Index 1 is the sensor from section S1. The cast throws if another type is found there.
    Receiver& receiver() { return dynamic_cast<Receiver&>(sensors.getSensorInterface(1)); }

    // Runs no frame. "07:05:09" is read as 25509 seconds and split into 7, 5 and 9 again.
    void setTime(const std::string& time) {
        std::int64_t seconds = 0;
        parseTime(time, seconds);
        GPS_Data& gps = receiver().time;
        gps.hours = static_cast<int>(seconds / 3600);
        gps.minutes = static_cast<int>(seconds / 60 % 60);
        gps.seconds = static_cast<int>(seconds % 60);
    }

    /// One frame.
    void fly(const std::string& time, double knots) {
        setTime(time);
        // The raised time stamps mark speed and position as new, even when the values equal those
        // of the last frame.
        receiver().speed = {knots, ++receiver().speed.timeStamp};
        ++receiver().position.timeStamp;
        sensors.Update();
    }

    /// Every flight as the logbook has it, in the order of their keys.
    std::vector<LogbookManager::Entry> getFlights() const {
        std::vector<LogbookManager::Entry> flights;
        for (const auto& [key, entry] : logbook->getEntries()) {
            // Checks with every reading that no entry has moved away from its key.
            EXPECT_EQ(key, LogbookManager::getKeyFromEntry(entry));
            flights.push_back(entry);
        }
        return flights;
    }

    void showMessage(const std::wstring& text) override { messages.push_back(text); }
    void showLogbook(LogbookManager&) override { ADD_FAILURE() << "There is no window."; }
    Height getHeight() const override { return height; }
    // The logbook must search within 6 miles of the place where the factory has put the receiver.
    // It finds nothing unless a test has set `airport`.
    std::optional<Airport> findClosestAirport(ChartPosition position, double radiusNM) const override {
        EXPECT_EQ(radiusNM, 6);
        EXPECT_EQ(position.longitude, 8.5);
        EXPECT_EQ(position.latitude, 47.25);
        return airport;
    }

    const std::string dataFolder;
    std::int64_t date = 1620131400;  // 4 May 2021, 12:30
    double steadySecs = 0;
    std::optional<Airport> airport;
    Height height = Height::Low;
    std::vector<std::wstring> messages;

    // The order matters: the sensors are built with the host and the converter, and the logbook
    // with the sensors and aircraft. Being last, it is destroyed first.
    RecordingHost host;
    units::UnitConverter unitConverter{true};
    SensorManager sensors{host, unitConverter};
    AircraftManager aircrafts;
    std::optional<LogbookManager> logbook;

private:
    class ReceiverFactory : public TestSensorFactory {
        std::unique_ptr<ISensor> Create() override {
            auto receiver = std::make_unique<Receiver>();
            receiver->position = {8.5, 47.25, 0};
            return receiver;
        }
    };
};
