#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "net/ICommunicationEndpoint.h"
#include "net/sockets/IPv4TCPSocket.h"

/// How a receiver is connected.
struct GDL90Links {
    std::vector<std::unique_ptr<ICommunicationEndpoint>> endpoints;
    std::unique_ptr<IPv4TCPSocket> listener;      // null for a receiver that doesn't connect by itself
    std::optional<int> portInUse = std::nullopt;  // one that another program keeps for itself
};
