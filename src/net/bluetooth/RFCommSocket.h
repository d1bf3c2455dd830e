#pragma once

#include "net/IComSocket.h"

/// The serial link of Bluetooth. This platform has no Bluetooth: it never connects.
class RFCommSocket final : public IComSocket {
public:
    bool connectSocket(const std::string&) override { return false; }
    int send(const char*, int) override { return 0; }
    int recv(char*, int) override { return 0; }
    int getAvailableBytes() override { return 0; }
    void closeSocket() override {}
};
