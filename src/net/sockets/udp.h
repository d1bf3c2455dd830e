#pragma once

#include <memory>
#include <string>

// Datagrams both ways, over IPv4 or IPv6. Every function takes null and then fails or does nothing; those
// that return a number answer -1 when they fail. Hosts are numeric.

class Socket;
void CloseSocket(Socket* socket);

struct SocketCloser {
    void operator()(Socket* socket) const { CloseSocket(socket); }
};
using OwnedSocket = std::unique_ptr<Socket, SocketCloser>;

/// Null when the system has no socket left. `broadcast` allows to send to everybody.
OwnedSocket CreateIpv4UDPSocket(bool broadcast);

/// Leaves IPv4 alone, so that a socket of each kind can have the same port. With `joinAllNodes` it receives
/// what is sent to FF02::1, which is everybody on the local network.
OwnedSocket CreateIpv6UDPSocket(bool joinAllNodes);

/// On all addresses of this machine. Only the low 16 bits of the port count.
int BindSocket(Socket* socket, int port);
void SetSocketBuffer(Socket* socket, int receiveBytes, int sendBytes);
void AddIpv6MulticastMembership(Socket* socket, const std::string& group);

/// Such as "fe80::1" or "fe80::1%wlan0".
bool IsIpv6Address(const std::string& host);
/// Where hlp_send() sends to; nowhere when the host can't be read. 255.255.255.255 is everybody in all
/// networks that this computer is in, as they come and go; sending succeeds when it does in any of them.
void SetUDPSocketTarget(Socket* socket, const std::string& host, int port);
int hlp_send(Socket* socket, const char* data, int length);

/// The next datagram, cut to `size`. 0 or less when there is none; with `block` waits for one.
int hlp_recv(Socket* socket, char* buffer, int size, bool block);
inline int RecvData(Socket* socket, void* buffer, int size, bool block) {
    return hlp_recv(socket, static_cast<char*>(buffer), size, block);
}

/// Who sent the datagram received last, such as "192.168.3.1"; empty before the first.
std::string GetLastSender(const Socket* socket);

/// Where a datagram has come from.
struct UDPOrigin {
    std::string host;  // empty: none has come
    int port = 0;
};
UDPOrigin GetLastOrigin(const Socket* socket);

/// Whether it is a datagram of this very socket: a computer hears what it sends to everybody.
bool HasSent(const Socket* socket, const UDPOrigin& origin);
