#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "net/ICommunicationEndpoint.h"
#include "net/sockets/ISocket.h"
#include "net/sockets/udp.h"

/// A UDP port for one of the sources of this program that listen to it. Each gets all that arrives there;
/// with sockets of their own the system would give each datagram to one of them only. Main thread only.
class SharedPort final : public ICommunicationEndpoint {
public:
    /// Takes the next datagram as hlp_recv() does, without waiting, and may tell where it has come from.
    using Receive = std::function<int(char* buffer, int size, UDPOrigin& origin)>;
    static Receive from(std::shared_ptr<Socket> socket);
    static Receive from(std::shared_ptr<ISocket> socket);

    /// `open` opens and binds the socket, or returns null. It is only called while no other source has one of
    /// that name, which stands for its kind and port.
    SharedPort(const std::string& name, const std::function<Receive()>& open);
    ~SharedPort() override;
    SharedPort(const SharedPort&) = delete;
    SharedPort& operator=(const SharedPort&) = delete;

    bool isOpen() const { return port_ != nullptr; }
    int recv(char* buffer, unsigned size) override;
    bool send(const char*, unsigned) override { return false; }
    /// Of the datagram received last.
    const UDPOrigin& getLastOrigin() const { return lastOrigin_; }

private:
    struct Port;
    struct Datagram {
        std::string bytes;
        UDPOrigin origin;
    };
    void keep(const Datagram& datagram);

    std::shared_ptr<Port> port_;
    std::deque<Datagram> waiting_;  // taken from the socket by others
    UDPOrigin lastOrigin_;
};
