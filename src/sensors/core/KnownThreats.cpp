#include "sensors/core/KnownThreats.h"

bool KnownThreats::add(const Levels& threats, double nowSecs) {
    constexpr double lateSecs = 30;  // a circle in a thermal
    std::erase_if(threats_, [&](const auto& entry) {
        return nowSecs - entry.second.secs > lateSecs && !threats.contains(entry.first);
    });
    bool hasNews = false;
    for (const auto& [key, level] : threats) {
        const auto [place, isNew] = threats_.try_emplace(key, Threat{level, nowSecs});
        Threat& known = place->second;
        hasNews |= isNew || level > known.level;
        if (level >= known.level || nowSecs - known.secs > lateSecs) known = {level, nowSecs};
    }
    return hasNews;
}
