#pragma once

#include <gtest/gtest.h>
#include <netinet/in.h>

#include "net/sockets/IPv4UDPSocket.h"

/// A port that the system had free.
inline int getPort(const ASocket& socket) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    EXPECT_EQ(getsockname(socket.getHandle(), reinterpret_cast<sockaddr*>(&address), &size), 0);
    return ntohs(address.sin_port);
}

/// A UDP port that nobody has at the moment.
inline int findFreePort() {
    IPv4UDPSocket socket;
    EXPECT_TRUE(socket.bind(0, false));
    return getPort(socket);
}
