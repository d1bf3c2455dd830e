#pragma once

#include "devices/serial/SerialSensor.h"
#include "foundation/math/SampleList.h"
#include "sensors/nmea/NMEA_Parser.h"

/// A satellite receiver that speaks NMEA 0183. Its records carry the time of the fix: milliseconds of the UTC
/// day.
class ComGPSReceiver final : public SerialSensor {
public:
    static std::vector<ISensorData::Type> getTypes();

    /// Vertical speed and turn rate come from the altitudes and tracks of the last `3 * width` seconds, of
    /// which at most `rate` a second count.
    ComGPSReceiver(const SensorManager& sensors, const SerialSettings& settings, double width, double rate,
                   SensorClock clock = {});

    std::string getName() const override { return "ComGPSReceiver at: " + settings_.device; }
    WarningLevel getWarning(ISensorData::Type type) const override;

private:
    bool take(std::string_view bytes) override;
    void takeFix(const GPS_Data& fix);

    NMEA_Parser parser_;
    SampleList<double> altitudes_;
    SampleList<double> tracks_;
};

/// How far the data of a type can be trusted that come from this fix.
ISensor::WarningLevel judgeFix(const GPS_Data& fix, ISensorData::Type type);
