#pragma once

#include "sensors/records/Acceleration_Data.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Attitude_Data.h"
#include "sensors/records/GroundSpeed_Data.h"
#include "sensors/records/Heading_Data.h"
#include "sensors/records/Position_Data.h"
#include "sensors/records/Pressure_Data.h"
#include "sensors/records/Raw_Data.h"
#include "sensors/records/Temperature_Data.h"
#include "sensors/records/TurnRate_Data.h"
#include "sensors/records/VerticalSpeed_Data.h"

/// The results of the fusion engine.
struct IMUData {
    /// Null for other types, and for a pressure or temperature that isn't measured.
    const ISensorData* find(ISensorData::Type type) const;
    ISensorData* find(ISensorData::Type type);

    Acceleration_Data acceleration;
    GPS_Data gps;
    Position_Data position;
    VerticalSpeed_Data verticalSpeed;
    GroundSpeed_Data groundSpeed;
    Altitude_Data altitude;
    Heading_Data heading;
    Attitude_Data attitude;
    TurnRate_Data turnRate;
    Raw_Data raw;
    Pressure_Data pressure;
    Temperature_Data temperature;
};
