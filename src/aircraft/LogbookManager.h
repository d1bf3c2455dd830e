#pragma once

#include <array>
#include <chrono>
#include <cstdint>
#include <functional>
#include <future>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/clock.h"
#include "foundation/text/IniFile.h"
#include "sensors/core/ISensorDataReceiver.h"
#include "sensors/records/ISensorData.h"

class AircraftManager;
class ILogbookHost;
class Position_Data;

/// The pilot's flights. They enter by themselves when the sensors see the aircraft move, or when the pilot
/// says so. Main thread only.
class LogbookManager : private ISensorDataReceiver {
public:
    enum Column {
        DATE,
        AIRCRAFT_MODEL,
        REGISTRATION,
        DEPARTURE_PLACE,
        DEPARTURE_TIME,
        ARRIVAL_PLACE,
        ARRIVAL_TIME,
        TOTAL_TIME,
        TOTAL_HOURS,
        LANDINGS,
        REMARKS,
        columnCount
    };
    /// A flight in UTF-8. Times are UTC; see types for how each text looks.
    using Entry = std::array<std::string, columnCount>;
    /// By getKeyFromEntry(), which is the order of the departures.
    using Entries = std::map<std::string, Entry, std::less<>>;

    enum Mode { AUTOMATIC, MANUAL };

    /// `dataFolder` holds the logbook and its settings. `clock` gives date and time where no sensor does, as
    /// getEpochSecs(). Flights last by the other one, as getSecs(): that is never set.
    LogbookManager(SensorManager& sensors, const AircraftManager& aircrafts, ILogbookHost& host,
                   const std::string& dataFolder, std::function<std::int64_t()> clock = getEpochSecs,
                   std::function<double()> steadyClock = getSecs);
    /// Ends a flight that is still logged.
    ~LogbookManager() override;
    LogbookManager(const LogbookManager&) = delete;
    LogbookManager& operator=(const LogbookManager&) = delete;

    /// Opens its window and returns at once.
    void showLogbook();

    // The flight being logged

    /// Who may start and end it; changing that does neither.
    Mode getLogMode() const { return mode_; }
    void setLogMode(Mode mode);

    bool isLogging() const { return openEntry_; }
    /// Only when none is logged. Saves the departure, so that a power cut doesn't lose the flight.
    void startLogging(bool showMessage);
    void stopLogging(bool showMessage);
    /// The same at the end of the program, when there may be no screen any more. Returns once the flight is
    /// on the disk, or that has refused it twice.
    void finish();

    // All flights. Call save() after changes; a flight saves by itself.

    const Entries& getEntries() const { return entries_; }
    /// Follows up with the total time and the entry's key. False when there is no such entry, or when another
    /// one has the new key; nothing has changed then.
    bool setText(std::string_view key, Column column, std::string text);
    void removeEntry(std::string_view key);
    void removeAllEntries();
    /// Makes one flight of two, of which the first is the earlier. False when they weren't on the same day
    /// with the same aircraft; nothing has changed then.
    bool merge(std::string_view firstKey, std::string_view secondKey);

    /// After a failure the next flight saves all, or the end of the program.
    void save();
    /// False while the last attempt has failed.
    bool isSaved() const;

    // The logbook as a table of comma-separated texts, with a line of labels at its top

    std::string exportCSV() const { return writeCSV(entries_); }
    bool exportCSVToFile(const std::string& path) const;
    /// With `merge` adds those entries whose keys are new, else replaces the logbook. Ends the flight being
    /// logged. False when the text is no logbook or has been cut off; nothing has changed then.
    bool importCSV(std::string_view text, bool merge);
    /// Also refuses malformed dates and departure times: spreadsheets write them their own way, and each
    /// flight would then stand there twice. `mistake` tells the user of one.
    bool importCSVFromFile(const std::string& path, bool merge, std::wstring* mistake = nullptr);
    /// Whether it has the columns of a logbook, or at least begins with a date. The labels may be translated.
    static bool isLogbook(std::string_view text);
    /// The first table with those entries of the other one whose keys are new.
    static std::string mergeCSV(std::string_view table, std::string_view other);

    // What the columns hold

    enum Format { TEXT, MULTILINE_TEXT, DAY, TIME, INTEGER, DECIMAL, formatCount };
    static const std::array<const wchar_t*, columnCount> labels;
    static const std::array<Format, columnCount> types;
    /// What a text of the format matches as a whole, and how the user is told of that.
    static const std::array<const char*, formatCount> pattern;
    static const std::array<const wchar_t*, formatCount> dauPattern;
    static bool isWellFormed(const std::string& text, Format format);

    static std::string getKeyFromEntry(const Entry& entry) { return entry[DATE] + entry[DEPARTURE_TIME]; }
    /// From departure and arrival, which may be on the next day. Without an arrival nothing changes.
    static void recalculateTotalTime(Entry& entry);

private:
    using Time = std::chrono::sys_seconds;
    struct Clock {
        Time utc;
        bool isTold;  // by the sensors; else it may be hours off, and be set at any time
        bool isSure;  // with the date, by a receiver that trusts its fix
    };

    void OnSensorUpdate(SensorManager& sensors) override;
    void closeEntry();
    void startSaving();
    void saveInFlight();
    void tellOfLateFailure();
    bool hasLanded(double groundSpeedKnots);
    bool isReceiver(ISensorData::Type type) const;
    bool isOfThisFlight(ISensorData::Type type) const;
    std::optional<Time> findDatedFix() const;
    Clock readClock() const;
    std::chrono::seconds getSecondsSince(double steadySecs) const;
    std::chrono::seconds getFlightTime() const { return getSecondsSince(departureSecs_); }
    void correctDeparture();
    void setDeparture(Entry& entry);
    const Position_Data* findPosition() const;
    std::string getClosesAirportEntry() const;
    static bool readCSV(std::string_view text, Entries& entries);
    static std::string writeCSV(const Entries& entries);

    static constexpr std::size_t longestFile = 256 << 20;  // a million flights
    static constexpr auto savingFailed = L"Logbook: The flight couldn't be saved. Aurilon will try again.";

    SensorManager& sensors_;
    const AircraftManager& aircrafts_;
    ILogbookHost& host_;
    const std::string path_;
    const std::string configurationPath_;
    const std::function<std::int64_t()> clock_;
    const std::function<double()> steadyClock_;

    IniFile configuration_;
    Mode mode_;
    Entries entries_;
    std::shared_future<bool> saving_;  // whether the last attempt has succeeded; none when there was none
    bool isResultDue_ = false;         // of a save in flight, which takes longer than usual
    Entry* openEntry_ = nullptr;       // of the flight being logged; null when there is none
    Clock departure_ = {};             // of that flight
    Time lastBegin_ = {};              // the same by the clock of the last frame
    double departureSecs_ = 0;         // by the steady clock
    std::optional<double> slowSince_;  // by the same; none unless it may have landed
    std::string departureKey_;         // as it was entered
    bool hasReceiver_ = false;         // whether it has begun with one
};
