#pragma once

#include <sys/socket.h>

#include "net/sockets/ISocket.h"

/// A socket of the system. When there is none left, every operation fails. One thread at a time.
class ASocket : public ISocket {
public:
    ~ASocket() override;
    ASocket(const ASocket&) = delete;
    ASocket& operator=(const ASocket&) = delete;

    using ISocket::recv;
    /// Gives one datagram, cut to `size`, or the next bytes of a stream.
    int recv(char* buffer, unsigned size, bool block) override;

    /// Gives up after 1 s.
    bool send(const char* data, unsigned length) override;

    bool setReceiveBufferSize(unsigned bytes);

    /// For poll(); below 0 when there is no socket.
    int getHandle() const { return handle_; }

protected:
    /// `domain` and `type` as for socket().
    ASocket(int domain, int type);
    /// Takes over an open stream.
    explicit ASocket(int handle);

    bool setOption(int level, int name, int value);
    bool bindTo(const sockaddr* address, socklen_t size, bool reusePort);
    /// Like recv(), and tells where a datagram came from.
    int receive(char* buffer, unsigned size, bool block, sockaddr* sender, socklen_t senderSize);
    /// Waits until poll() reports one of the events; without an end when the time-out is below 0.
    bool waitFor(short events, int timeoutMs) const;

    int handle_;

private:
    const bool isStream_;
};
