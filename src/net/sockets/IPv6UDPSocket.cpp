#include "net/sockets/IPv6UDPSocket.h"

#include <netinet/in.h>

#include "net/sockets/IPv4Address.h"

IPv6UDPSocket::IPv6UDPSocket() : ASocket(AF_INET6, SOCK_DGRAM), isIPv6_(handle_ >= 0) {
    if (isIPv6_)
        setOption(IPPROTO_IPV6, IPV6_V6ONLY, 0);
    else
        handle_ = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
}

bool IPv6UDPSocket::bind(int port, bool reusePort) {
    const IPv4Address allIPv4("0.0.0.0", port);
    if (!allIPv4.isValid()) return false;
    if (!isIPv6_)
        return bindTo(reinterpret_cast<const sockaddr*>(&allIPv4.get()), sizeof allIPv4.get(), reusePort);

    sockaddr_in6 all{};
    all.sin6_family = AF_INET6;
    all.sin6_port = allIPv4.get().sin_port;
    return bindTo(reinterpret_cast<const sockaddr*>(&all), sizeof all, reusePort);
}
