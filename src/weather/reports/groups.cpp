#include "weather/reports/groups.h"

#include <algorithm>
#include <cmath>

#include "foundation/geo/units.h"
#include "foundation/text/strings.h"

namespace {

constexpr double metresPerStatuteMile = 1609.34;
constexpr int feetPerHeightUnit = 100;
constexpr double absurdVisibilityM = 1e9;  // two of these still fit an int
constexpr std::size_t visibilityDigits = 4;

int numberOf(std::string_view text) { return convertStringTo<int>(text); }

bool isDigits(std::string_view text) { return !text.empty() && isPositiveInteger(text); }

/// 1 for a token without a unit of length.
double getMetresPerUnit(std::string_view token) {
    return token.ends_with("SM") ? metresPerStatuteMile : token.ends_with("NM") ? metresPerNauticalMile : 1;
}

std::optional<int> toWholeMetres(double metres) {
    if (!(std::abs(metres) < absurdVisibilityM)) return std::nullopt;  // also after a division by zero
    return static_cast<int>(std::lround(metres));
}

/// 0800, 2400NDV, 10SM, P6SM, M1/4SM
std::optional<int> readDistanceM(std::string_view token) {
    if (token.ends_with("NDV")) token.remove_suffix(3);  // one sensor can't tell the directions apart
    if (isADouble(token) && token.size() <= visibilityDigits)
        return toWholeMetres(convertStringTo<double>(token));
    const double metresPerUnit = getMetresPerUnit(token);
    if (token.size() < 3 || metresPerUnit == 1) return std::nullopt;

    std::string_view number = token.substr(0, token.size() - 2);
    if (number.starts_with('P') || number.starts_with('M')) number.remove_prefix(1);
    if (isADouble(number)) return toWholeMetres(convertStringTo<double>(number) * metresPerUnit);

    const std::size_t slash = number.find('/');
    if (slash == number.npos) return std::nullopt;
    const std::string_view above = number.substr(0, slash), below = number.substr(slash + 1);
    if (above.empty() || below.empty() || !isAnInteger(above) || !isAnInteger(below)) return std::nullopt;
    return toWholeMetres(convertStringTo<double>(above) / convertStringTo<double>(below) * metresPerUnit);
}

/// 12, M05
std::optional<int> readTemperatureC(std::string_view text) {
    const bool minus = text.starts_with('M');
    if (minus) text.remove_prefix(1);
    if (!isDigits(text) || text.size() > 2) return std::nullopt;
    return minus ? -numberOf(text) : numberOf(text);
}

bool isWithin(std::string_view text, int lowest, int highest) {
    return isDigits(text) && numberOf(text) >= lowest && numberOf(text) <= highest;
}
bool isDay(std::string_view text) { return isWithin(text, 1, 31); }
bool isHour(std::string_view text) { return isWithin(text, 0, 24); }

/// Two numbers of two characters each.
bool readTime(int& hour, int& minute, std::string_view text) {
    const std::string_view hh = text.substr(0, 2), mm = text.substr(2, 2);
    if (!isHour(hh) || !isWithin(mm, 0, 59)) return false;
    hour = numberOf(hh);
    minute = numberOf(mm);
    return true;
}

/// One more in front.
bool readDayAndTime(int& day, int& hour, int& minute, std::string_view text) {
    const std::string_view dd = text.substr(0, 2);
    if (!isDay(dd) || !readTime(hour, minute, text.substr(2))) return false;
    day = numberOf(dd);
    return true;
}

}  // namespace

bool parseWind(int& directionDeg, double& speedKt, double& gustKt, std::string_view token) {
    const bool metric = token.ends_with("MPS");
    if (token.size() < 7 || !(metric || token.ends_with("KT"))) return false;
    const std::string_view direction = token.substr(0, 3), speed = token.substr(3);
    if (!(direction == "VRB" || isAnInteger(direction)) || !isAnInteger(speed.substr(0, 2))) return false;

    // Speeds have two digits, and three from 100 on.
    const double unitsPerKnot = metric ? metresPerSecondPerKnot : 1;
    if (const std::string_view rest = speed.substr(speed.find_first_not_of("0123456789", 2));
        rest.starts_with('G')) {
        if (!isAnInteger(rest.substr(1, 2))) return false;
        gustKt = numberOf(rest.substr(1)) / unitsPerKnot;
    }
    speedKt = numberOf(speed) / unitsPerKnot;
    directionDeg = direction == "VRB" ? variableWindDirection : numberOf(direction);
    return true;
}

bool parseVariableWind(int& fromDeg, int& toDeg, std::string_view token) {
    if (token.size() != 7 || token[3] != 'V') return false;
    const std::string_view from = token.substr(0, 3), to = token.substr(4);
    if (!isAnInteger(from) || !isAnInteger(to)) return false;
    fromDeg = numberOf(from);
    toDeg = numberOf(to);
    return true;
}

