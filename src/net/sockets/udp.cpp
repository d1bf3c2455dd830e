#include "net/sockets/udp.h"

#include <arpa/inet.h>
#include <net/if.h>
#include <net/route.h>
#include <netdb.h>
#include <sys/ioctl.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <set>

#include "net/sockets/ASocket.h"

using Clock = std::chrono::steady_clock;

class Socket final : public ASocket {
public:
    explicit Socket(int domain) : ASocket(domain, SOCK_DGRAM), domain(domain) {}

    using ASocket::receive;
    using ASocket::setOption;

    const int domain;
    sockaddr_storage target{};
    socklen_t targetSize = 0;  // 0: no target
    sockaddr_storage lastSender{};
    std::set<int> networks;  // over which everybody is reached, as of the last look
    Clock::time_point nextLook{};
};

static const sockaddr* generic(const sockaddr_storage& address) {
    return reinterpret_cast<const sockaddr*>(&address);
}

/// Writes the address as the system's functions want it. Gives its size, or 0 when it can't be read.
static socklen_t readAddress(sockaddr_storage& address, int domain, const char* host, int port) {
    addrinfo hints{};
    hints.ai_family = domain;
    hints.ai_socktype = SOCK_DGRAM;
    hints.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV;
    addrinfo* result = nullptr;
    if (getaddrinfo(host, std::to_string(port).c_str(), &hints, &result) != 0) return 0;
    const socklen_t size = result->ai_addrlen;
    std::memcpy(&address, result->ai_addr, size);
    freeaddrinfo(result);
    return size;
}

/// Leaves it to the system over which interface the next datagram goes.
constexpr int anyNetwork = 0;

/// By the index of the interface.
static bool chooseNetwork(Socket& socket, int network) {
    return socket.setOption(IPPROTO_IP, IP_UNICAST_IF, int(htonl(unsigned(network))));
}

void CloseSocket(Socket* socket) { delete socket; }

static OwnedSocket create(int domain) {
    OwnedSocket socket(new Socket(domain));
    return socket->getHandle() < 0 ? nullptr : std::move(socket);
}

OwnedSocket CreateIpv4UDPSocket(bool broadcast) {
    OwnedSocket socket = create(AF_INET);
    if (socket && broadcast) socket->setOption(SOL_SOCKET, SO_BROADCAST, 1);
    return socket;
}

OwnedSocket CreateIpv6UDPSocket(bool joinAllNodes) {
    constexpr int hopLimit = 63;
    OwnedSocket socket = create(AF_INET6);
    if (!socket) return nullptr;
    socket->setOption(IPPROTO_IPV6, IPV6_V6ONLY, 1);
    socket->setOption(IPPROTO_IPV6, IPV6_MULTICAST_HOPS, hopLimit);
    if (joinAllNodes) AddIpv6MulticastMembership(socket.get(), "FF02::1");
    return socket;
}

int BindSocket(Socket* socket, int port) {
    if (!socket) return -1;
    sockaddr_storage all{};
    const socklen_t size =
        readAddress(all, socket->domain, socket->domain == AF_INET6 ? "::" : "0.0.0.0", port & 0xFFFF);
    return bind(socket->getHandle(), generic(all), size);
}

void SetSocketBuffer(Socket* socket, int receiveBytes, int sendBytes) {
    if (!socket) return;
    socket->setOption(SOL_SOCKET, SO_RCVBUF, receiveBytes);
    socket->setOption(SOL_SOCKET, SO_SNDBUF, sendBytes);
}

void AddIpv6MulticastMembership(Socket* socket, const std::string& group) {
    ipv6_mreq membership{};  // on the interface that the system chooses
    if (socket && inet_pton(AF_INET6, group.c_str(), &membership.ipv6mr_multiaddr) == 1)
        setsockopt(socket->getHandle(), IPPROTO_IPV6, IPV6_JOIN_GROUP, &membership, sizeof membership);
}

bool IsIpv6Address(const std::string& host) {
    sockaddr_storage address{};
    return readAddress(address, AF_INET6, host.c_str(), 0) > 0;
}

