#pragma once

#include "net/ICommunicationEndpoint.h"

class ISocket : public ICommunicationEndpoint {
public:
    /// A lost connection reads as 0, like one without news: only its silence tells.
    int recv(char* buffer, unsigned size) final { return recv(buffer, size, false); }

    /// With `block` waits until something arrives or the connection is lost.
    virtual int recv(char* buffer, unsigned size, bool block) = 0;
};
