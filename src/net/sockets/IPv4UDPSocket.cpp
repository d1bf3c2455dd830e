#include "net/sockets/IPv4UDPSocket.h"

IPv4UDPSocket::IPv4UDPSocket() : IPv4Socket(AF_INET, SOCK_DGRAM) { setOption(SOL_SOCKET, SO_BROADCAST, 1); }

int IPv4UDPSocket::recv(char* buffer, unsigned size, bool block) {
    sockaddr_in sender{};
    const int received = receive(buffer, size, block, reinterpret_cast<sockaddr*>(&sender), sizeof sender);
    if (received > 0) lastSender_.emplace(sender);
    return received;
}
