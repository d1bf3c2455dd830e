#pragma once

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "net/sockets/IPv4Address.h"
#include "net/sockets/WakeUp.h"

class IPv4TCPSocket;
class ISimpleTCPCallback;

/// Keeps up a TCP connection: a thread of its own connects again whenever it is lost. Any thread may use it.
class SimpleTCPClient {
public:
    SimpleTCPClient();

    /// Takes about a second at most. Callbacks hear nothing of it.
    ~SimpleTCPClient();
    SimpleTCPClient(const SimpleTCPClient&) = delete;
    SimpleTCPClient& operator=(const SimpleTCPClient&) = delete;

    /// Gives up an earlier connection. `host` is numeric. The new one is lost when a message can't be sent or
    /// when nothing arrives for the silence time-out, if there is one; the next try follows after the delay.
    void tryConnect(const std::string& host, int port, double connectTimeoutSecs, double reconnectDelaySecs,
                    double silenceTimeoutSecs);

    /// Sends these bytes again and again while connected.
    void setKeepAlive(std::string bytes, double periodSecs);

    /// The callback also hears of a connection that is there already. It must outlive this object.
    void addCallback(ISimpleTCPCallback* callback);

    /// Queues a message when connected and less than 100 wait; else answers false. With `force` queues it in
    /// any case: it goes out over the next connection. More than 0.1 s of `waitSecs` are waited for the queue
    /// to become empty, though never inside a callback.
    bool send(std::string bytes, bool force, double waitSecs);

    /// All that has arrived since the last call, but no more than the last MiB or so.
    std::string recv();

    bool isConnected() const;

private:
    using Clock = std::chrono::steady_clock;
    using Seconds = std::chrono::duration<double>;

    struct Target {
        IPv4Address address;
        Seconds connectTimeout;
        Seconds reconnectDelay;
        Seconds silenceTimeout;
    };
    struct Message {
        std::string bytes;
        bool force;
    };
    struct Listener {
        ISimpleTCPCallback* callback;
        bool isConnected;  // as far as it was told
    };

    void work();
    /// Connects, and returns when that fails or the connection is lost or no longer wanted.
    void keepConnection(const Target& target);
    void exchange(IPv4TCPSocket& socket, Seconds silenceTimeout);
    /// When it is due. Gives the time until the next one.
    Seconds queueKeepAlive(Clock::time_point& last);
    bool sendWaiting(IPv4TCPSocket& socket);
    void store(std::string bytes);
    void setConnected(bool connected);
    void tellCallbacks(bool connected);

    /// Waits for an event of the socket; without one, just for the time. False when the time is over or
    /// something else is wanted.
    bool waitFor(int handle, short events, Seconds timeout);
    bool isInterrupted() const;

    WakeUp wakeUp_;

    mutable std::mutex mutex_;
    bool ended_ = false;
    bool connected_ = false;
    std::optional<Target> newTarget_;  // until the thread takes it
    std::string keepAlive_;
    Seconds keepAlivePeriod_{0};
    std::vector<Listener> listeners_;
    std::deque<Message> messages_;
    std::condition_variable allSent_;
    std::deque<std::string> received_;
    std::size_t receivedBytes_ = 0;

    std::jthread thread_;  // last, so that it ends before what it uses
};
