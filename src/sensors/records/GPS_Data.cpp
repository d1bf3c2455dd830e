#include "sensors/records/GPS_Data.h"

#include <cmath>
#include <iostream>

#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"

namespace {

/// Degrees and minutes with the letter of the direction.
std::wstring toDegreesAndMinutes(double angle, wchar_t positive, wchar_t negative) {
    const double magnitude = std::abs(angle);
    const double degrees = std::trunc(magnitude);
    return convertToWString(degrees) + L"° " + convertToWString((magnitude - degrees) * 60) + L"' " +
           (angle < 0 ? negative : positive);
}

}  // namespace

std::wstring GPS_Data::calcLatitudeString() const { return toDegreesAndMinutes(latitude, L'N', L'S'); }
std::wstring GPS_Data::calcLongitudeString() const { return toDegreesAndMinutes(longitude, L'E', L'W'); }

std::optional<int> GPS_Data::getTimeOfDay() const {
    const auto isWithin = [](int value, int end) { return value >= 0 && value < end; };
    constexpr int withLeapSecond = 61;
    if (!timeAvailable || !isWithin(hours, 24) || !isWithin(minutes, 60) ||
        !isWithin(seconds, withLeapSecond))
        return {};
    return hours * 3600 + minutes * 60 + seconds;
}

void GPS_Data::setTimeOfDay(double secondsOfDay) {
    const int whole = static_cast<int>(secondsOfDay);
    hours = whole / 3600 % 24;
    minutes = whole / 60 % 60;
    seconds = whole % 60;
    milliseconds = 0;
    timeAvailable = true;
}

std::string GPS_Data::toString() const {
    const auto flag = [](bool available) { return available ? "1" : "0"; };
    const auto integer = [](auto value) { return convertToString(value); };
    const auto number = [](double value) { return roundToString(value, 6); };

    std::string text;
    text +=
        std::string("Available Data: Time:") + flag(timeAvailable) + " Position:" + flag(positionAvailable);
    text +=
        std::string(" Altitude:") + flag(altitudeAvailable) + " DilutionOfPrecision:" + flag(dopAvailable);
    text += std::string(" Date:") + flag(dateAvailable) + " Speed:" + flag(speedAvailable);
    text += std::string(" GroundTrack:") + flag(trackAvailable);
    text += std::string(" MagneticVariation:") + flag(magneticVariationAvailable) + "\n";
    text += "Time (UTC): " + integer(hours) + ":" + integer(minutes) + ":" + integer(seconds);
    text += "  Milliseconds: " + integer(milliseconds) + "\n";
    text += "timeStamp: " + integer(timeStamp) + "\n";
    text += "Date: " + integer(day) + "." + integer(month) + "." + integer(year) + "\n";
    text += "Latitude: " + convertWStringToUtf8String(calcLatitudeString()) + " (" + number(latitude) + "°)";
    text += " Longitude: " + convertWStringToUtf8String(calcLongitudeString());
    text += " (" + number(longitude) + "°)\n";
    text += "Fix Quality: " + integer(fixQuality) + "\n";
    text += "#Satellites: " + integer(satellites) + "\n";
    text += "Altitude: " + number(altitude) + " meters\n";
    text += "Fix Type: " + integer(fixType) + "\n";
    text += "PDOP: " + number(pdop) + " HDOP: " + number(hdop) + " VDOP: " + number(vdop) + "\n";
    text += "Position/Velocity/Track Status: " + integer(status) + "\n";
    text += "GroundSpeed: " + number(groundSpeed) + " knots\n";
    text += "GroundTrack: " + number(groundTrack) + "°\n";
    text += "Magnetic Variation: " + number(magneticVariation) + "°";
    return text;
}

void GPS_Data::print() const { std::cout << toString() << "\n"; }
