#pragma once

#include <map>
#include <vector>

#include "devices/SensorClock.h"
#include "sensors/core/ISensor.h"
#include "sensors/core/ISensorForwarder.h"

/// The sensor from which each type of data is taken. The sensors outlive every forwarder.
using DataSources = std::map<ISensorData::Type, ISensor*>;

/// Passes on the new records of each sensor once a period at most.
class PeriodicForwarder : public ISensorForwarder {
public:
    void setForwardPeriod(int milliseconds) override { periodMs_ = milliseconds; }
    void setPause(bool pause) override { isPaused_ = pause; }
    bool isPaused() const override { return isPaused_; }

protected:
    /// Each sensor is due at once.
    PeriodicForwarder(const DataSources& sources, int periodMs, SensorClock clock);

    /// The types that are to be passed on now, in ascending order; each has a new record. None while paused,
    /// and until the sensor's period is over. Valid until the next call.
    const std::vector<ISensorData::Type>& takeDueTypes(ISensor& sensor);

    int getForwardPeriod() const { return periodMs_; }

    const SensorClock clock_;

private:
    struct Source {
        std::vector<ISensorData::Type> types;
        std::uint32_t lastForwardMs;
    };

    int periodMs_;
    bool isPaused_ = false;
    std::map<const ISensor*, Source> sources_;
    std::vector<ISensorData::Type> dueTypes_;
};
