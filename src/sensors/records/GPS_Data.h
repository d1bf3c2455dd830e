#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "sensors/records/SensorRecord.h"

/// A fix of a satellite receiver. Which values it holds say the flags at the end, not the values.
class GPS_Data final : public SensorRecord<GPS_Data> {
public:
    static constexpr std::size_t imageSize = 128;

    Type getType() const override { return GPS; }
    void print() const override;
    auto fields() {
        return std::tie(hours, minutes, seconds, milliseconds, timeStamp, latitude, longitude, fixQuality,
                        satellites, altitude, fixType, pdop, hdop, vdop, status, day, month, year,
                        groundSpeed, groundTrack, magneticVariation, timeAvailable, positionAvailable,
                        altitudeAvailable, dopAvailable, dateAvailable, speedAvailable, trackAvailable,
                        magneticVariationAvailable);
    }
    bool canBeMeasured() {
        return SensorRecord::canBeMeasured() && isPosition(longitude, latitude) && isAltitude(altitude);
    }

    /// Without it the other values are from before. Some receivers send only one of the two sentences that
    /// tell.
    bool hasFix() const { return fixQuality != 0 || status != 0; }
    /// UTC in seconds. The flag alone doesn't tell: X-Plane's record claims a time before the first has come,
    /// and receivers send anything.
    std::optional<int> getTimeOfDay() const;
    void setTimeOfDay(double secondsOfDay);
    bool hasSatelliteCount() const { return satellites >= 0; }

    // For the user, such as 48° 30' N.
    std::wstring calcLatitudeString() const;
    std::wstring calcLongitudeString() const;

    /// All values in fourteen lines.
    std::string toString() const;

    // The time of the fix, UTC.
    std::int32_t hours = -1;
    std::int32_t minutes = -1;
    std::int32_t seconds = -1;
    std::int32_t milliseconds = -1;

    std::uint32_t timeStamp = 0;  // getMilliSecs() when the record was filled
    double latitude = -1;
    double longitude = -1;
    std::int32_t fixQuality = 0;  // as in a GGA sentence: 0 is no fix
    std::int32_t satellites = -1;
    double altitude = -1;      // metres
    std::int32_t fixType = 1;  // as in a GSA sentence: 1 no fix, 2 without and 3 with altitude

    // Dilution of precision.
    double pdop = -1;
    double hdop = -1;
    double vdop = -1;

    std::int32_t status = 0;  // 1 when the receiver trusts position, speed and track
    std::int32_t day = -1;
    std::int32_t month = -1;
    std::int32_t year = -1;   // as the receiver gives it, often two digits
    double groundSpeed = -1;  // knots
    double groundTrack = -1;  // degrees
    double magneticVariation = -9999;

    bool timeAvailable = false;
    bool positionAvailable = false;
    bool altitudeAvailable = false;
    bool dopAvailable = false;
    bool dateAvailable = false;
    bool speedAvailable = false;
    bool trackAvailable = false;
    bool magneticVariationAvailable = false;
};
