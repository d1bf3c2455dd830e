#include "devices/flybox/AutopilotRoute.h"

#include <cmath>
#include <utility>

#include "charts/IChart.h"
#include "foundation/geo/aviation.h"
#include "foundation/geo/units.h"
#include "procedures/ProcedureManager.h"
#include "procedures/ownAircraft.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Pressure_Data.h"
#include "shell/Context.h"

/// The pressure that the altimeter measures, in hPa.
static std::optional<double> findPressure(const SensorManager& sensors, ISensor& source) {
    if (!isLive(getTrust(sensors, &source, ISensorData::OUTSIDE_PRESSURE))) return {};
    const auto& pressure = dynamic_cast<const Pressure_Data&>(*source.getData(ISensorData::OUTSIDE_PRESSURE));
    return pressure.hasPressure() ? std::optional(pressure.pressure) : std::nullopt;
}

ProcedureData AutopilotRoute::update(ISensor& pressureSource) {
    const SensorManager& sensors = *context_.sensorManager;
    const std::optional<double> altitude = findOwnAltitude(sensors),
                                pressure = findPressure(sensors, pressureSource);
    if (!altitude) return {};
    const double ownFt = *altitude / metresPerFoot;
    const bool isNewFix = pressure && watchAltimeter(*pressure, ownFt);

    const IProcedure* const procedure = getCurrentProcedure();
    // Without a position, or in its first frame, a leg gives no guidance.
    if (!procedure || procedure->getLength() < 0 || !findOwnHeading(sensors)) return {};
    const double toldFt = procedure->commandedAltitude;
    if (isNewFix) watchPlan(toldFt, ownFt);
    const bool hasTarget = procedure->getLocationType() != IProcedure::LOCATION_NONE;
    return {.active = true,
            .crossTrackErrorNM = procedure->crossTrackDistance,
            .altitudeDeviationFt = procedure->altitudeDeviation,
            .targetAltitudeFt = pressure ? findReading(*pressure, toldFt) : toldFt,
            .steerRight = procedure->steerRight,
            .targetName = getTargetName(*procedure),
            .destination = hasTarget ? procedure->getLocationPosition() : ChartPosition(),
            .rangeNM = procedure->getLength(),
            .bearingDeg = procedure->getBearing(),
            .closingVelocityKt = procedure->targetGroundSpeed};
}

static double readAltimeter(double pressure, double setting) {
    return calcAltitudeFromPressure(pressure, setting) / metresPerFoot;
}

bool AutopilotRoute::watchAltimeter(double pressure, double ownFt) {
    const SensorManager& sensors = *context_.sensorManager;
    // Between two fixes the aircraft moves on, and with it the reading alone.
    constexpr double rounding = 0.001;
    const double age = sensors.getDataAge(ISensorData::ALTITUDE);
    if (age > std::exchange(fixAge_, age) + rounding) return false;
    difference_.measure(sensors.getUpdateSecs(), readAltimeter(pressure, standardPressure), ownFt);
    return true;
}

/// The plan raises the told altitude behind an aircraft that climbs. Then that has the satellites' errors,
/// too: without them in the number, aircraft and plan would draw each other up.
void AutopilotRoute::watchPlan(double toldFt, double ownFt) {
    constexpr double nearFt = 50;
    hasRisen_ = toldFt > std::exchange(toldFt_, toldFt) && std::abs(toldFt - ownFt) < nearFt;
    if (hasRisen_) difference_.catchUp();
}

/// On a hot day an altimeter reads less than the satellites measure, in frost more.
double AutopilotRoute::findReading(double pressure, double toldFt) const {
    const double differenceFt = hasRisen_ ? difference_.getWithError() : difference_.get();
    const double setting = context_.sensorManager->getFallbackSeaLevelPressure();
    return toldFt + differenceFt + readAltimeter(pressure, setting) -
           readAltimeter(pressure, standardPressure);
}

const IProcedure* AutopilotRoute::getCurrentProcedure() const {
    const ProcedureManager& plan = *context_.procedureManager;
    return plan.getProcedureCount() > 0 ? plan.getCurrentProcedure() : nullptr;
}

std::string AutopilotRoute::getTargetName(const IProcedure& procedure) const {
    const bool isOnChart =
        context_.chart && procedure.getLocationType() == IProcedure::LOCATION_CHART_ELEMENT;
    const IChartElement* const target =
        isOnChart ? context_.chart->getChartElement(procedure.getLocationChartIndex()) : nullptr;
    return target ? target->getIndicatedLabel(false, *context_.unitConverter) : "USER-WPT";
}
