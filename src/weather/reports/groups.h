#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "weather/reports/Phenomena.h"

// Each decoder knows one kind of group of a METAR or TAF, and returns whether the token is of that kind. Some
// tokens suit several; decodedLines.h asks in the right order. Times are UTC, days those of the month.

struct Ceiling {
    enum Type { SKY_CLEAR, FEW, SCATTERED, BROKEN, OVERCAST, INVALID };
};

constexpr int variableWindDirection = -1;

/// 27015G25KT, VRB03KT, 24008MPS. The gust stays as it is when the group has none.
[[nodiscard]] bool parseWind(int& directionDeg, double& speedKt, double& gustKt, std::string_view token);
/// 180V240
[[nodiscard]] bool parseVariableWind(int& fromDeg, int& toDeg, std::string_view token);

/// 9999, P6SM (more than), M1/4SM (less than), 3NM, or 1 with 1/2SM following. Only while `metres` is
/// negative, so the first group counts.
[[nodiscard]] bool parseVisibility(int& metres, std::string_view token, std::string_view following);

/// +TSRA. Appends to the list.
[[nodiscard]] bool parsePhenomena(std::vector<Phenomena::Data>& elements, std::string_view token);

/// FEW020CB; NCD and its like have the height -1. Cover and flag may be written even when it fails.
[[nodiscard]] bool parseClouds(Ceiling::Type& cover, int& heightFt, bool& cumulonimbus,
                               std::string_view token);
/// VV002, or VV/// without a height.
[[nodiscard]] bool parseVerticalVisibility(std::optional<int>& heightFt, std::string_view token);

/// 12/M08
[[nodiscard]] bool parseTempAndDewpoint(int& temperatureC, int& dewPointC, std::string_view token);
/// Q1013, A2992
[[nodiscard]] bool parseAltimeterSetting(double& pressureHPa, std::string_view token);

/// 121750Z
[[nodiscard]] bool parseIssueTime(int& day, int& hour, int& minute, std::string_view token);
/// 1212/1318, or the old form 121218 within one day.
[[nodiscard]] bool parseValidity(int& fromDay, int& fromHour, int& toDay, int& toHour,
                                 std::string_view token);
/// FM121800, or FM1800, which leaves the day as it is.
[[nodiscard]] bool parseFM(std::optional<int>& day, int& hour, int& minute, std::string_view token);
/// PROB30
[[nodiscard]] bool parseProbability(int& percent, std::string_view token);
