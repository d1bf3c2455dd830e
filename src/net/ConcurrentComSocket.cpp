/*
 * Callers leave requests in state_, address_ and closeRequested_, all under stateMutex_, and a
 * worker thread carries them out on the link. It reports back through state_ and wakes whoever
 * waits on changed_. Data bypasses the worker: transfers run on the caller's thread under a mutex
 * of their own.
 */
#include "net/ConcurrentComSocket.h"

ConcurrentComSocket::ConcurrentComSocket(IComSocket* link)
    : link_(*link), thread_([this](const std::stop_token& end) { SocketMain(end); }) {}

ConcurrentComSocket::~ConcurrentComSocket() = default;

ConcurrentComSocket::State ConcurrentComSocket::tryConnectSocket(const std::string& address) {
    const std::lock_guard lock(stateMutex_);
    if (state_ == JustConnected) {
        state_ = InUse;
        return JustConnected;
    }
    // During an attempt the address stays as it is, so a different one passed now is ignored.
    if (state_ != Connecting) {
        address_ = address;
        state_ = Connecting;
        changed_.notify_all();
    }
    return Connecting;
}

bool ConcurrentComSocket::connectSocket(const std::string& address) {
    tryConnectSocket(address);
    std::unique_lock lock(stateMutex_);
    changed_.wait(lock, [this] { return state_ != Connecting; });
    return state_ != Idle;
}

ConcurrentComSocket::State ConcurrentComSocket::getCurrentState() const {
    const std::lock_guard lock(stateMutex_);
    return state_;
}

template <class Operation>
int ConcurrentComSocket::transfer(Operation operation) {
    if (getCurrentState() != InUse) return 0;
    // Not stateMutex_, so a slow transfer doesn't hold up queries of the state.
    const std::lock_guard lock(ioMutex_);
    return operation();
}

int ConcurrentComSocket::send(const char* data, int length) {
    return transfer([&] { return link_.send(data, length); });
}

int ConcurrentComSocket::recv(char* buffer, int size) {
    return transfer([&] { return link_.recv(buffer, size); });
}

int ConcurrentComSocket::getAvailableBytes() {
    return transfer([&] { return link_.getAvailableBytes(); });
}

void ConcurrentComSocket::closeSocket() {
    const std::lock_guard lock(stateMutex_);
    closeRequested_ = true;
    changed_.notify_all();
}

void ConcurrentComSocket::SocketMain(const std::stop_token& end) {
    std::unique_lock lock(stateMutex_);
    // A stop ends the loop once no request is pending.
    while (changed_.wait(lock, end, [this] { return closeRequested_ || state_ == Connecting; })) {
        // Cleared before unlocking, so a request made during the work below gets another round.
        closeRequested_ = false;
        const bool connect = state_ == Connecting;
        const std::string address = address_;

        // Connecting may take long, and tryConnectSocket() must not wait for it.
        lock.unlock();
        link_.closeSocket();
        const bool connected = connect && link_.connectSocket(address);
        lock.lock();

        if (connect) {
            state_ = connected ? JustConnected : Idle;
            changed_.notify_all();
        }
    }
    lock.unlock();
    link_.closeSocket();
}
