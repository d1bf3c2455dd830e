#pragma once

#include "devices/simulators/SimulationDialog.h"
#include "sensors/core/NullSensor.h"

/// Puts the aircraft at a place of the user's choice, to plan a flight from there. Nothing of it is measured,
/// so its data are never new and always wrong.
class PositionSimulationSensor final : public NullSensor {
public:
    static constexpr const char* name = "Position Simulation";

    explicit PositionSimulationSensor(Context& context);

    std::string getName() const override { return name; }
    /// Asks for the place once, as soon as there is a chart to choose it from.
    bool Update() override;

    /// Asks for the place.
    bool OnCalibrate() override;
    std::wstring getCalibLabelOverride() const override { return L"Location"; }
    void OnScreenChanged() override { dialog_.OnScreenChanged(); }

    /// In level flight, at the highest cruising speed of the current aircraft.
    void setSimulation(const ChartPosition& position, int headingDegrees, int altitudeMetres);

private:
    template <class Record>
    Record& get(ISensorData::Type type) {
        return static_cast<Record&>(*getData(type));
    }

    Context& context_;
    SimulationDialog dialog_;
    bool isDialogPending_ = true;
};
