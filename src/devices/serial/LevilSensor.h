#pragma once

#include "devices/serial/LevilOutputParser.h"
#include "devices/serial/SerialSensor.h"

/// An attitude box by Levil that sends "$RPYL" sentences. Those that speak GDL90 have the GDL90Sensor.
class LevilSensor final : public SerialSensor {
public:
    static std::vector<ISensorData::Type> getTypes();

    LevilSensor(const SensorManager& sensors, const SerialSettings& settings, SensorClock clock = {})
        : SerialSensor(sensors, getTypes(), settings, std::move(clock)) {}

    std::string getName() const override { return "LevilSensor at: " + settings_.device; }
    WarningLevel getWarning(ISensorData::Type) const override { return isConnected() ? MAYBE_WRONG : WRONG; }
    std::string getSensorDetails() const override;

private:
    bool take(std::string_view bytes) override;
    bool takeSentence();

    LevilOutputParser parser_;
};
