#include "sensors/core/KnownThreats.h"

#include <algorithm>

static constexpr double lateSecs = 30;  // a circle in a thermal

bool KnownThreats::add(const Threats& threats, double nowSecs) {
    std::erase_if(known_, [&](const auto& entry) {
        return nowSecs - entry.second.level.secs > lateSecs && !threats.contains(entry.first);
    });
    Known* news = nullptr;
    double newsSeparation = 0;
    for (const auto& [key, threat] : threats) {
        Known& known = known_[key];
        if (!known.update(threat, nowSecs) || (news && threat.calcSeparation() >= newsSeparation)) continue;
        news = &known;
        newsSeparation = threat.calcSeparation();
    }
    if (news) news->newsSecs = nowSecs;
    return news;
}

bool KnownThreats::Known::update(const Threat& threat, double nowSecs) {
    if (threat.climb) climbSecs = nowSecs;
    // Transponders leave out their height at times.
    const bool keepsHeight = !threat.climb && nowSecs - climbSecs <= lateSecs;
    // Who climbs and sinks about there doesn't come nearer each time.
    const int limitFt = atOwnHeight.value ? 800 : ownHeightFt;
    const bool isAtHeight = keepsHeight ? atOwnHeight.value : isAtOwnHeight(threat.climb, limitFt);
    const bool isCloser = level.update(getDistanceLevel(threat.distance), nowSecs);
    return atOwnHeight.update(isAtHeight, nowSecs) || isCloser;
}

bool KnownThreats::Most::update(int now, double nowSecs) {
    const bool isMore = now > value;
    if (now >= value || nowSecs - secs > lateSecs) *this = {now, nowSecs};
    return isMore;
}

std::optional<std::uint32_t> KnownThreats::findNews(const Threats& threats, double nowSecs) const {
    constexpr double shownSecs = 10;
    const auto isNearer = [](const auto& one, const auto& other) {
        return one.second.calcSeparation() < other.second.calcSeparation();
    };
    const auto closest = std::ranges::min_element(threats, isNearer);
    auto news = threats.end();
    for (auto threat = threats.begin(); threat != threats.end(); ++threat) {
        const auto known = known_.find(threat->first);
        if (threat == closest || known == known_.end() || nowSecs - known->second.newsSecs > shownSecs)
            continue;
        if (news == threats.end() || isNearer(*threat, *news)) news = threat;
    }
    return news == threats.end() ? std::nullopt : std::optional(news->first);
}
