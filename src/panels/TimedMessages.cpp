#include "panels/TimedMessages.h"

#include <algorithm>
#include <string_view>
#include <utility>

static std::wstring_view getHeading(std::wstring_view text) { return text.substr(0, text.find(L":\n")); }

void TimedMessages::set(const void* owner, std::wstring text, MESSAGECOLOR level, int timeoutMs,
                        std::uint64_t nowMs) {
    if (isDismissed(owner, text, nowMs)) return;
    MessageContent message{std::move(text), level, nowMs, timeoutMs};
    if (const auto found = messages_.find(owner); found != messages_.end())
        message.isRepeated = isRepetition(found->second, message.text, nowMs);
    messages_[owner] = std::move(message);
}

void TimedMessages::remove(const void* owner) {
    messages_.erase(owner);
    dismissed_.erase(owner);
}

void TimedMessages::dismiss() {
    if (!accepting_) return;
    messages_.merge(dismissed_);
    dismissed_ = std::exchange(messages_, {});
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
        if (!accepting_ && !message.isRepeated)
            message.unseenMs += std::min(elapsedMs, nowMs - message.toldMs);
    std::erase_if(messages_, [nowMs](const auto& entry) {
        const MessageContent& message = entry.second;
        return message.timeoutMs >= 0 &&
               nowMs > message.toldMs + message.unseenMs + static_cast<std::uint64_t>(message.timeoutMs);
    });
}

const std::wstring& TimedMessages::getText() {
    text_.clear();
    if (!accepting_) return text_;
    for (const auto& [owner, message] : messages_) {
        if (owner != messages_.begin()->first) text_ += L'\n';
        text_ += message.text;
    }
    return text_;
}

irr::video::SColor TimedMessages::getColor() const {
    int highest = GREEN;
    for (const auto& [owner, message] : messages_) highest = std::max<int>(highest, message.level);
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
