#include "devices/simulators/FlightGearSocket.h"

#include "foundation/files/Logger.h"
#include "sensors/core/faultReports.h"

constexpr unsigned bufferSize = 1680;  // ten records

FlightGearSocket::FlightGearSocket(int port) : isUsable_(socket_.bind(port, true)) {
    if (!isUsable_) writeLog("FlightGearSocket bind failed.\n");
    socket_.setReceiveBufferSize(bufferSize);
}

std::optional<FlightGearData> FlightGearSocket::recv() {
    char buffer[bufferSize];
    const int size = isUsable_ ? socket_.recv(buffer, bufferSize, false) : 0;
    if (size <= 0) return {};
    const auto data = FlightGearData::decode({buffer, static_cast<std::size_t>(size)});
    if (!data && mayReportFault())
        writeLog("FlightGearSocket #read bytes does not match the protocol: " + std::to_string(size) + "\n");
    return data;
}
