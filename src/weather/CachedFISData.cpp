#include "weather/CachedFISData.h"

#include <algorithm>
#include <utility>

bool CachedFISData::isValid(double now) const {
    constexpr double lifetimeSecs = 300;
    return now - time_ < lifetimeSecs;
}

bool CachedFISData::empty() const {
    return std::ranges::all_of(reports_, [](const auto& report) { return !report; });
}

bool CachedFISData::isAnyTranslatable() const {
    return std::ranges::any_of(reports_,
                               [](const auto& report) { return report && report->isTranslatable(); });
}

bool CachedFISData::replaceReport(std::unique_ptr<IChartElementReport> report, double time) {
    time_ = time;
    auto& slot = reports_[report->getType()];
    return std::exchange(slot, std::move(report)) != nullptr;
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
