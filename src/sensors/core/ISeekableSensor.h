#pragma once

#include "sensors/core/ISensor.h"

/// Plays a recording, as the sensor manager's playback settings say. Registers itself there when it is made.
class ISeekableSensor : public ISensor {
public:
    // From 0, the start, to 1, the end.
    virtual float getPlayPosition() const = 0;
    virtual void setPlayPosition(float position) = 0;
};
