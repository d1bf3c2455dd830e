#pragma once

#include <cstdint>
#include <span>
#include <variant>

#include "devices/gdl90/messages/FFAHRSMessage.h"
#include "devices/gdl90/messages/FFIdMessage.h"
#include "devices/gdl90/messages/HeartbeatGDL90Message.h"
#include "devices/gdl90/messages/LevilAoAMessage.h"
#include "devices/gdl90/messages/LevilGPSStatus.h"
#include "devices/gdl90/messages/OwnShipGDL90Message.h"
#include "devices/gdl90/messages/OwnShipGeoAltGDL90Message.h"
#include "devices/gdl90/messages/StratuxAHRSMessage.h"
#include "devices/gdl90/messages/StratuxHeartbeatMessage.h"
#include "devices/gdl90/messages/TalosAccMessage.h"
#include "devices/gdl90/messages/TalosAoAMessage.h"
#include "devices/gdl90/messages/TalosAttitudeMessage.h"
#include "devices/gdl90/messages/TalosCompassMessage.h"
#include "devices/gdl90/messages/TalosGPSMessage.h"
#include "devices/gdl90/messages/TalosGyroMessage.h"
#include "devices/gdl90/messages/TalosPressureMessage.h"
#include "devices/gdl90/messages/TalosTemperatureMessage.h"
#include "devices/gdl90/messages/TrafficGDL90Message.h"
#include "devices/gdl90/messages/UATUplinkGDL90Message.h"
#include "devices/gdl90/messages/UnknownGDL90Message.h"

/// Whatever a receiver can say. A value, so that messages need no allocation.
using GDL90Message =
    std::variant<UnknownGDL90Message, HeartbeatGDL90Message, OwnShipGDL90Message, OwnShipGeoAltGDL90Message,
                 TrafficGDL90Message, UATUplinkGDL90Message, FFIdMessage, FFAHRSMessage,
                 StratuxHeartbeatMessage, StratuxAHRSMessage, LevilAoAMessage, LevilGPSStatus,
                 TalosPressureMessage, TalosTemperatureMessage, TalosGPSMessage, TalosGyroMessage,
                 TalosAccMessage, TalosAoAMessage, TalosAttitudeMessage, TalosCompassMessage>;

/// `message` begins with its id. What a short one leaves out is 0 or not available.
GDL90Message readGDL90Message(std::span<const std::uint8_t> message);
