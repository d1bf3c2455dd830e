#pragma once

class SensorManager;

/// Wants to look at the sensors once a frame.
class ISensorDataReceiver {
public:
    virtual ~ISensorDataReceiver() = default;

    /// After all sensors have been updated.
    virtual void OnSensorUpdate(SensorManager& sensors) = 0;
};
