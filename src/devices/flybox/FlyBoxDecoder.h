#pragma once

#include <optional>
#include <string_view>

#include "devices/SensorRecords.h"
#include "devices/flybox/FlyBoxParser.h"
#include "foundation/math/SmoothingFilter.h"
#include "sensors/nmea/NMEA_Parser.h"

/// Turns what a FlyBox sends over one connection into records.
class FlyBoxDecoder {
public:
    static std::vector<ISensorData::Type> getTypes();

    /// `records` must have these types.
    explicit FlyBoxDecoder(SensorRecords& records);
    FlyBoxDecoder(const FlyBoxDecoder&) = delete;
    FlyBoxDecoder& operator=(const FlyBoxDecoder&) = delete;

    /// True when the bytes completed one of the FlyBox's own sentences.
    bool decode(std::string_view bytes, double nowSecs, std::uint32_t nowMs);

    /// What its altimeter is set to, in hPa.
    std::optional<double> getQNH() const;

private:
    struct Yaw {
        double degrees;
        double secs;
    };

    void takeMeasurements(double nowSecs, std::uint32_t nowMs);
    void takeYaw(const Yaw& yaw, std::uint32_t nowMs);
    void takeTurnRate(const Yaw& yaw, std::uint32_t nowMs);
    void takeFix();
    void takeTrack(double degrees, std::uint32_t timeStamp);

    SensorRecords& records_;
    FlyBoxParser parser_;
    NMEA_Parser nmea_;

    // The heading is the track of the last fix that had one, turned by as much as the yaw has since.
    std::optional<double> yawAtFixDeg_ = 0;  // else the first one after it
    std::optional<double> trackAtFixDeg_;
    double headingDeg_ = 0;

    std::optional<Yaw> previousYaw_;
    SmoothingFilter<double> turnRate_;
};
