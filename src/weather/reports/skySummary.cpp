#include "weather/reports/skySummary.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int highestCeilingFt = 19999;
constexpr int goodVisibilityM = 5000;
constexpr double dayBeginsHour = 8, dayEndsHour = 20;  // local solar time

bool isCeiling(Ceiling::Type cover, int heightFt) {
    return (cover == Ceiling::BROKEN || cover == Ceiling::OVERCAST) && heightFt <= highestCeilingFt;
}

/// Enters one group after the other. Clouds, weather and visibility that are only forecast, after a word such
/// as TEMPO, count like those observed. Forecast wind and clear sky are ignored.
struct SkySummariser {
    const double longitude;
    SkyCondition sky{};
    bool isTrend = false;

    void operator()(const WeatherGroup::Wind& wind) {
        if (isTrend || wind.directionDeg == variableWindDirection) return;
        sky.windDirection = static_cast<float>(wind.directionDeg);
        sky.windSpeed = static_cast<float>(wind.speedKt);
    }

    void operator()(const WeatherGroup::Clouds& layer) {
        if (isTrend && layer.cover == Ceiling::SKY_CLEAR) return;
        sky.isSkyTold = true;
        const bool hasCeiling = isCeiling(sky.cover, sky.ceilingFeet);
        const bool isLower = layer.heightFt < sky.ceilingFeet;
        if (isCeiling(layer.cover, layer.heightFt) ? !hasCeiling || isLower : !hasCeiling && isLower) {
            sky.cover = layer.cover;
            sky.ceilingFeet = layer.heightFt;
        }
    }

    void operator()(const WeatherGroup::ObscuredSky& obscured) {
        sky.isSkyTold = true;
        if (obscured.verticalVisibilityFt) {
            (*this)(WeatherGroup::Clouds{Ceiling::OVERCAST, *obscured.verticalVisibilityFt});
        } else if (!isCeiling(sky.cover, sky.ceilingFeet)) {
            sky.cover = Ceiling::OVERCAST;
            sky.ceilingFeet = SkyCondition::noLayer;
        }
    }

    void operator()(WeatherGroup::Keyword keyword) {
        using enum WeatherGroup::Keyword;
        isTrend |= keyword == TEMPO || keyword == INTER || keyword == BECMG;
        if (isTrend || keyword != CAVOK) return;
        sky.isSkyTold = true;
        sky.cover = Ceiling::SKY_CLEAR;
    }

    void operator()(const WeatherGroup::ChangeTime&) { isTrend = true; }
    void operator()(const WeatherGroup::Probability&) { isTrend = true; }

    void operator()(const WeatherGroup::IssueTime& time) {
        double solarHour = std::fmod(time.minute / 60.0 + time.hour + longitude / 15, 24);
        if (solarHour < 0) solarHour += 24;
        sky.night = solarHour < dayBeginsHour || solarHour > dayEndsHour;
    }

    void operator()(const WeatherGroup::Weather& weather) {
        const auto isOver = [](const Phenomena::Data& element) { return element.isOneOf({"RE"}); };
        if (std::ranges::any_of(weather.elements, isOver)) return;
        for (const Phenomena::Data& element : weather.elements) {
            if (element.isOneOf({"-"})) sky.heavy = false;
            sky.heavy |= element.isOneOf({"+", "SH"});
            sky.thunderstorm |= element.isOneOf({"TS"});
            sky.freezing |= element.isOneOf({"FZ"});
            sky.rain |= element.isOneOf({"DZ", "RA"});
            sky.snow |= element.isOneOf({"SN", "SG", "IC", "PL", "GR", "GS"});
            sky.reducedVisibility |= element.isOneOf({"FG", "FU", "VA", "DU", "SA"});
        }
    }

    void operator()(const WeatherGroup::Visibility& visibility) {
        sky.reducedVisibility |= visibility.metres < goodVisibilityM;
    }

    /// The other groups don't show in the box.
    void operator()(const auto&) {}
};

}  // namespace

SkyCondition summariseSky(const std::vector<DecodedLine>& lines, double longitude) {
    SkySummariser summariser{longitude};
    for (const DecodedLine& line : lines)
        for (const WeatherGroup::Any& group : line) std::visit(summariser, group);
    return summariser.sky;
}
