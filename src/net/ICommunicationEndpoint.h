#pragma once

/// A link that carries bytes both ways: a socket, a serial port. The destructor closes it.
class ICommunicationEndpoint {
public:
    virtual ~ICommunicationEndpoint() = default;

    /// Takes what has arrived, without waiting. 0 or less when that is nothing.
    virtual int recv(char* buffer, unsigned size) = 0;

    /// True when everything was sent.
    virtual bool send(const char* data, unsigned length) = 0;
};
