#pragma once

#include <cstdint>
#include <span>
#include <variant>

#include "devices/gdl90/FFAHRSMessage.h"
#include "devices/gdl90/FFIdMessage.h"
#include "devices/gdl90/HeartbeatGDL90Message.h"
#include "devices/gdl90/LevilAoAMessage.h"
#include "devices/gdl90/LevilGPSStatus.h"
#include "devices/gdl90/OwnShipGDL90Message.h"
#include "devices/gdl90/OwnShipGeoAltGDL90Message.h"
#include "devices/gdl90/StratuxAHRSMessage.h"
#include "devices/gdl90/StratuxHeartbeatMessage.h"
#include "devices/gdl90/TalosAccMessage.h"
#include "devices/gdl90/TalosAoAMessage.h"
#include "devices/gdl90/TalosAttitudeMessage.h"
#include "devices/gdl90/TalosCompassMessage.h"
#include "devices/gdl90/TalosGPSMessage.h"
#include "devices/gdl90/TalosGyroMessage.h"
#include "devices/gdl90/TalosPressureMessage.h"
#include "devices/gdl90/TalosTemperatureMessage.h"
#include "devices/gdl90/TrafficGDL90Message.h"
#include "devices/gdl90/UATUplinkGDL90Message.h"
#include "devices/gdl90/UnknownGDL90Message.h"

/// Whatever a receiver can say. A value, so that messages cost no memory.
using GDL90Message =
    std::variant<UnknownGDL90Message, HeartbeatGDL90Message, OwnShipGDL90Message, OwnShipGeoAltGDL90Message,
                 TrafficGDL90Message, UATUplinkGDL90Message, FFIdMessage, FFAHRSMessage,
                 StratuxHeartbeatMessage, StratuxAHRSMessage, LevilAoAMessage, LevilGPSStatus,
                 TalosPressureMessage, TalosTemperatureMessage, TalosGPSMessage, TalosGyroMessage,
                 TalosAccMessage, TalosAoAMessage, TalosAttitudeMessage, TalosCompassMessage>;

/// `message` begins with its id. What a short one leaves out is 0 or not available.
GDL90Message readGDL90Message(std::span<const std::uint8_t> message);
