#include "sensors/records/SensorDataFactory.h"

#include "sensors/core/SensorManager.h"
#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/AirSpeed_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/AngleOfAttack_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/ExtendedHeading_Data.h"
#include "sensors/records/GPS_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Raw_Data.h"
#include "sensors/records/Traffic_Data.h"
#include "sensors/records/TurnRate_Data.h"
#include "sensors/records/UATUplink_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

namespace {

template <class Record>
void add(SensorManager& sensors, const char* name) {
    sensors.addSensorDataFactory(Record().getType(), std::make_unique<SensorDataFactory<Record>>(name));
}

}  // namespace

void addSensorDataFactories(SensorManager& sensors) {
    add<GPS_Data>(sensors, "GPS");
    add<Attitude_Data>(sensors, "Attitude");
    add<Heading_Data>(sensors, "Heading");
    add<Acceleration_Data>(sensors, "Acceleration");
    add<Position_Data>(sensors, "Position");
    add<Altitude_Data>(sensors, "Altitude");
    add<GroundSpeed_Data>(sensors, "GroundSpeed");
    add<VerticalSpeed_Data>(sensors, "VerticalSpeed");
    add<TurnRate_Data>(sensors, "TurnRate");
    add<AirSpeed_Data>(sensors, "AirSpeed");
    add<Raw_Data>(sensors, "Raw");
    add<Traffic_Data>(sensors, "Traffic");
    add<UATUplink_Data>(sensors, "UAT Uplink");
    add<AngleOfAttack_Data>(sensors, "Angle of Attack");
    add<ExtendedHeading_Data>(sensors, "True and Magnetic Heading");

    sensors.addSensorDataFactory(ISensorData::INSIDE_PRESSURE, std::make_unique<PressureFactory>(true));
    sensors.addSensorDataFactory(ISensorData::OUTSIDE_PRESSURE, std::make_unique<PressureFactory>(false));
    sensors.addSensorDataFactory(ISensorData::INSIDE_TEMPERATURE, std::make_unique<TemperatureFactory>(true));
    sensors.addSensorDataFactory(ISensorData::OUTSIDE_TEMPERATURE,
                                 std::make_unique<TemperatureFactory>(false));
    sensors.addSensorDataFactory(ISensorData::LOCALIZER, std::make_unique<LocGsFactory>(true));
    sensors.addSensorDataFactory(ISensorData::GLIDESLOPE, std::make_unique<LocGsFactory>(false));
}
