#pragma once

#include <variant>

#include "weather/reports/AMetarTafBase.h"
#include "weather/reports/groups.h"

/// What the tokens of a report stand for.
struct WeatherGroup {
    struct Validity {
        int fromDay, fromHour, toDay, toHour;
    };
    struct ChangeTime {
        std::optional<int> day;
        int hour, minute;
    };
    struct IssueTime {
        int day, hour, minute;
    };
    struct Wind {
        int directionDeg;  // or variableWindDirection
        double speedKt;
        double gustKt;  // the last one of the line so far; negative for none
    };
    struct WindRange {
        int fromDeg, toDeg;
    };
    struct Clouds {
        Ceiling::Type cover;
        int heightFt;
        bool cumulonimbus = false;
    };
    struct ObscuredSky {
        std::optional<int> verticalVisibilityFt;
    };
    enum class Keyword { CAVOK, TEMPO, INTER, BECMG, NOSIG, TCU, CB };
    struct Probability {
        int percent;
    };
    struct Temperatures {
        int airC, dewPointC;
    };
    struct Pressure {
        double hPa;
    };
    struct Weather {
        std::vector<Phenomena::Data> elements;
    };
    struct Visibility {
        int metres;
    };

    using Any = std::variant<Validity, ChangeTime, IssueTime, Wind, WindRange, Clouds, ObscuredSky, Keyword,
                             Probability, Temperatures, Pressure, Weather, Visibility>;
};

using DecodedLine = std::vector<WeatherGroup::Any>;

/// One for each line. Unknown groups are left out, and so are the station's identifier and the remarks, which
/// only look like groups.
std::vector<DecodedLine> decodeLines(const AMetarTafBase::Lines& lines);
