#pragma once

#include <memory>
#include <vector>

#include "net/sockets/IPv4Address.h"
#include "net/sockets/IPv4Socket.h"

class IPv4TCPSocket final : public IPv4Socket {
public:
    IPv4TCPSocket();

    // For servers

    bool listen(int backlog);
    /// The next connection, or null when none comes in time. Tells where it comes from when asked.
    std::unique_ptr<IPv4TCPSocket> accept(int timeoutMs, IPv4Address* sender);

    // For clients

    /// Connects without waiting: poll() reports POLLOUT when that has ended, well or not. Once per socket.
    bool startConnecting(const IPv4Address& server);
    bool isConnected() const;
    bool connect(const IPv4Address& server, int timeoutMs);
    /// For a broken connection: what waits to be sent never arrives, also when the network comes back.
    void discardUnsent();

private:
    using IPv4Socket::IPv4Socket;
};

/// The first connection that succeeds, or null. Tries one address after the other, each with the time-out.
std::unique_ptr<IPv4TCPSocket> connectSocketForAddressList(const std::vector<IPv4Address>& addresses,
                                                           int timeoutMs);
