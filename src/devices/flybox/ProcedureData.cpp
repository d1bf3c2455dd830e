#include "devices/flybox/ProcedureData.h"

#include <algorithm>
#include <cstdio>

#include "devices/measurements.h"
#include "foundation/math/angles.h"
#include "foundation/text/strings.h"
#include "sensors/nmea/NMEA_Parser.h"

namespace {

/// With leading zeros, up to so many digits before the point.
std::string formatFixed(double value, std::size_t wholeDigits, int decimals) {
    const std::string text = roundToString(value > 0 ? value : 0, decimals);
    const std::size_t written = std::min(text.find('.'), text.size());
    return std::string(wholeDigits - std::min(written, wholeDigits), '0') + text;
}

/// Degrees and minutes, then the hemisphere. Rounded first, since the minutes may become a degree.
std::string formatCoordinate(double degrees, std::size_t degreeDigits, char positive, char negative) {
    constexpr long stepsPerMinute = 10000, stepsPerDegree = 60 * stepsPerMinute;
    const long steps = std::lround(std::abs(degrees) * stepsPerDegree);
    return formatFixed(static_cast<double>(steps / stepsPerDegree), degreeDigits, 0) +
           formatFixed(static_cast<double>(steps % stepsPerDegree) / stepsPerMinute, 2, 4) + ',' +
           (degrees < 0 ? negative : positive);
}

/// Without the characters that end fields and sentences.
std::string formatName(const std::string& name) {
    constexpr std::size_t longest = 15;
    std::string field = name.substr(0, longest);
    std::ranges::replace_if(
        field, [](char c) { return std::string_view(",$*\n\r").find(c) != std::string_view::npos; }, '-');
    return field;
}

}  // namespace

std::string ProcedureData::createGPRMB() const {
    const std::string bearing = formatFixed(Angle0to360(bearingDeg), 3, 1);
    const std::string fields[] = {
        active ? "A" : "V",
        formatFixed(std::min(crossTrackErrorNM, 9.99), 1, 2),
        steerRight ? "R" : "L",
        "---",  // the origin
        formatName(targetName),
        formatCoordinate(destination.latitude, 2, 'N', 'S'),
        formatCoordinate(Angle180(destination.longitude), 3, 'E', 'W'),  // the chart may count up to 360
        formatFixed(std::min(rangeNM, 999.9), 3, 1),
        bearing == "360.0" ? "000.0" : bearing,
        formatFixed(closingVelocityKt, 3, 1),
        "V",  // not arrived
    };
    std::string sentence = "$GPRMB";
    for (const std::string& field : fields) sentence += ',' + field;
    char end[8];
    std::snprintf(end, sizeof end, "*%02x\n", calculateNMEAChecksum(sentence));
    return sentence + end;
}

std::string ProcedureData::createSentences() const {
    const bool isValid = isPosition(Angle180(destination.longitude), destination.latitude) &&
                         areMeasurements(crossTrackErrorNM, altitudeDeviationFt, targetAltitudeFt, rangeNM,
                                         bearingDeg, closingVelocityKt);
    if (!active || !isValid) return std::string(idleSentence);
    return createGPRMB() + "$ALT," + convertToString(std::lround(targetAltitudeFt)) + ',' +
           convertToString(std::lround(altitudeDeviationFt)) + '\n';
}
