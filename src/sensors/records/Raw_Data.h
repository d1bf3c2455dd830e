#pragma once

#include <string>

#include "foundation/irrlicht.h"
#include "foundation/math/Matrix3x3.h"
#include "sensors/records/GPS_Data.h"

/// A sample of what the attitude is worked out from, and what came of it: with these a flight can be worked
/// out anew.
class Raw_Data final : public ISensorData {
public:
    Type getType() const override { return RAW; }
    [[nodiscard]] bool deserialize(std::string_view image) override;
    void print() const override;
    std::string toString() const;

    GPS_Data gps;
    std::string nmea;  // the sentences that the fix came from

    // In the units of whatever delivers them.
    irr::core::vector3d<double> acc;
    irr::core::vector3d<double> gyr;
    irr::core::vector3d<double> mag;

    // Whether the value is new in this sample.
    bool accAvail = false;
    bool gyrAvail = false;
    bool magAvail = false;
    bool gpsAvail = false;

    Matrix3x3 integratedMatrix;
    Matrix3x3 deltaMatrix;  // the rotation since the last sample

    // When that rotation began and ended, on the clock of the fusion.
    double deltaT0 = 0;
    double deltaT1 = 0;

private:
    void write(ByteWriter& image) override;

    /// What follows the texts in the image.
    auto fields() {
        return std::tie(acc.X, acc.Y, acc.Z, gyr.X, gyr.Y, gyr.Z, mag.X, mag.Y, mag.Z, accAvail, gyrAvail,
                        magAvail, gpsAvail, integratedMatrix.elements, deltaMatrix.elements, deltaT0,
                        deltaT1);
    }
    static constexpr std::size_t fieldsSize = 236;
};
