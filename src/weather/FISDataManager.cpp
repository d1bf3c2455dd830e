#include "weather/FISDataManager.h"

#include <algorithm>
#include <cmath>
#include <iostream>
#include <limits>
#include <utility>

#include "foundation/clock.h"
#include "foundation/files/Logger.h"
#include "foundation/text/strings.h"
#include "sensors/core/ISeekableSensor.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/receiverTime.h"
#include "weather/reports/AMetarTafBase.h"
#include "weather/sources/textProducts.h"

constexpr double longAgo = -std::numeric_limits<double>::infinity();

/// Like the time of day, it goes on when the receiver falls silent.
static std::optional<std::chrono::sys_days> readDateOfNow(const SensorManager& sensors) {
    const auto date = readUTCDate(sensors);
    const auto time = readUTCTimeOfDay(sensors);
    const double age = sensors.getDataAge(ISensorData::GPS);
    if (!date || !time || !std::isfinite(age)) return {};
    return std::chrono::floor<std::chrono::days>(*date + std::chrono::duration<double>(*time + age));
}

FISDataManager::FISDataManager(std::unique_ptr<IFISDataSource> source, Surroundings surroundings)
    : surroundings_(std::move(surroundings)), fisSource_(std::move(source)) {}

const IChartElementReport* FISDataManager::findCurrentMetar(int elementId) {
    const CachedFISData* const entry = fisCache_.find(elementId);
    const IChartElementReport* const metar = entry ? entry->getReport(IChartElementReport::METAR) : nullptr;
    return metar && !(isTimeReal_ && metar->getIssue().isOutdated(utcMinute_, utcDate_)) ? metar : nullptr;
}

void FISDataManager::addReport(int elementId, const IChartElementReport& report, double time,
                               float playPosition) {
    if (!fisCache_.find(elementId)) fisCache_.addElement(elementId, CachedFISData(time));
    CachedFISData& entry = *fisCache_.find(elementId);
    const IChartElementReport* const known = entry.getReport(report.getType());
    if (known && (report.getIssue().isOlderThan(known->getIssue(), utcMinute_, utcDate_) ||
                  report.calcHTITranslation(true) == known->calcHTITranslation(true)))
        return entry.confirmReport(report.getType(), time);
    const bool hadWeather = findCurrentMetar(elementId);
    const bool isRenewed = entry.replaceReport(report.newCopy(), time, playPosition);
    const bool isNew = !isRenewed || (!hadWeather && findCurrentMetar(elementId));
    news_ = std::max(news_, isNew ? News::New : News::Renewed);
}

void FISDataManager::addTextFISData(const std::string& text) {
    std::cout << "addTextFISData: \"" << text << "\"\n";
    const std::unique_ptr<AMetarTafBase> report = makeReportOfTextProduct(text);
    if (!report) return;
    const int elementId = surroundings_.findStation(report->getStation());
    if (elementId != noStation) addReport(elementId, *report, getSecs(), playPosition_);
}

void FISDataManager::OnSensorUpdate(SensorManager& sensors) {
    int hours = 0, minutes = 0, seconds = 0;
    const bool isUTCTold = sensors.getUTCTime(hours, minutes, seconds);
    utcMinute_ = isUTCTold ? std::optional(hours * 60 + minutes) : std::nullopt;
    const ISensor* const clock = sensors.getDefaultSensor(ISensorData::GPS);
    isTimeReal_ = !clock || clock->tellsRealTime();
    utcDate_ = isTimeReal_ ? readDateOfNow(sensors) : std::nullopt;

    const ISensor* const sensor = sensors.getDefaultSensor(ISensorData::UAT_UPLINK);
    if (!sensor) return;
    followRecording(dynamic_cast<const ISeekableSensor*>(sensor));
    // Some sensors keep their last record, whose reports would be stamped fresh for ever.
    if (!sensor->lastTimeUpdated(ISensorData::UAT_UPLINK)) return;
    const auto* const uplinks = sensors.getDefaultData<UATUplink_Data>(ISensorData::UAT_UPLINK);
    if (!uplinks) return;
    for (const UATUplinkPackage& uplink : uplinks->packages)
        for (const std::string& text : readTextProducts(uplink, traces_.take(getSecs())))
            addTextFISData(text);
}

