#pragma once

#include "devices/gdl90/GDL90Flavor.h"

/// What the pilot corrects of what a receiver measures.
struct GDL90Trim {
    /// Above what the altitude by satellite is. Auto leaves it to the receiver to say so.
    enum AltitudeInterpretation { Auto, MSL, WGS84Ellipsoid };

    // Degrees, positive with the right wing up and with the nose down
    double roll = 0;
    double pitch = 0;
    AltitudeInterpretation altitude = Auto;
    GDL90Flavor flavor = GDL90Flavor::Generic;  // of the receiver
};
