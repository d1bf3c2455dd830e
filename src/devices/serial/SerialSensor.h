#pragma once

#include <string>
#include <string_view>

#include "devices/RecordSensor.h"
#include "net/RS232.h"

struct SerialSettings {
    std::string device = "/dev/ttyUSB0";
    int bufferSize = 256;  // the most bytes that a frame takes
    int timeoutMs = 1100;
    int baudRate = 4800;
};

/// A sensor at a serial port, which is opened once.
class SerialSensor : public RecordSensor {
public:
    bool Update() final;
    bool lastTimeUpdated(ISensorData::Type) const final { return hasNewData_; }
    bool isUsableForAutomaticLogging() const final { return true; }

    /// While the last sign of life, or the start, is younger than the time-out.
    bool isConnected() const;

protected:
    SerialSensor(const SensorManager& sensors, std::vector<ISensorData::Type> types,
                 const SerialSettings& settings, SensorClock clock);

    /// Gets what has come, which is never nothing. True when it has changed records.
    virtual bool take(std::string_view bytes) = 0;

    const SerialSettings settings_;
    std::uint32_t lastSignOfLifeMs_;

private:
    RS232 port_;
    const bool isOpen_;
    std::vector<char> buffer_;
    bool hasNewData_ = false;
};
