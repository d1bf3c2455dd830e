#pragma once

#include <chrono>

/// Lets a thread wait for a socket and for other threads at the same time.
class WakeUp {
public:
    WakeUp();
    ~WakeUp();
    WakeUp(const WakeUp&) = delete;
    WakeUp& operator=(const WakeUp&) = delete;

    /// Ends the wait that is going on, or else the next one.
    void call();

    /// True when poll() reports one of the events for the handle. False after a call(), or when the time is
    /// over: that takes a second at most.
    bool waitFor(int handle, short events, std::chrono::duration<double> timeout);

private:
    const int handle_;
};
