#pragma once

#include <cstdint>
#include <optional>

class Pressure_Data;
class VerticalSpeed_Data;

/// Smooths the vertical speed, which is measured or worked out from the air pressure.
class VerticalSpeedFilter {
public:
    void setDerivedFromPressure(bool derive) { derive_ = derive; }
    /// Whether the vertical speed comes from this pressure. Without a time nobody can tell how fast it
    /// changes.
    bool isDerivedFrom(const Pressure_Data* pressure) const;

    /// Takes over what is new in the records, of which either may be null. `now` is that of getSecs().
    void update(const Pressure_Data* pressure, const VerticalSpeed_Data* measured, double now);

    /// In m/s.
    double get() const { return smoothed_; }

private:
    struct PressureAltitude {
        double metres;
        std::uint32_t timeStamp;
    };

    void addPressure(const Pressure_Data& pressure, double now);
    void add(double verticalSpeed, double now);

    bool derive_ = false;
    std::optional<PressureAltitude> lastAltitude_;
    std::uint32_t lastMeasured_ = 0;  // its time stamp
    double smoothed_ = 0;
    std::optional<double> lastStep_;  // when a value was last added
};
