#pragma once

#include <utility>

#include "sensors/nmea/IAdditionalParser.h"

/// Reads the FlyBox's own sentences, "FBX" and "PFBX", whatever their checksum.
class FlyBoxParser final : public IAdditionalParser {
public:
    struct Values {
        // Radians
        double roll = 0;
        double pitch = 0;
        double yaw = 0;  // from any direction

        double altitude = 0;       // metres
        double verticalSpeed = 0;  // m/s
        double qnh = 0;            // hPa
        double airSpeed = 0;       // knots
        double acceleration = 0;   // g, sideways
    };

    bool parse(const std::vector<std::string_view>& fields, bool checksumValid) override;

    /// True once for each sentence.
    bool hasNewData() { return std::exchange(hasNewData_, false); }
    const Values& getValues() const { return values_; }

private:
    Values values_;
    bool hasNewData_ = false;
};
