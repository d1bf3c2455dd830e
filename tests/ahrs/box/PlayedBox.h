#pragma once

#include <arpa/inet.h>

#include "ahrs/box/sfPackets.h"
#include "net/LocalServer.h"
#include "net/sockets/IPv4UDPSocket.h"
#include "sensors/records/ISensorData.h"
#include "support/ports.h"

/// A sensor box or radio box on loopback, driven by the test's thread.
class PlayedBox {
public:
    static constexpr char address[] = "127.0.0.2";
    static constexpr char stranger[] = "127.0.0.3";

    PlayedBox() { EXPECT_TRUE(listener_.bind(0, false) && listener_.listen(4)); }

    int getControlPort() const { return getPort(listener_); }

    /// Waits until the bytes have come over the control link, and forgets them and all before.
    bool hears(const std::string& bytes) {
        if (!waitUntil([&] { return listen().find(bytes) != std::string::npos; })) return false;
        heard_.erase(0, heard_.find(bytes) + bytes.size());
        return true;
    }
    /// Takes a connection and what it says, and keeps it up.
    const std::string& listen() {
        if (auto next = listener_.accept(0, nullptr)) link_ = std::move(next);
        if (!link_) return heard_;
        char buffer[512];
        for (int size; (size = link_->recv(buffer, sizeof buffer, false)) > 0;) heard_.append(buffer, size);
        link_->send(".", 1);
        return heard_;
    }
    void hangUp() { link_.reset(); }

    /// On loopback the datagram has arrived when this returns.
    static void sendTo(int port, const std::string& bytes, const char* sender = address) {
        const IPv4UDPSocket socket;
        const sockaddr_in from = IPv4Address(sender, 0).get(), to = IPv4Address("127.0.0.1", port).get();
        ASSERT_EQ(bind(socket.getHandle(), reinterpret_cast<const sockaddr*>(&from), sizeof from), 0);
        sendto(socket.getHandle(), bytes.data(), bytes.size(), 0, reinterpret_cast<const sockaddr*>(&to),
               sizeof to);
    }
    void send(const std::string& bytes, const char* sender = address) const {
        sendTo(dataPort, bytes, sender);
    }

    static std::string packet(PacketFromBox type, std::string_view payload) {
        return makeSFPacket(static_cast<PacketToBox>(type), payload);
    }
    static std::string packet(ISensorData&& record) {
        return packet(PacketFromBox::SensorRecord,
                      static_cast<char>(record.getType()) + std::string(record.serialize()));
    }

    const int dataPort = findFreePort();

private:
    IPv4TCPSocket listener_;
    std::unique_ptr<IPv4TCPSocket> link_;
    std::string heard_;
};
