#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "foundation/irrlicht.h"
#include "shell/IScreen.h"

/// What the parts of the system tell the pilot at the moment, one message for each owner. Times are those of
/// getMilliSecs().
class TimedMessages {
public:
    using MESSAGECOLOR = IScreen::MESSAGECOLOR;
    using enum IScreen::MESSAGECOLOR;

    /// While refused, only those are shown that warn. Others are unseen, though each takes the owner's older
    /// one off at once. Afterwards those that are left are shown.
    void setAccepting(bool accepting) { accepting_ = accepting; }
    bool isAccepting() const { return accepting_; }

    /// Replaces the owner's earlier message. The owner is any address of the caller's own. A negative
    /// time-out never comes.
    void set(const void* owner, std::wstring text, MESSAGECOLOR level, int timeoutMs, std::uint64_t nowMs);
    void remove(const void* owner);
    /// The user has read all that are shown and were told until then. What an owner repeats from frame to
    /// frame stays away until it speaks of something else, pauses or is removed. What a message speaks of is
    /// its heading, the text up to a colon at the end of a line, or else all of it.
    void dismiss(std::uint64_t readMs);

    /// Once a frame. The time of an unseen message stands still, unless its owner repeats it from frame to
    /// frame: such a message speaks of the moment.
    void removeExpired(std::uint64_t nowMs);

    /// All texts shown, each on its own line. Warnings that are repeated, as of traffic, come first, then all
    /// else by level, and of equal ones the newest. Good until the next call.
    const std::wstring& getText();
    /// The colour to write them on.
    irr::video::SColor getColor() const;

private:
    struct MessageContent {
        std::wstring text;
        MESSAGECOLOR level;
        std::uint64_t toldMs;
        int timeoutMs;
        std::uint64_t begunMs;  // when it was told first, if repeated since
        bool isRepeated = false;
        std::uint64_t unseenMs = 0;      // don't count for the time-out
        std::uint64_t warnsUntilMs = 0;  // though its level may sink before
    };
    static bool isRepetition(const MessageContent& earlier, const std::wstring& text, std::uint64_t nowMs);
    bool isShown(const MessageContent& message) const {
        return accepting_ || message.level >= YELLOW || frameMs_ < message.warnsUntilMs;
    }

    bool isDismissed(const void* owner, const std::wstring& text, std::uint64_t nowMs);

    bool accepting_ = true;
    std::uint64_t frameMs_ = 0;  // when the last one was
    std::map<const void*, MessageContent> messages_;
    std::map<const void*, MessageContent> dismissed_;  // begun when they were last repeated
    // Kept for their storage
    std::vector<const MessageContent*> shown_;
    std::wstring text_;
};
