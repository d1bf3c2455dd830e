#pragma once

#include "ahrs/sensor/FlightStateIMU.h"
#include "sensors/core/ISensorFactory.h"

/// Makes attitude sensors, and owns the factories of their estimators.
class FlightStateIMUFactory final : public ISensorFactory {
public:
    explicit FlightStateIMUFactory(Context& context) : context_(context) {}

    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool setup(IniFile& ini, const std::string& section) override;
    std::unique_ptr<ISensor> Create() override;

    std::string getName() const override { return FlightStateIMU::name; }
    std::vector<ISensorData::Type> getSupportedDataTypes() const override;
    /// Not for what the radio box receives, although the list has it.
    bool isDataTypeSupported(ISensorData::Type type) const override;

    const RotationEstimationFactories& getRotationEstimationFactories() const { return estimators_; }

    const NodrixAddress& getNodrixAddress() const { return nodrix_; }

    // For sensors that are made from now on.
    void setNodrixAddress(const NodrixAddress& address) { nodrix_ = address; }
    void setNodrixClock(const SensorClock& clock) { nodrixClock_ = clock; }

private:
    Context& context_;
    const RotationEstimationFactories estimators_ = createRotationEstimationFactories();
    FlightStateIMU::ConfigMode configMode_ = FlightStateIMU::ASK_USER;
    FusionSettings settings_;
    NodrixAddress nodrix_;
    SensorClock nodrixClock_;
};

// What is missing in the section counts as 0.
FusionSettings readFusionSettings(const IniFile& ini, const std::string& section);
FlightStateIMU::ConfigMode readConfigMode(const IniFile& ini, const std::string& section);
