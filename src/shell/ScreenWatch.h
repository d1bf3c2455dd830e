#pragma once

#include <deque>
#include <functional>
#include <map>

#include "foundation/irrlicht.h"

/// Notices changes of the screen size, and says when it is time to rebuild what depends on it: once the size
/// has stayed the same for a second and nobody holds the lock.
class ScreenWatch {
public:
    explicit ScreenWatch(irr::core::dimension2du size) : size_(size) {}

    /// The numbers are those that Context::yieldAndUpdate() returns.
    enum State { Unchanged = 0, Rebuild = 1, ChangePending = 2 };

    /// Tell it the size once a frame. `Rebuild` comes once for each settled change.
    State update(irr::core::dimension2du size, double nowSecs);

    void grabLock() { ++locks_; }
    void dropLock() { --locks_; }
    bool isLocked() const { return locks_ != 0; }

    /// Returns an id for removeCallback(); those given back are used again, the oldest first.
    int addCallback(std::function<void()> callback);
    void removeCallback(int id);
    /// By ascending ids.
    void callCallbacks() const;

private:
    irr::core::dimension2du size_;
    double changeTimeSecs_ = 0;
    bool changePending_ = false;
    int locks_ = 0;

    std::map<int, std::function<void()>> callbacks_;
    int nextId_ = 0;
    std::deque<int> freeIds_;
};
