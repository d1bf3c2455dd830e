#include "panels/TimedMessages.h"

#include <algorithm>
#include <functional>
#include <string_view>
#include <tuple>
#include <utility>

static std::wstring_view getHeading(std::wstring_view text) { return text.substr(0, text.find(L":\n")); }

/// Without the empty lines that make it stand out when it is alone.
static std::wstring_view stripEmptyLines(std::wstring_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(L'\n'), text.size()));
    return text.substr(0, text.find_last_not_of(L'\n') + 1);
}

void TimedMessages::set(const void* owner, std::wstring text, MESSAGECOLOR level, int timeoutMs,
                        std::uint64_t nowMs) {
    if (isDismissed(owner, text, nowMs)) return;
    constexpr std::uint64_t stayMs = 10000;  // or one that comes and goes would blink
    MessageContent message{std::move(text), level, nowMs, timeoutMs, nowMs};
    if (const auto found = messages_.find(owner); found != messages_.end()) {
        const MessageContent& earlier = found->second;
        message.isRepeated = isRepetition(earlier, message.text, nowMs);
        if (message.isRepeated) message.begunMs = earlier.begunMs;
        message.warnsUntilMs = earlier.warnsUntilMs;
    }
    if (level >= YELLOW) message.warnsUntilMs = nowMs + stayMs;
    messages_[owner] = std::move(message);
}

void TimedMessages::remove(const void* owner) {
    messages_.erase(owner);
    dismissed_.erase(owner);
}

void TimedMessages::dismiss(std::uint64_t readMs) {
    for (auto next = messages_.begin(); next != messages_.end();) {
        const auto entry = next++;
        if (isShown(entry->second) && entry->second.begunMs <= readMs)
            dismissed_.insert(messages_.extract(entry));
    }
}

bool TimedMessages::isRepetition(const MessageContent& earlier, const std::wstring& text,
                                 std::uint64_t nowMs) {
    constexpr std::uint64_t longestPauseMs = 1000;
    return nowMs - earlier.toldMs <= longestPauseMs && getHeading(earlier.text) == getHeading(text);
}

bool TimedMessages::isDismissed(const void* owner, const std::wstring& text, std::uint64_t nowMs) {
    const auto found = dismissed_.find(owner);
    if (found == dismissed_.end()) return false;
    MessageContent& message = found->second;
    if (isRepetition(message, text, nowMs)) {
        message.toldMs = nowMs;
        return true;
    }
    dismissed_.erase(found);
    return false;
}

void TimedMessages::removeExpired(std::uint64_t nowMs) {
    const std::uint64_t elapsedMs = nowMs - std::exchange(frameMs_, nowMs);
    for (auto& [owner, message] : messages_)
        if (!isShown(message) && !message.isRepeated)
            message.unseenMs += std::min(elapsedMs, nowMs - message.toldMs);
    std::erase_if(messages_, [nowMs](const auto& entry) {
        const MessageContent& message = entry.second;
        return message.timeoutMs >= 0 &&
               nowMs > message.toldMs + message.unseenMs + static_cast<std::uint64_t>(message.timeoutMs);
    });
}

const std::wstring& TimedMessages::getText() {
    const auto getUrgency = [](const MessageContent* message) {
        const bool isDanger = message->isRepeated && message->level >= YELLOW;
        return std::tuple(isDanger, message->level, message->begunMs);
    };
    shown_.clear();
    for (const auto& [owner, message] : messages_)
        if (isShown(message) && !message.text.empty())
            shown_.insert(std::ranges::upper_bound(shown_, getUrgency(&message), std::greater(), getUrgency),
                          &message);
    text_.clear();
    for (const MessageContent* message : shown_) {
        if (!text_.empty()) text_ += L'\n';
        text_ += shown_.size() > 1 ? stripEmptyLines(message->text) : message->text;
    }
    return text_;
}

irr::video::SColor TimedMessages::getColor() const {
    int highest = GREEN;
    for (const auto& [owner, message] : messages_)
        if (isShown(message)) highest = std::max<int>(highest, message.level);
    switch (highest) {
        case GREY:
            return {200, 200, 200, 200};
        case YELLOW:
            return {200, 255, 255, 0};
        case RED:
            return {200, 255, 0, 0};
        default:
            return {128, 0, 255, 0};
    }
}
