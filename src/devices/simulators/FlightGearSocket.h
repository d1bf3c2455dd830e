#pragma once

#include "devices/simulators/FlightGearData.h"
#include "net/sockets/SharedPort.h"

/// Receives the records of the FlightGear flight simulator. Faults go to the log.
class FlightGearSocket {
public:
    explicit FlightGearSocket(int port);

    /// Takes the next datagram without waiting. Nothing when there is none, or when it is no record.
    std::optional<FlightGearData> recv();

private:
    SharedPort port_;
};
