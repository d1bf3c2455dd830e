/*
 * Holds a control link to one box and collects the packets that this box sends to a local UDP
 * port. connect() sets the address that receive() compares with each sender, and openDataPort()
 * has to succeed before receive() is called. The parser keeps the packets, and callers get a
 * reference to its list.
 */
#include "ahrs/box/BoxLink.h"

constexpr double boxConnectTimeoutSecs = 1;
constexpr double boxReconnectDelaySecs = 1;
constexpr double boxSilenceTimeoutSecs = 2;
constexpr double boxKeepAliveSecs = 1;
constexpr int boxBufferBytes = 1 << 20;

BoxLink::BoxLink(int controlPort, int dataPort) : controlPort_(controlPort), dataPort_(dataPort) {
    control_.setKeepAlive(makeSFPacket(PacketToBox::KeepAlive), boxKeepAliveSecs);
    control_.addCallback(this);
}

void BoxLink::connect(const std::string& address) {
    address_ = address;
    control_.tryConnect(address, controlPort_, boxConnectTimeoutSecs, boxReconnectDelaySecs,
                        boxSilenceTimeoutSecs);
}

bool BoxLink::send(PacketToBox type, std::string_view payload) {
    return control_.send(makeSFPacket(type, payload), false, 0);
}

void BoxLink::registerListener(bool shallRegister, bool wait) {
    const auto type = shallRegister ? PacketToBox::RegisterListener : PacketToBox::UnregisterListener;
    control_.send(makeSFPacket(type), true, wait ? 1 : 0);
}

bool BoxLink::openDataPort() {
    OwnedSocket socket = CreateIpv4UDPSocket(true);
    if (BindSocket(socket.get(), dataPort_) < 0) return false;
    SetSocketBuffer(socket.get(), boxBufferBytes, boxBufferBytes);
    // Stored only after the bind has succeeded, so isDataPortOpen() stays false after a failure
    // and the caller can try again.
    dataSocket_ = std::move(socket);
    datagram_.resize(boxBufferBytes);
    return true;
}

const std::vector<std::string>& BoxLink::receive() {
    control_.recv();  // what the box sends there only keeps the link up
    parser_.packets.clear();
    for (;;) {
        const int size = RecvData(dataSocket_.get(), datagram_.data(), boxBufferBytes, false);
        if (size <= 0) return parser_.packets;
        // The parser joins successive datagrams in one buffer, so bytes from another sender would
        // end up inside a packet of the box.
        if (GetLastSender(dataSocket_.get()) != address_) continue;
        parser_.parse({datagram_.data(), static_cast<std::size_t>(size)});
    }
}
