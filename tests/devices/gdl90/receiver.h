#pragma once

#include <algorithm>
#include <deque>
#include <string>
#include <string_view>

#include "devices/gdl90/gdl90Frame.h"
#include "foundation/files/ByteWriter.h"
#include "net/ICommunicationEndpoint.h"
#include "sensors/core/awaitFaultReports.h"
#include "support/fromHex.h"

inline std::string frameFromHex(std::string_view message) { return makeGDL90Frame(fromHex(message)); }

/// What a Talos sends: `details` are the seven bytes before its time.
inline std::string talosMessage(int id, double time, std::initializer_list<float> values, int status = 1,
                                std::string details = std::string(7, '\0')) {
    ByteWriter message;
    message.little<std::uint8_t>(static_cast<std::uint8_t>(id));
    message.little<std::uint8_t>(static_cast<std::uint8_t>(status));
    message.text(details);
    message.little<double>(time);
    for (const float value : values) message.little<float>(value);
    // They are never shorter than the longest one.
    message.text(std::string(80, '\0'));
    return message.getBytes();
}

/// A link on which the test speaks for the receiver.
class TestLink : public ICommunicationEndpoint {
public:
    int recv(char* buffer, unsigned size) override {
        if (packets.empty()) return 0;
        std::string& packet = packets.front();
        const auto taken = std::min<std::size_t>(packet.size(), size);
        std::copy_n(packet.begin(), taken, buffer);
        packet.erase(0, taken);
        if (packet.empty()) packets.pop_front();
        return static_cast<int>(taken);
    }
    bool send(const char*, unsigned) override { return false; }

    std::deque<std::string> packets;
};
