#pragma once

#include "devices/RecordSensor.h"
#include "devices/simulators/FlightGearSocket.h"
#include "foundation/math/SampleList.h"

class ISensorHost;

/// Takes the records of the FlightGear flight simulator from UDP.
class FlightGearSensor final : public RecordSensor {
public:
    static std::vector<ISensorData::Type> getTypes();

    FlightGearSensor(ISensorHost& host, const SensorManager& sensors, int port, SensorClock clock = {});

    std::string getName() const override { return "FlightGearSensor"; }
    bool Update() override;
    bool lastTimeUpdated(ISensorData::Type) const override { return hasNewData_; }
    WarningLevel getWarning(ISensorData::Type type) const override;
    std::string getSensorDetails() const override;

private:
    void setRotation(const FlightGearData& data, std::uint32_t nowMs, double nowSecs);
    void setFix(const FlightGearData& data, std::uint32_t nowMs);
    void setMeasurements(const FlightGearData& data, std::uint32_t nowMs);

    ISensorHost& host_;
    FlightGearSocket socket_;
    SampleList<double> headings_;
    SampleList<double>& turnRates_;
    bool isNoticeShown_ = false;
    bool hasNewData_ = false;
    std::uint32_t lastRecordMs_ = 0;
};