/// Reports of one flight are none for another, and who goes back in it doesn't know yet what is to come.
void FISDataManager::followRecording(const ISeekableSensor* recording) {
    const std::string name = recording ? recording->getName() : "";
    const float former = std::exchange(playPosition_, recording ? recording->getPlayPosition() : 0);
    bool hasForgotten = name != recording_;
    if (hasForgotten) {
        recording_ = name;
        fisCache_.clear();
    } else if (playPosition_ < former) {
        fisCache_.removeIf([&](CachedFISData& entry) {
            const bool hasChanged = entry.rewind(playPosition_);
            hasForgotten |= hasChanged;
            return hasChanged && entry.empty();
        });
    }
    if (!hasForgotten) return;
    news_ = News::New;
    lastChangeNotice_ = -noticeIntervalSecs;
}

bool FISDataManager::requestOutdated(const std::vector<WeatherStation>& stations, double now) {
    fisCache_.setCapacity(std::clamp(stations.size(), fisCache_.getCapacity(), maxCapacity));
    std::cout << "requestedIndices.size(): " << stations.size() << '\n';

    pendingStations_.clear();
    for (const WeatherStation& station : stations) {
        const CachedFISData* const entry = fisCache_.find(station.elementId);
        if (!entry || !entry->isValid(now)) pendingStations_[station.identifier] = station.elementId;
    }
    if (pendingStations_.empty()) return true;
    requestTime_ = now;
    requestRunning_ = fisSource_->requestFISData(pendingStations_);
    return requestRunning_;
}

void FISDataManager::update(double now) {
    const IFISDataSource::Progress progress = fisSource_->update();
    if (progress == IFISDataSource::Progress::Failed) {
        fileReply(longAgo);  // what has come is shown, and the rest can be asked for again
        endRequest(getLastErrorMessage());
    }
    if (progress == IFISDataSource::Progress::Complete) {
        fileReply(now);
        renewPendingEntries();
        endRequest(nullptr);
    }

    if (news_ != News::None && now - lastChangeNotice_ > noticeIntervalSecs) {
        lastChangeNotice_ = now;
        surroundings_.OnDataChanged(std::exchange(news_, News::None) == News::New);
    }
}

void FISDataManager::fileReply(double time) {
    for (const AMetarTafBase* report : fisSource_->getLastMetarTafs()) {
        const std::string identifier = report->getStation();
        if (const int* const elementId = findPendingStation(identifier))
            addReport(*elementId, *report, time);
        else
            writeLog("Error: Unknown identifier in weather reply: " + identifier + "\n");
    }
}

/// Outdated reports go. An empty entry keeps a station that reports nothing from being asked again at once.
void FISDataManager::renewPendingEntries() {
    for (const auto& [identifier, elementId] : pendingStations_) {
        if (!fisCache_.find(elementId)) fisCache_.addElement(elementId, CachedFISData(requestTime_));
        if (fisCache_.find(elementId)->renew(requestTime_)) news_ = std::max(news_, News::Renewed);
    }
}

/// The chart may spell an identifier in lower case, the reply doesn't.
const int* FISDataManager::findPendingStation(const std::string& identifier) const {
    const std::string wanted = convertStringToUpper(identifier);
    auto found = pendingStations_.find(wanted);
    if (found == pendingStations_.end())
        found = std::ranges::find(pendingStations_, wanted,
                                  [](const auto& station) { return convertStringToUpper(station.first); });
    return found == pendingStations_.end() ? nullptr : &found->second;
}

void FISDataManager::endRequest(const char* error) {
    fisSource_->clear();
    pendingStations_.clear();
    requestRunning_ = false;
    surroundings_.OnRequestEnded(error);
}

void FISDataManager::OnChartChanged() {
    fisCache_.clear();
    fisSource_->clear();
    pendingStations_.clear();
}
