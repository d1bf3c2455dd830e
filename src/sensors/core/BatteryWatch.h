#pragma once

#include <array>
#include <cstddef>
#include <string>

#include "foundation/math/SampleList.h"

class ISensorHost;

/// Reads the computer's batteries once a second, and warns when the first one runs low or external power
/// is lost. Times are those of getSecs().
class BatteryWatch {
public:
    enum State { NO_BATTERY, DISCHARGING, POWERED };  // the last one also when it is full

    /// `folder` holds a folder for each battery, as the kernel lays them out.
    BatteryWatch(ISensorHost& host, double now, const std::string& folder = "/sys/class/power_supply");

    void update(double now);

    State getState() const { return state_; }

    /// Of the first battery, from 0, empty, to 1, full.
    double getFill() const { return fill_; }

    /// How much of the battery is charged in a second, smoothed. False while too little is known.
    bool getChargeSpeed(double& perSecond);

    /// When the fill was last seen to change.
    double getLastMeasurementTime() const { return fills_.newest().time; }

private:
    void readFill(double now);
    void readState();
    void warnOfLostPower(State previous);
    void warnOfLowFill(double previous);

    ISensorHost& host_;
    std::array<std::string, 4> fillFiles_;   // the first one that is there counts
    std::array<std::string, 4> stateFiles_;  // any that discharges counts
    double lastReading_;
    State state_ = NO_BATTERY;
    double fill_ = 0;
    SampleList<double> fills_;
    SampleList<double>& chargeSpeeds_;  // fed by fills_
    std::size_t changes_ = 0;           // of the fill
};
