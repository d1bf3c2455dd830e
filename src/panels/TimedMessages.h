#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "foundation/irrlicht.h"
#include "shell/IScreen.h"

/// What the parts of the system tell the pilot at the moment, one message for each owner. Times are those of
/// getMilliSecs().
class TimedMessages {
public:
    using MESSAGECOLOR = IScreen::MESSAGECOLOR;
    using enum IScreen::MESSAGECOLOR;

    /// Replaces the owner's earlier message. The owner is any address of the caller's own. A negative
    /// time-out never comes.
    void set(const void* owner, std::wstring text, MESSAGECOLOR level, int timeoutMs, std::uint64_t nowMs);
    void remove(const void* owner);
    void clear() { messages_.clear(); }
    /// The user has read them all. What an owner repeats from frame to frame stays away until it changes or
    /// pauses.
    void dismiss();

    void removeExpired(std::uint64_t nowMs);

    /// All texts, each on its own line, in the order of the owners' addresses. Good until the next call.
    const std::wstring& getText();
    /// The colour to write them on.
    irr::video::SColor getColor() const;

private:
    struct MessageContent {
        std::wstring text;
        MESSAGECOLOR level;
        std::uint64_t startMs;
        int timeoutMs;
    };

    bool isDismissed(const void* owner, const std::wstring& text, std::uint64_t nowMs);

    std::map<const void*, MessageContent> messages_;
    std::map<const void*, MessageContent> dismissed_;  // begun when they were last repeated
    std::wstring text_;                                // kept for its storage
};
