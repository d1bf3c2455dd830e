#pragma once

#include "sensors/core/Trust.h"

class SensorManager;

/// The aircraft's rate of turn and its slip.
struct TurnAndSlip {
    struct Value {
        Trust trust = Trust::None;
        double value = 0;
    };
    Value turnRate;  // degrees a second, to the right
    Value slip;      // the part of the acceleration that goes to the side, from -1 to 1

    static TurnAndSlip read(const SensorManager& sensors);

    /// Of an instrument that shows both. One that can't be relied on is left out when the other can.
    Trust dropWorse();
};

/// 0 for a centred ball, towards -1 and 1 with the slip: half way at 0.4.
double getSlipDeflection(double slip);
