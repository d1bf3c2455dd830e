#pragma once

#include "devices/gdl90/messages/TrafficGDL90Message.h"

/// What the receiver knows of the own aircraft.
struct OwnShipGDL90Message : TrafficGDL90Message {
    void print() const;
};
