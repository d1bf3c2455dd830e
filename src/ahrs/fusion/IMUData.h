#pragma once

#include "sensors/core/Acceleration_Data.h"
#include "sensors/core/Altitude_Data.h"
#include "sensors/core/Attitude_Data.h"
#include "sensors/core/GroundSpeed_Data.h"
#include "sensors/core/Heading_Data.h"
#include "sensors/core/Position_Data.h"
#include "sensors/core/Pressure_Data.h"
#include "sensors/core/Raw_Data.h"
#include "sensors/core/Temperature_Data.h"
#include "sensors/core/TurnRate_Data.h"
#include "sensors/core/VerticalSpeed_Data.h"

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
