#include "weather/reports/plainLanguage.h"

#include <cmath>

#include "foundation/geo/units.h"
#include "foundation/text/numberFormats.h"
#include "foundation/text/strings.h"

namespace {

using std::to_string;

constexpr const char* ceilingTranslation[] = {"sky clear", "few", "scattered", "broken", "overcast"};

std::string wholeText(double value) { return to_string(std::llround(value)); }

std::string windSpeedText(double knots) {
    constexpr double kmhPerMetrePerSecond = 3.6;
    return wholeText(knots) + "kt (" + wholeText(knots * metresPerSecondPerKnot * kmhPerMetrePerSecond) +
           "km/h)";
}

std::string temperatureText(int celsius) {
    return to_string(celsius) + " °C (" + wholeText(32 + celsius * 1.8) + " °F)";
}

std::string sentenceOf(const WeatherGroup::Validity& period) {
    const std::string start = "Valid from " + to_string(period.fromHour);
    const std::string until = " to " + to_string(period.toHour);
    const std::string lastDay = to_string(period.toDay) + " of this month";
    if (period.fromDay == period.toDay) return start + until + " UTC at day " + lastDay;
    return start + " UTC of day " + to_string(period.fromDay) + until + " UTC of day " + lastDay;
}

std::string sentenceOf(const WeatherGroup::ChangeTime& time) {
    return "Valid from " + to_string(time.hour) + ":" + withTwoDigits(time.minute) + " UTC" +
           (time.day ? " of day " + to_string(*time.day) + " of this month" : "");
}

std::string sentenceOf(const WeatherGroup::IssueTime& time) {
    return "Issue time: " + withTwoDigits(time.hour) + ":" + withTwoDigits(time.minute) + " UTC of day " +
           to_string(time.day) + " of this month";
}

std::string sentenceOf(const WeatherGroup::Wind& wind) {
    const std::string direction = wind.directionDeg == variableWindDirection
                                      ? "variable"
                                      : "from " + to_string(wind.directionDeg) + "°";
    const std::string gusts = wind.gustKt >= 0 ? " gusts: " + windSpeedText(wind.gustKt) : "";
    return "Wind " + direction + " at " + windSpeedText(wind.speedKt) + gusts;
}

std::string sentenceOf(const WeatherGroup::WindRange& range) {
    return "Wind variable from " + to_string(range.fromDeg) + "° to " + to_string(range.toDeg) + "°";
}

std::string sentenceOf(const WeatherGroup::Clouds& layer) {
    if (layer.cover == Ceiling::SKY_CLEAR) return "No significant clouds";
    return std::string(layer.cumulonimbus ? "Cumulonimbus clouds " : "Clouds ") +
           ceilingTranslation[layer.cover] + " at " + to_string(layer.heightFt) + "feet (" +
           wholeText(layer.heightFt * metresPerFoot) + "m) AGL";
}

/// Only the map's weather box shows it.
std::string sentenceOf(const WeatherGroup::ObscuredSky&) { return {}; }

std::string sentenceOf(WeatherGroup::Keyword keyword) {
    switch (keyword) {
        using enum WeatherGroup::Keyword;
        case CAVOK:
            return "Clouds and visibility ok";
        case TEMPO:
            return "Temporary weather changes:";
        case INTER:
            return "Intermittent weather changes:";
        case BECMG:
            return "Becoming:";
        case NOSIG:
            return "No significant changes expected in the following 2 hours.";
        case TCU:
            return "Towering cumulus clouds";
        case CB:
            return "Cumulonimbus clouds";
    }
    return {};
}

std::string sentenceOf(const WeatherGroup::Probability& probability) {
    return to_string(probability.percent) + "% probability:";
}

std::string sentenceOf(const WeatherGroup::Temperatures& temperatures) {
    return "Temperature: " + temperatureText(temperatures.airC) +
           " Dewpoint: " + temperatureText(temperatures.dewPointC);
}

std::string sentenceOf(const WeatherGroup::Pressure& pressure) {
    constexpr double inchesHgPerHectopascal = 0.029530027140389832;
    return "QNH/Altimeter Setting: " + wholeText(pressure.hPa) + "mBar " +
           roundToString(pressure.hPa * inchesHgPerHectopascal, 2) + "Hg";
}

std::string sentenceOf(const WeatherGroup::Weather& weather) {
    std::string text;
    for (const Phenomena::Data& element : weather.elements) {
        if (!text.empty()) text += ' ';
        text += element.getTranslation();
    }
    return text;
}

std::string sentenceOf(const WeatherGroup::Visibility& visibility) {
    return "Visibility " + roundToString(visibility.metres / metresPerNauticalMile, 2) + "NM (" +
           roundToString(visibility.metres / 1000.0, 1) + "km)";
}

}  // namespace

std::string toPlainLanguage(const DecodedLine& line) {
    std::string text;
    for (const WeatherGroup::Any& group : line) {
        const std::string sentence = std::visit([](const auto& known) { return sentenceOf(known); }, group);
        if (!sentence.empty()) text += sentence + '\n';
    }
    return text;
}