void SetUDPSocketTarget(Socket* socket, const std::string& host, int port) {
    if (!socket) return;
    chooseNetwork(*socket, anyNetwork);
    const bool isPort = port >= 0 && port <= 0xFFFF;
    socket->targetSize = isPort ? readAddress(socket->target, socket->domain, host.c_str(), port) : 0;
}

static bool isEverybody(const sockaddr_storage& address) {
    return address.ss_family == AF_INET &&
           reinterpret_cast<const sockaddr_in&>(address).sin_addr.s_addr == INADDR_BROADCAST;
}

/// The interfaces of the networks that this computer is in. Unlike getifaddrs(), none of this waits
/// while the system is switching an adapter on.
static std::set<int> findNetworks(int handle) {
    std::set<int> networks;
    std::ifstream routes("/proc/net/route");
    for (std::string row; std::getline(routes, row);) {
        ifreq adapter{};
        unsigned flags = 0;
        std::sscanf(row.c_str(), "%15s %*x %*x %x", adapter.ifr_name, &flags);
        const bool isUsable = (flags & (RTF_UP | RTF_REJECT)) == RTF_UP;
        if (!isUsable || ioctl(handle, SIOCGIFFLAGS, &adapter) != 0) continue;
        constexpr int needed = IFF_BROADCAST | IFF_RUNNING;
        if ((adapter.ifr_flags & needed) == needed && ioctl(handle, SIOCGIFINDEX, &adapter) == 0)
            networks.insert(adapter.ifr_ifindex);
    }
    return networks;
}

int hlp_send(Socket* socket, const char* data, int length) {
    if (!socket || socket->targetSize == 0 || length < 0) return -1;
    const auto send = [=] {
        return int(sendto(socket->getHandle(), data, std::size_t(length), 0, generic(socket->target),
                          socket->targetSize));
    };
    if (!isEverybody(socket->target)) return send();

    // The system would take the default route alone, and fail without one.
    if (const auto now = Clock::now(); now >= socket->nextLook) {
        socket->networks = findNetworks(socket->getHandle());
        if (socket->networks.empty()) socket->networks.insert(anyNetwork);
        socket->nextLook = now + std::chrono::seconds(1);
    }
    int sent = -1;
    for (const int network : socket->networks)
        if (chooseNetwork(*socket, network)) sent = std::max(sent, send());
    return sent;
}

int hlp_recv(Socket* socket, char* buffer, int size, bool block) {
    if (!socket || size < 0) return -1;
    sockaddr_storage sender{};
    const int received =
        socket->receive(buffer, unsigned(size), block, reinterpret_cast<sockaddr*>(&sender), sizeof sender);
    if (received > 0) socket->lastSender = sender;
    return received;
}

std::string GetLastSender(const Socket* socket) {
    char host[NI_MAXHOST];
    if (!socket || getnameinfo(generic(socket->lastSender), sizeof socket->lastSender, host, sizeof host,
                               nullptr, 0, NI_NUMERICHOST) != 0)
        return {};
    return host;
}

/// 0 when it has none.
static int getPort(const sockaddr_storage& address) {
    if (address.ss_family == AF_INET) return ntohs(reinterpret_cast<const sockaddr_in&>(address).sin_port);
    if (address.ss_family == AF_INET6) return ntohs(reinterpret_cast<const sockaddr_in6&>(address).sin6_port);
    return 0;
}

UDPOrigin GetLastOrigin(const Socket* socket) {
    if (!socket) return {};
    return {GetLastSender(socket), getPort(socket->lastSender)};
}

bool HasSent(const Socket* socket, const UDPOrigin& origin) {
    sockaddr_storage own{};
    socklen_t size = sizeof own;
    const bool isSamePort = socket &&
                            getsockname(socket->getHandle(), reinterpret_cast<sockaddr*>(&own), &size) == 0 &&
                            getPort(own) != 0 && getPort(own) == origin.port;
    if (!isSamePort) return false;
    size = readAddress(own, socket->domain, origin.host.c_str(), 0);
    return bind(Socket(socket->domain).getHandle(), generic(own), size) == 0;  // only to an own address
}
