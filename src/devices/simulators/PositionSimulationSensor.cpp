#include "devices/simulators/PositionSimulationSensor.h"

#include "aircraft/AircraftManager.h"
#include "charts/IChart.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "procedures/ProcedureManager.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Temperature_Data.h"
#include "shell/Context.h"

static double getCruisingSpeedKt(const AircraftManager& aircrafts) {
    constexpr double byDefault = 120;
    const Aircraft* const aircraft = aircrafts.getAircraft(aircrafts.getCurrentAircraftIndex());
    return aircraft && aircraft->Vno >= 0 ? aircraft->Vno : byDefault;
}

PositionSimulationSensor::PositionSimulationSensor(Context& context)
    : NullSensor(*context.sensorManager), context_(context), dialog_(context) {
    for (const auto type : {ISensorData::INSIDE_TEMPERATURE, ISensorData::OUTSIDE_TEMPERATURE})
        get<Temperature_Data>(type).temperature = Temperature_Data::missing;
}

bool PositionSimulationSensor::Update() {
    if (isDialogPending_ && context_.chart && context_.chart->getStaticElementCount() > 0) {
        isDialogPending_ = false;
        OnCalibrate();
    }
    return false;
}

bool PositionSimulationSensor::OnCalibrate() {
    if (const auto location = dialog_.run())
        setSimulation(location->position, location->headingDeg, location->altitudeMetres);
    return true;
}

void PositionSimulationSensor::setSimulation(const ChartPosition& position, int headingDegrees,
                                             int altitudeMetres) {
    using enum ISensorData::Type;
    auto& fix = get<GPS_Data>(GPS);
    get<Position_Data>(POSITION).longitude = fix.longitude = position.longitude;
    get<Position_Data>(POSITION).latitude = fix.latitude = position.latitude;
    get<Altitude_Data>(ALTITUDE).altitude = fix.altitude = altitudeMetres;
    get<Heading_Data>(HEADING).heading = fix.groundTrack = headingDegrees;
    get<Attitude_Data>(ATTITUDE).orientation = createYawMatrix(headingDegrees / degreesPerRadian);
    get<Acceleration_Data>(ACCELERATION).Y = -oneG;
    get<GroundSpeed_Data>(GROUND_SPEED).groundSpeed = getCruisingSpeedKt(*context_.aircraftManager);
    if (context_.procedureManager) context_.procedureManager->edit([](FlightPlan&) {});  // it begins there
}