bool parseVisibility(int& metres, std::string_view token, std::string_view following) {
    if (metres >= 0) return false;
    std::optional<int> distanceM = readDistanceM(token);
    // Behind one in metres stands the least in any direction: 5000 1000.
    if (const double metresPerUnit = getMetresPerUnit(following); isADouble(token) && metresPerUnit != 1) {
        const std::optional<int> fractionM = readDistanceM(following);
        const auto wholeM = toWholeMetres(convertStringTo<double>(token) * metresPerUnit);
        if (fractionM && wholeM) distanceM = *wholeM + *fractionM;
    }
    if (distanceM) metres = *distanceM;
    return distanceM.has_value();
}

bool parsePhenomena(std::vector<Phenomena::Data>& elements, std::string_view token) {
    std::vector<Phenomena::Data> found;
    while (!token.empty()) {
        const std::string_view code = token.substr(0, token[0] == '+' || token[0] == '-' ? 1 : 2);
        const std::optional<Phenomena::Data> element = Phenomena::find(code);
        if (!element) return false;
        found.push_back(*element);
        token.remove_prefix(code.size());
    }
    elements.insert(elements.end(), found.begin(), found.end());
    return !found.empty();
}

bool parseClouds(Ceiling::Type& cover, int& heightFt, bool& cumulonimbus, std::string_view token) {
    cumulonimbus = false;
    if (token == "SKC" || token == "NSC" || token == "NCD" || token == "CLR") {
        cover = Ceiling::SKY_CLEAR;
        heightFt = -1;
        return true;
    }
    if (token.size() < 6) return false;

    cover = token.starts_with("FEW")   ? Ceiling::FEW
            : token.starts_with("SCT") ? Ceiling::SCATTERED
            : token.starts_with("BKN") ? Ceiling::BROKEN
            : token.starts_with("OVC") ? Ceiling::OVERCAST
                                       : Ceiling::INVALID;
    const std::string_view height = token.substr(3, 3);
    if (cover == Ceiling::INVALID || !isAnInteger(height)) return false;
    cumulonimbus = token.ends_with("CB");
    heightFt = numberOf(height) * feetPerHeightUnit;
    return true;
}

bool parseVerticalVisibility(std::optional<int>& heightFt, std::string_view token) {
    if (token.size() != 5 || !token.starts_with("VV")) return false;
    const std::string_view height = token.substr(2);
    if (isDigits(height))
        heightFt = numberOf(height) * feetPerHeightUnit;
    else if (height == "///")
        heightFt.reset();
    else
        return false;
    return true;
}

bool parseTempAndDewpoint(int& temperatureC, int& dewPointC, std::string_view token) {
    const std::size_t slash = token.find('/');
    if (slash == token.npos) return false;
    const std::optional<int> temperature = readTemperatureC(token.substr(0, slash));
    const std::optional<int> dewPoint = readTemperatureC(token.substr(slash + 1));
    if (!temperature || !dewPoint) return false;
    temperatureC = *temperature;
    dewPointC = *dewPoint;
    return true;
}

bool parseAltimeterSetting(double& pressureHPa, std::string_view token) {
    if (token.size() < 2 || (token[0] != 'Q' && token[0] != 'A') || !isAnInteger(token.substr(1)))
        return false;
    const int number = numberOf(token.substr(1));
    pressureHPa = token[0] == 'Q' ? number : number * 0.01 * hectopascalsPerInchHg;
    return true;
}

bool parseIssueTime(int& day, int& hour, int& minute, std::string_view token) {
    return token.size() == 7 && token.ends_with('Z') && readDayAndTime(day, hour, minute, token);
}

bool parseValidity(int& fromDay, int& fromHour, int& toDay, int& toHour, std::string_view token) {
    const bool oldForm = token.size() == 6;
    if (!oldForm && !(token.size() == 9 && token[4] == '/')) return false;
    const std::string_view firstDay = token.substr(0, 2), firstHour = token.substr(2, 2),
                           lastDay = oldForm ? firstDay : token.substr(5, 2),
                           lastHour = token.substr(token.size() - 2);
    if (!isDay(firstDay) || !isHour(firstHour) || !isDay(lastDay) || !isHour(lastHour)) return false;
    fromDay = numberOf(firstDay);
    fromHour = numberOf(firstHour);
    toDay = numberOf(lastDay);
    toHour = numberOf(lastHour);
    return true;
}

bool parseFM(std::optional<int>& day, int& hour, int& minute, std::string_view token) {
    if (!token.starts_with("FM")) return false;
    const std::string_view time = token.substr(2);
    if (time.size() == 4) return readTime(hour, minute, time);
    int dayOfMonth = 0;
    if (time.size() != 6 || !readDayAndTime(dayOfMonth, hour, minute, time)) return false;
    day = dayOfMonth;
    return true;
}

bool parseProbability(int& percent, std::string_view token) {
    if (!token.starts_with("PROB") || !isAnInteger(token.substr(4))) return false;
    percent = numberOf(token.substr(4));
    return true;
}
