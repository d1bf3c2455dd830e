#pragma once

#include <string>

class ISensor;

/// Passes on what sensors deliver: to a file or over the network.
class ISensorForwarder {
public:
    virtual ~ISensorForwarder() = default;

    /// Called for each sensor whose last Update() brought new data.
    virtual void forward(ISensor& sensor) = 0;

    /// The shortest time between two records.
    virtual void setForwardPeriod(int milliseconds) = 0;

    virtual std::string getName() const = 0;
    virtual void setPause(bool pause) = 0;
    virtual bool isPaused() const = 0;
    /// Whether it has given up, and passes nothing on any more.
    virtual bool fail() const { return false; }
};
