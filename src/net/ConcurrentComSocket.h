#pragma once

#include <condition_variable>
#include <mutex>
#include <string>
#include <thread>

#include "net/IComSocket.h"

/// Connects and closes another link on a thread of its own, so that its user can poll without waiting.
class ConcurrentComSocket final : public IComSocket {
public:
    enum State {
        Idle = 0,           // also after a failed attempt
        InUse = 1,          // only now data flows
        JustConnected = 2,  // until the next call that connects
        Connecting = 3,
    };

    /// `link` has to outlive this object. It must allow connecting and closing on one thread while another
    /// sends and receives.
    explicit ConcurrentComSocket(IComSocket* link);

    /// Waits for an attempt that is under way, and closes the link.
    ~ConcurrentComSocket() override;

    /// Never waits. Gives JustConnected once after an attempt has succeeded, and the link is in use from then
    /// on. Else gives Connecting, and starts an attempt unless one is under way; that ends a link in use.
    State tryConnectSocket(const std::string& address);

    /// The same, but waits for the attempt. It takes one more call of either until data flows.
    bool connectSocket(const std::string& address) override;

    State getCurrentState() const;

    // 0 unless the link is in use.
    int send(const char* data, int length) override;
    int recv(char* buffer, int size) override;
    int getAvailableBytes() override;

    /// Asks the thread to close the link. The state stays as it is.
    void closeSocket() override;

private:
    void SocketMain(const std::stop_token& end);
    template <class Operation>
    int transfer(Operation operation);

    std::mutex ioMutex_;  // for sending and receiving
    IComSocket& link_;

    std::condition_variable_any changed_;
    mutable std::mutex stateMutex_;
    State state_ = Idle;
    bool closeRequested_ = false;
    std::string address_;

    std::jthread thread_;  // last, so that it ends before what it uses
};
