#include "devices/simulators/FlightGearData.h"

#include <cstdio>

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

void FlightGearData::print() const {
    std::printf("FlightGearData: Rotation: %f, %f, %f\n", pitch, heading, roll);
    std::printf("Rate: %f, %f, %f\n", rate[0], rate[1], rate[2]);
    std::printf("Acc: %f, %f, %f\n", acc[0], acc[1], acc[2]);
    std::printf("Groundtrack: %f\n", groundTrack);
    std::printf("Groundspeed: %f\n", groundSpeed);
    std::printf("Altitude: %f\n", altitude);
    std::printf("latitude: %f, longitude: %f\n", latitude, longitude);
    std::printf("Vertical Speed: %f\n", verticalSpeed);
    std::printf("Temperature: %f\n", temperature);
    std::printf("UTC: %i:%i:%i\n", hour, minute, second);
    std::printf("Date: %i/%i/%i\n", year, month, day);
    std::printf("Pressure: %f\n", pressure);
    std::printf("Kias: %f\n", airSpeed);
}
