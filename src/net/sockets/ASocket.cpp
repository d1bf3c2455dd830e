#include "net/sockets/ASocket.h"

#include <poll.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <climits>

using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

static constexpr milliseconds sendTimeout(1000);
/// Skipped by one call that must not wait: a flood of them would keep it for ever.
static constexpr int mostEmptyDatagrams = 4;

ASocket::ASocket(int domain, int type)
    : handle_(socket(domain, type | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)), isStream_(type == SOCK_STREAM) {}

ASocket::ASocket(int handle) : handle_(handle), isStream_(true) {}

ASocket::~ASocket() {
    if (handle_ >= 0) close(handle_);
}

int ASocket::recv(char* buffer, unsigned size, bool block) {
    return receive(buffer, size, block, nullptr, 0);
}

int ASocket::receive(char* buffer, unsigned size, bool block, sockaddr* sender, socklen_t senderSize) {
    for (int skipped = 0; block || skipped <= mostEmptyDatagrams; ++skipped) {
        socklen_t length = senderSize;
        const ssize_t received = recvfrom(handle_, buffer, size, 0, sender, sender ? &length : nullptr);
        if (received > 0) return int(received);
        const bool isEmptyDatagram = received == 0 && !isStream_;
        if (isEmptyDatagram || (received < 0 && errno == EINTR)) continue;
        const bool isNothingThere = received < 0 && errno == EAGAIN;
        if (!block || !isNothingThere) return 0;
        waitFor(POLLIN, -1);
    }
    return 0;
}

bool ASocket::send(const char* data, unsigned length) {
    const auto deadline = Clock::now() + sendTimeout;
    while (length > 0) {
        const ssize_t sent = ::send(handle_, data, length, MSG_NOSIGNAL);
        if (sent >= 0) {
            data += sent;
            length -= unsigned(sent);
        } else if (errno == EAGAIN) {
            const auto left = std::chrono::duration_cast<milliseconds>(deadline - Clock::now()).count();
            if (left <= 0 || !waitFor(POLLOUT, int(left))) return false;
        } else if (errno != EINTR) {
            return false;
        }
    }
    return true;
}

bool ASocket::setReceiveBufferSize(unsigned bytes) {
    return setOption(SOL_SOCKET, SO_RCVBUF, int(std::min(bytes, unsigned(INT_MAX))));
}

bool ASocket::setOption(int level, int name, int value) {
    return setsockopt(handle_, level, name, &value, sizeof value) == 0;
}

bool ASocket::bindTo(const sockaddr* address, socklen_t size, bool reusePort) {
    return setOption(SOL_SOCKET, SO_REUSEADDR, 1) && (!reusePort || setOption(SOL_SOCKET, SO_REUSEPORT, 1)) &&
           bind(handle_, address, size) == 0;
}

bool ASocket::waitFor(short events, int timeoutMs) const {
    pollfd state{handle_, events, 0};
    int ready;
    do {
        ready = poll(&state, 1, timeoutMs);
    } while (ready < 0 && errno == EINTR);
    return ready > 0;
}
