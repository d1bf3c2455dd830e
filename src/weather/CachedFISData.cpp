#include "weather/CachedFISData.h"

#include <algorithm>
#include <utility>

constexpr double reportLifetimeSecs = 300;

bool CachedFISData::isValid(double now) const { return now - time_ < reportLifetimeSecs; }

bool CachedFISData::empty() const {
    return std::ranges::all_of(reports_, [](const Told& told) { return !told.report; });
}

bool CachedFISData::isAnyTranslatable() const {
    return std::ranges::any_of(reports_,
                               [](const Told& told) { return told.report && told.report->isTranslatable(); });
}

bool CachedFISData::replaceReport(std::unique_ptr<IChartElementReport> report, double time,
                                  float playPosition) {
    const IChartElementReport::Type type = report->getType();
    confirmReport(type, time);
    reports_[type].playPosition = playPosition;
    return std::exchange(reports_[type].report, std::move(report)) != nullptr;
}

void CachedFISData::confirmReport(IChartElementReport::Type type, double time) {
    time_ = reports_[type].time = time;
}

bool CachedFISData::renew(double requestTime) {
    time_ = std::max(time_, requestTime);
    bool hasDeleted = false;
    for (Told& told : reports_)
        if (requestTime - told.time >= reportLifetimeSecs)
            hasDeleted |= std::exchange(told.report, nullptr) != nullptr;
    return hasDeleted;
}

bool CachedFISData::rewind(float playPosition) {
    bool hasDeleted = false;
    for (Told& told : reports_)
        if (told.playPosition > playPosition) hasDeleted |= std::exchange(told.report, nullptr) != nullptr;
    return hasDeleted;
}

std::string calcHTITranslation(const CachedFISData* entry, bool withMetar, bool withTaf, bool rawOnly) {
    std::string page;
    if (!entry) return page;
    const auto append = [&](IChartElementReport::Type type) {
        const IChartElementReport* const report = entry->getReport(type);
        if (!report || !report->isTranslatable()) return;
        if (!page.empty()) page += '\\';
        page += report->calcHTITranslation(rawOnly);
    };
    if (withMetar) append(IChartElementReport::METAR);
    if (withTaf) append(IChartElementReport::TAF);
    return page;
}
