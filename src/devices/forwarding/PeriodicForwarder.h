#pragma once

#include <map>
#include <vector>

#include "devices/SensorClock.h"
#include "sensors/core/ISensor.h"
#include "sensors/core/ISensorForwarder.h"

/// The sensor from which each type of data is taken. The sensors outlive every forwarder.
using DataSources = std::map<ISensorData::Type, ISensor*>;

/// Passes on the new records of each type once a period at most, and every uplink.
class PeriodicForwarder : public ISensorForwarder {
public:
    void setForwardPeriod(int milliseconds) override { periodMs_ = milliseconds; }
    void setPause(bool pause) override { isPaused_ = pause; }
    bool isPaused() const override { return isPaused_; }

protected:
    /// Each type is due at once.
    PeriodicForwarder(const DataSources& sources, int periodMs, SensorClock clock);

    /// The types that are to be passed on now, in ascending order; each has a record that wasn't yet. None
    /// while paused. Valid until the next call.
    const std::vector<ISensorData::Type>& takeDueTypes(ISensor& sensor);

    int getForwardPeriod() const { return periodMs_; }

    const SensorClock clock_;

private:
    struct Source {
        ISensorData::Type type;
        std::uint32_t lastForwardMs;
        bool hasNews = false;  // since then
    };

    int periodMs_;
    bool isPaused_ = false;
    std::map<const ISensor*, std::vector<Source>> sources_;
    std::vector<ISensorData::Type> dueTypes_;
};
