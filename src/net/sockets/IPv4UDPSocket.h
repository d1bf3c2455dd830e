#pragma once

#include <optional>

#include "net/sockets/IPv4Address.h"
#include "net/sockets/IPv4Socket.h"

/// Receives datagrams, also those sent to everybody.
class IPv4UDPSocket final : public IPv4Socket {
public:
    IPv4UDPSocket();

    using IPv4Socket::recv;
    int recv(char* buffer, unsigned size, bool block) override;

    /// Who sent what recv() gave last; none before the first.
    const std::optional<IPv4Address>& getLastDatagramAddress() const { return lastSender_; }

private:
    std::optional<IPv4Address> lastSender_;
};
