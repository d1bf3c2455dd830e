/*
 * Turns the sizes reported each frame into one Rebuild per settled change, and keeps callbacks
 * under ids that can be used again. Each new size restarts the wait: changes at 10.0 and 10.6
 * seconds give Rebuild only after 11.6. A lock delays it but doesn't lose it.
 */
#include "shell/ScreenWatch.h"

#include <utility>

#include "foundation/files/Logger.h"

ScreenWatch::State ScreenWatch::update(irr::core::dimension2du size, double nowSecs) {
    constexpr double settlingSecs = 1;
    if (size != size_) {
        writeLog("screen change detected\n");
        size_ = size;
        changePending_ = true;
        changeTimeSecs_ = nowSecs;
    }
    if (!changePending_) return Unchanged;
    if (isLocked() || nowSecs - changeTimeSecs_ <= settlingSecs) return ChangePending;
    changePending_ = false;
    return Rebuild;
}

int ScreenWatch::addCallback(std::function<void()> callback) {
    int id = nextId_;
    if (freeIds_.empty()) {
        ++nextId_;
    } else {
        id = freeIds_.front();
        freeIds_.pop_front();
    }
    callbacks_[id] = std::move(callback);
    return id;
}

void ScreenWatch::removeCallback(int id) {
    // An unknown id is not put into freeIds_, so no id can be handed out twice.
    if (callbacks_.erase(id)) freeIds_.push_back(id);
}

void ScreenWatch::callCallbacks() const {
    for (auto next = callbacks_.begin(); next != callbacks_.end();) {
        const auto [id, callback] = *next;  // a copy, since it may remove itself
        callback();
        // Looks up the next id afresh, because the callback may have erased entries. One added
        // meanwhile under a higher id still gets its turn.
        next = callbacks_.upper_bound(id);
    }
}
