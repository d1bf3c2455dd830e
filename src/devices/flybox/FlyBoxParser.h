#pragma once

#include <optional>
#include <utility>

#include "sensors/nmea/IAdditionalParser.h"

/// Reads the FlyBox's own sentences, "FBX" and "PFBX", whatever their checksum.
class FlyBoxParser final : public IAdditionalParser {
public:
    /// Each only when its field is a number: a gyroscope that has failed doesn't measure level flight.
    struct Values {
        // Radians
        std::optional<double> roll{};
        std::optional<double> pitch{};
        std::optional<double> yaw{};  // from any direction

        std::optional<double> altitude{};       // metres
        std::optional<double> verticalSpeed{};  // m/s
        std::optional<double> qnh{};            // hPa
        std::optional<double> airSpeed{};       // knots
        std::optional<double> acceleration{};   // g, sideways
    };

    bool parse(const std::vector<std::string_view>& fields, bool checksumValid) override;

    /// True once for each sentence.
    bool hasNewData() { return std::exchange(hasNewData_, false); }
    const Values& getValues() const { return values_; }

private:
    Values values_;
    bool hasNewData_ = false;
};
