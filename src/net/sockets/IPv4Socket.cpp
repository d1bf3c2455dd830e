#include "net/sockets/IPv4Socket.h"

#include "net/sockets/IPv4Address.h"

bool IPv4Socket::bind(int port, bool reusePort) {
    const IPv4Address all("0.0.0.0", port);
    return all.isValid() &&
           bindTo(reinterpret_cast<const sockaddr*>(&all.get()), sizeof all.get(), reusePort);
}
