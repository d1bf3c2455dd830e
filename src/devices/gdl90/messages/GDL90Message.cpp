#include "devices/gdl90/messages/GDL90Message.h"

#include <string_view>

using namespace std::string_view_literals;

namespace {

template <class Message>
GDL90Message read(ByteReader message) {
    Message result;
    result.readFromRaw(message);
    return result;
}

struct Kind {
    std::string_view start;   // of its messages
    std::size_t minimumSize;  // in bytes, the id included
    GDL90Message (*read)(ByteReader afterId);
};

constexpr Kind kinds[] = {
    {"\x00"sv, 5, read<HeartbeatGDL90Message>},
    {"\x07"sv, 432, read<UATUplinkGDL90Message>},
    {"\x0A"sv, 26, read<OwnShipGDL90Message>},
    {"\x0B"sv, 3, read<OwnShipGeoAltGDL90Message>},
    {"\x14"sv, 26, read<TrafficGDL90Message>},
    {"\xCC"sv, 1, read<StratuxHeartbeatMessage>},
    {"\x4C\x45\x01\x01"sv, 22, read<StratuxAHRSMessage>},
    {"\x4C\x45\x02\x00"sv, 8, read<LevilAoAMessage>},
    {"\x4C\x45\x07"sv, 10, read<LevilGPSStatus>},
    {"\x65\x00"sv, 2, read<FFIdMessage>},
    {"\x65\x01"sv, 2, read<FFAHRSMessage>},
    {"\x3D"sv, 35, read<TalosPressureMessage>},
    {"\x3E"sv, 26, read<TalosGyroMessage>},
    {"\x3F"sv, 26, read<TalosAccMessage>},
    {"\x41"sv, 19, read<TalosTemperatureMessage>},
    {"\x42"sv, 34, read<TalosGPSMessage>},
    {"\x47"sv, 50, read<TalosAttitudeMessage>},
    {"\x48"sv, 78, read<TalosCompassMessage>},
    {"\x53"sv, 46, read<TalosAoAMessage>},
};

}  // namespace

GDL90Message readGDL90Message(std::span<const std::uint8_t> message) {
    if (message.empty()) return UnknownGDL90Message();
    const std::string_view text(reinterpret_cast<const char*>(message.data()), message.size());
    for (const Kind& kind : kinds) {
        if (text.starts_with(kind.start) && text.size() >= kind.minimumSize)
            return kind.read(ByteReader(message.subspan(1)));
    }
    return UnknownGDL90Message{message[0]};
}
