#pragma once

#include <utility>

#include "sensors/records/ISensorDataFactory.h"
#include "sensors/records/LocGs_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Temperature_Data.h"

class SensorManager;

template <class Record>
class SensorDataFactory final : public ISensorDataFactory {
public:
    explicit SensorDataFactory(std::string name) : name_(std::move(name)) {}

    std::unique_ptr<ISensorData> Create() const override { return std::make_unique<Record>(); }
    std::string getName() const override { return name_; }

private:
    std::string name_;
};

// Pressures and temperatures start at 0, not as missing.

class PressureFactory final : public ISensorDataFactory {
public:
    explicit PressureFactory(bool inside) : inside_(inside) {}

    std::unique_ptr<ISensorData> Create() const override {
        return std::make_unique<Pressure_Data>(0, inside_, 0);
    }
    std::string getName() const override { return inside_ ? "InsidePressure" : "OutsidePressure"; }

private:
    bool inside_;
};

class TemperatureFactory final : public ISensorDataFactory {
public:
    explicit TemperatureFactory(bool inside) : inside_(inside) {}

    std::unique_ptr<ISensorData> Create() const override {
        return std::make_unique<Temperature_Data>(0, inside_, 0);
    }
    std::string getName() const override { return inside_ ? "InsideTemperature" : "OutsideTemperature"; }

private:
    bool inside_;
};

class LocGsFactory final : public ISensorDataFactory {
public:
    explicit LocGsFactory(bool localizer) : localizer_(localizer) {}

    std::unique_ptr<ISensorData> Create() const override { return std::make_unique<LocGs_Data>(localizer_); }
    std::string getName() const override { return localizer_ ? "Localizer" : "Glideslope"; }

private:
    bool localizer_;
};

/// Registers a factory for every type of data.
void addSensorDataFactories(SensorManager& sensors);
