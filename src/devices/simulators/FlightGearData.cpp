#include "devices/simulators/FlightGearData.h"

#include "foundation/files/ByteReader.h"

std::optional<FlightGearData> FlightGearData::decode(std::string_view datagram) {
    ByteReader reader(datagram);
    const auto read = [&reader]<class... Field>(Field&... fields) { ((fields = reader.big<Field>()), ...); };
    FlightGearData data;
    read(data.pitch, data.heading, data.roll);
    for (double& rate : data.rate) read(rate);
    for (double& acc : data.acc) read(acc);
    read(data.groundTrack, data.groundSpeed, data.altitude, data.latitude, data.longitude);
    read(data.verticalSpeed, data.temperature);
    read(data.hour, data.minute, data.second, data.day, data.month, data.year);
    read(data.pressure, data.airSpeed);
    if (!reader.ok() || reader.left() > 0) return {};
    return data;
}
