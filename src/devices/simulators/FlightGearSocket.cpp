#include "devices/simulators/FlightGearSocket.h"

#include "foundation/files/Logger.h"
#include "net/sockets/IPv4UDPSocket.h"
#include "sensors/core/faultReports.h"

constexpr unsigned bufferSize = 1680;  // ten records

static SharedPort::Receive listenToFlightGear(int port) {
    const auto socket = std::make_shared<IPv4UDPSocket>();
    socket->setReceiveBufferSize(bufferSize);
    return socket->bind(port, true) ? SharedPort::from(socket) : nullptr;
}

FlightGearSocket::FlightGearSocket(int port)
    : port_("FlightGear " + std::to_string(port), [port] { return listenToFlightGear(port); }) {
    if (!port_.isOpen()) writeLog("FlightGearSocket bind failed.\n");
}

std::optional<FlightGearData> FlightGearSocket::recv() {
    char buffer[bufferSize];
    const int size = port_.recv(buffer, bufferSize);
    if (size <= 0) return {};
    const auto data = FlightGearData::decode({buffer, static_cast<std::size_t>(size)});
    if (!data && mayReportFault())
        writeLog("FlightGearSocket #read bytes does not match the protocol: " + std::to_string(size) + "\n");
    return data;
}
