#pragma once

#include <string>

/// A stream of bytes to and from an external device.
class IComSocket {
public:
    virtual ~IComSocket() = default;

    /// May take seconds. True when connected.
    virtual bool connectSocket(const std::string& address) = 0;

    // Each gives a number of bytes.
    virtual int send(const char* data, int length) = 0;
    virtual int recv(char* buffer, int size) = 0;
    virtual int getAvailableBytes() = 0;

    virtual void closeSocket() = 0;

    // For platforms on which a link needs a handle of the thread that uses it.
    virtual void* getPlatformDependentInformation() { return nullptr; }
    virtual void setMTSendRecvInformation(void*) {}
};
