#include "net/sockets/SimpleTCPClient.h"

#include <poll.h>

#include <algorithm>
#include <utility>

#include "net/sockets/IPv4TCPSocket.h"
#include "net/sockets/ISimpleTCPCallback.h"

static constexpr std::size_t maxWaitingMessages = 100;
static constexpr std::size_t maxReceivedBytes = 1 << 20;
static constexpr double shortestSendWaitSecs = 0.1;

SimpleTCPClient::SimpleTCPClient() : thread_([this] { work(); }) {}

SimpleTCPClient::~SimpleTCPClient() {
    {
        const std::lock_guard lock(mutex_);
        ended_ = true;
    }
    wakeUp_.call();
}

void SimpleTCPClient::tryConnect(const std::string& host, int port, double connectTimeoutSecs,
                                 double reconnectDelaySecs, double silenceTimeoutSecs) {
    {
        const std::lock_guard lock(mutex_);
        newTarget_ = {IPv4Address(host, port), Seconds(connectTimeoutSecs), Seconds(reconnectDelaySecs),
                      silenceTimeoutSecs > 0 ? Seconds(silenceTimeoutSecs) : Seconds::max()};
    }
    wakeUp_.call();
}

void SimpleTCPClient::setKeepAlive(std::string bytes, double periodSecs) {
    {
        const std::lock_guard lock(mutex_);
        keepAlive_ = std::move(bytes);
        keepAlivePeriod_ = Seconds(periodSecs);
    }
    wakeUp_.call();
}

void SimpleTCPClient::addCallback(ISimpleTCPCallback* callback) {
    {
        const std::lock_guard lock(mutex_);
        listeners_.push_back({callback, false});
    }
    wakeUp_.call();
}

bool SimpleTCPClient::send(std::string bytes, bool force, double waitSecs) {
    std::unique_lock lock(mutex_);
    if (!force && (!connected_ || messages_.size() >= maxWaitingMessages)) return false;
    messages_.push_back({std::move(bytes), force});
    wakeUp_.call();
    if (waitSecs > shortestSendWaitSecs && std::this_thread::get_id() != thread_.get_id())
        allSent_.wait_for(lock, Seconds(waitSecs), [this] { return messages_.empty(); });
    return true;
}

std::string SimpleTCPClient::recv() {
    std::string bytes;
    const std::lock_guard lock(mutex_);
    bytes.reserve(receivedBytes_);
    for (const std::string& chunk : received_) bytes += chunk;
    received_.clear();
    receivedBytes_ = 0;
    return bytes;
}

bool SimpleTCPClient::isConnected() const {
    const std::lock_guard lock(mutex_);
    return connected_;
}

void SimpleTCPClient::work() {
    std::optional<Target> target;
    for (;;) {
        {
            const std::lock_guard lock(mutex_);
            if (ended_) return;
            if (newTarget_) target = std::exchange(newTarget_, std::nullopt);
        }
        if (target) keepConnection(*target);
        waitFor(-1, 0, target ? target->reconnectDelay : Seconds::max());
    }
}

void SimpleTCPClient::keepConnection(const Target& target) {
    IPv4TCPSocket socket;
    if (!socket.startConnecting(target.address) ||
        !waitFor(socket.getHandle(), POLLOUT, target.connectTimeout) || !socket.isConnected())
        return;
    setConnected(true);
    exchange(socket, target.silenceTimeout);
    if (!isInterrupted()) socket.discardUnsent();  // the next connection may say otherwise
    setConnected(false);
    tellCallbacks(false);
}

void SimpleTCPClient::exchange(IPv4TCPSocket& socket, Seconds silenceTimeout) {
    std::string buffer(1 << 16, '\0');
    auto lastReceived = Clock::now();
    auto lastKeepAlive = lastReceived;
    while (!isInterrupted()) {
        tellCallbacks(true);  // some may be new
        const Seconds untilKeepAlive = queueKeepAlive(lastKeepAlive);
        if (!sendWaiting(socket)) return;
        const Seconds untilSilent = silenceTimeout - (Clock::now() - lastReceived);
        if (wakeUp_.waitFor(socket.getHandle(), POLLIN, std::min(untilKeepAlive, untilSilent))) {
            const int received = socket.recv(buffer.data(), unsigned(buffer.size()));
            if (received <= 0) return;  // an event without bytes: the other side has closed
            store(buffer.substr(0, std::size_t(received)));
            lastReceived = Clock::now();
        } else if (Clock::now() - lastReceived >= silenceTimeout) {
            return;
        }
    }
}

SimpleTCPClient::Seconds SimpleTCPClient::queueKeepAlive(Clock::time_point& last) {
    const std::lock_guard lock(mutex_);
    if (keepAlive_.empty()) return Seconds::max();
    const auto now = Clock::now();
    if (now - last >= keepAlivePeriod_) {
        last = now;
        messages_.push_back({keepAlive_, false});
    }
    return keepAlivePeriod_ - (now - last);
}

bool SimpleTCPClient::sendWaiting(IPv4TCPSocket& socket) {
    std::unique_lock lock(mutex_);
    for (std::size_t left = messages_.size(); left > 0 && !ended_; --left) {
        const std::string& bytes = messages_.front().bytes;  // stays in its place while others are added
        lock.unlock();
        const bool isSent = socket.send(bytes.data(), unsigned(bytes.size()));
        lock.lock();
        if (!isSent) return false;
        messages_.pop_front();
    }
    if (messages_.empty()) allSent_.notify_all();
    return true;
}

void SimpleTCPClient::store(std::string bytes) {
    const std::lock_guard lock(mutex_);
    receivedBytes_ += bytes.size();
    received_.push_back(std::move(bytes));
    while (receivedBytes_ > maxReceivedBytes) {
        receivedBytes_ -= received_.front().size();
        received_.pop_front();
    }
}

void SimpleTCPClient::setConnected(bool connected) {
    const std::lock_guard lock(mutex_);
    connected_ = connected;
    if (!connected) std::erase_if(messages_, [](const Message& message) { return !message.force; });
    if (messages_.empty()) allSent_.notify_all();
}

void SimpleTCPClient::tellCallbacks(bool connected) {
    std::unique_lock lock(mutex_);
    for (std::size_t i = 0; i < listeners_.size() && !ended_; ++i) {  // a callback may add another one
        if (listeners_[i].isConnected == connected) continue;
        listeners_[i].isConnected = connected;
        ISimpleTCPCallback* callback = listeners_[i].callback;
        lock.unlock();
        if (connected)
            callback->OnConnect();
        else
            callback->OnDisconnect();
        lock.lock();
    }
}

bool SimpleTCPClient::waitFor(int handle, short events, Seconds timeout) {
    const auto start = Clock::now();
    for (Seconds passed(0); passed < timeout && !isInterrupted(); passed = Clock::now() - start)
        if (wakeUp_.waitFor(handle, events, timeout - passed)) return true;
    return false;
}

bool SimpleTCPClient::isInterrupted() const {
    const std::lock_guard lock(mutex_);
    return ended_ || newTarget_;
}
