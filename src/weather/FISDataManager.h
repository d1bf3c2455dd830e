#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/LRUCache.h"
#include "foundation/RateLimit.h"
#include "sensors/core/ISensorDataReceiver.h"
#include "weather/CachedFISData.h"
#include "weather/layers/WeatherLayers.h"
#include "weather/sources/IFISDataSource.h"
#include "weather/stations.h"

class ISeekableSensor;

/// Keeps the weather of airports by their chart element ids. Reports come unasked from the receiver of ground
/// uplinks, and on request from a source. Times are those of getSecs(). Main thread only.
class FISDataManager final : public ISensorDataReceiver {
public:
    struct Surroundings {
        /// The chart element id, or noStation.
        std::function<int(const std::string& identifier)> findStation;
        /// At most every 10 s. True when one of the reports since was the first of its kind for its airport.
        std::function<void(bool newReport)> OnDataChanged;
        /// With null when the reports have been filed.
        std::function<void(const char* error)> OnRequestEnded;
    };

    FISDataManager(std::unique_ptr<IFISDataSource> source, Surroundings surroundings);

    /// Null when nothing is known of the airport. Good for this frame.
    CachedFISData* getCachedFISData(int elementId) { return fisCache_.find(elementId); }
    /// What the airport reports now. Null when it's silent: weather of hours ago may mislead a pilot.
    const IChartElementReport* findCurrentMetar(int elementId);
    WeatherLayers& getWeatherLayers() { return weatherLayers_; }

    // Reports that come unasked

    /// Stores a copy in place of the one of its kind, unless that is the same or was issued later.
    void addReport(int elementId, const IChartElementReport& report, double time, float playPosition = 0);
    /// Takes a METAR or TAF as ground stations send it, if the chart has its airport.
    void addTextFISData(const std::string& text);
    void OnSensorUpdate(SensorManager& sensors) override;

    // Reports on request

    /// Asks the source for those stations whose entries are no longer valid; not while a request is running.
    /// False when one is needed and can't be started. Entries stay as they are until the reply is complete.
    [[nodiscard]] bool requestOutdated(const std::vector<WeatherStation>& stations, double now);
    bool isRequestRunning() const { return requestRunning_; }
    const char* getLastErrorMessage() const { return fisSource_->getLastErrorMessage(); }

    /// Once a frame.
    void update(double now);
    /// Forgets all: the ids may name other elements now.
    void OnChartChanged();

private:
    void followRecording(const ISeekableSensor* recording);
    void fileReply(double time);
    void renewPendingEntries();
    const int* findPendingStation(const std::string& identifier) const;
    void endRequest(const char* error);

    static constexpr std::size_t initialCapacity = 1000, maxCapacity = 2000;
    static constexpr double noticeIntervalSecs = 10;

    const Surroundings surroundings_;
    WeatherLayers weatherLayers_;
    LRUCache<int, CachedFISData> fisCache_{initialCapacity};

    const std::unique_ptr<IFISDataSource> fisSource_;
    IFISDataSource::Stations pendingStations_;
    double requestTime_ = 0;
    bool requestRunning_ = false;
    std::string recording_;                         // the one that plays; its weather is that of another day
    float playPosition_ = 0;                        // of it
    std::optional<int> utcMinute_;                  // of the day, if a receiver has told it
    std::optional<std::chrono::sys_days> utcDate_;  // if it has told that too
    bool isTimeReal_ = false;                       // not that of a simulator or recording
    RateLimit traces_{2};                           // of uplinks, each of which fills a screen

    enum class News { None, Renewed, New };
    News news_ = News::None;  // the greatest since the last notice
    double lastChangeNotice_ = -noticeIntervalSecs;
};
