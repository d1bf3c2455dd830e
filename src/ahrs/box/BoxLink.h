#pragma once

#include <string>
#include <vector>

#include "ahrs/box/FusionProtocolParser.h"
#include "ahrs/box/sfPackets.h"
#include "net/sockets/ISimpleTCPCallback.h"
#include "net/sockets/SimpleTCPClient.h"
#include "net/sockets/udp.h"

/// The two connections to a sensor box or radio box: a control link that is kept up and registers this
/// program as a listener with each connection, and the port to which the box then sends its data. Main thread
/// only.
class BoxLink final : private ISimpleTCPCallback {
public:
    BoxLink(int controlPort, int dataPort);

    /// Gives up an earlier box. The address is numeric.
    void connect(const std::string& address);
    const std::string& getAddress() const { return address_; }
    bool isConnected() const { return control_.isConnected(); }

    /// False when the packet is dropped, as it is while the link is down.
    bool send(PacketToBox type, std::string_view payload);
    /// Registers or unregisters as soon as there is a link, and waits up to a second for that if asked to.
    void registerListener(bool shallRegister, bool wait);

    [[nodiscard]] bool openDataPort();
    bool isDataPortOpen() const { return dataSocket_ != nullptr; }

    /// The packets that have come to the open data port from the box, valid until the next call. None before
    /// its address is known, although a box may still send after a former registration.
    const std::vector<std::string>& receive();

private:
    /// On the control link's thread.
    void OnConnect() override { registerListener(true, false); }

    const int controlPort_;
    const int dataPort_;
    std::string address_;
    OwnedSocket dataSocket_;
    std::vector<char> datagram_;
    FusionProtocolParser parser_;
    SimpleTCPClient control_;
};
