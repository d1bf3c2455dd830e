#include "net/sockets/IPv4TCPSocket.h"

#include <poll.h>

#include <cerrno>

IPv4TCPSocket::IPv4TCPSocket() : IPv4Socket(AF_INET, SOCK_STREAM) {}

bool IPv4TCPSocket::listen(int backlog) { return ::listen(handle_, backlog) == 0; }

std::unique_ptr<IPv4TCPSocket> IPv4TCPSocket::accept(int timeoutMs, IPv4Address* sender) {
    if (!waitFor(POLLIN, timeoutMs)) return nullptr;
    sockaddr_in address{};
    socklen_t size = sizeof address;
    const int handle =
        accept4(handle_, reinterpret_cast<sockaddr*>(&address), &size, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (handle < 0) return nullptr;  // also when the other side has given up meanwhile
    if (sender) *sender = IPv4Address(address);
    return std::unique_ptr<IPv4TCPSocket>(new IPv4TCPSocket(handle));
}

bool IPv4TCPSocket::startConnecting(const IPv4Address& server) {
    return server.isValid() &&
           (::connect(handle_, reinterpret_cast<const sockaddr*>(&server.get()), sizeof server.get()) == 0 ||
            errno == EINPROGRESS);
}

bool IPv4TCPSocket::isConnected() const {
    sockaddr_in other;
    socklen_t size = sizeof other;
    return getpeername(handle_, reinterpret_cast<sockaddr*>(&other), &size) == 0;
}

bool IPv4TCPSocket::connect(const IPv4Address& server, int timeoutMs) {
    return startConnecting(server) && waitFor(POLLOUT, timeoutMs) && isConnected();
}

void IPv4TCPSocket::discardUnsent() {
    const linger none{.l_onoff = 1, .l_linger = 0};
    setsockopt(handle_, SOL_SOCKET, SO_LINGER, &none, sizeof none);
}

std::unique_ptr<IPv4TCPSocket> connectSocketForAddressList(const std::vector<IPv4Address>& addresses,
                                                           int timeoutMs) {
    for (const IPv4Address& address : addresses) {
        auto socket = std::make_unique<IPv4TCPSocket>();
        if (socket->connect(address, timeoutMs)) return socket;
    }
    return nullptr;
}
