#pragma once

#include "net/sockets/ASocket.h"

/// Receives datagrams, from IPv4 senders as well; on a machine without IPv6 only from those.
class IPv6UDPSocket final : public ASocket {
public:
    IPv6UDPSocket();

    /// Like IPv4Socket::bind().
    bool bind(int port, bool reusePort);

private:
    bool isIPv6_;
};
