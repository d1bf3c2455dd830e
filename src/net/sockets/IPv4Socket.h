#pragma once

#include "net/sockets/ASocket.h"

class IPv4Socket : public ASocket {
public:
    /// Listens on all addresses of this machine. Others that also ask for it can share the port.
    bool bind(int port, bool reusePort);

protected:
    using ASocket::ASocket;
};
