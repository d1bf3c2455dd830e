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

    /// While refused, messages are unseen, though each takes the owner's older one off at once. Afterwards
    /// those that are left are shown.
    void setAccepting(bool accepting) { accepting_ = accepting; }
    bool isAccepting() const { return accepting_; }

    /// Replaces the owner's earlier message. The owner is any address of the caller's own. A negative
    /// time-out never comes.
    void set(const void* owner, std::wstring text, MESSAGECOLOR level, int timeoutMs, std::uint64_t nowMs);
    void remove(const void* owner);
    /// The user has read all that are shown. What an owner repeats from frame to frame stays away until it
    /// speaks of something else, pauses or is removed. What a message speaks of is its heading, the text up
    /// to a colon at the end of a line, or else all of it.
    void dismiss();

    /// Once a frame. The time of an unseen message stands still, unless its owner repeats it from frame to
    /// frame: such a message speaks of the moment.
    void removeExpired(std::uint64_t nowMs);

    /// All texts shown, each on its own line, in the order of the owners' addresses. Good until the next
    /// call.
    const std::wstring& getText();
    /// The colour to write them on.
    irr::video::SColor getColor() const;

private:
    struct MessageContent {
        std::wstring text;
        MESSAGECOLOR level;
        std::uint64_t toldMs;
        int timeoutMs;
        bool isRepeated = false;
        std::uint64_t unseenMs = 0;  // don't count for the time-out
    };
    static bool isRepetition(const MessageContent& earlier, const std::wstring& text, std::uint64_t nowMs);

    bool isDismissed(const void* owner, const std::wstring& text, std::uint64_t nowMs);

    bool accepting_ = true;
    std::uint64_t frameMs_ = 0;  // when the last one was
    std::map<const void*, MessageContent> messages_;
    std::map<const void*, MessageContent> dismissed_;  // begun when they were last repeated
    std::wstring text_;                                // kept for its storage
};
