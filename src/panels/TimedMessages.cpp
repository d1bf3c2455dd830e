#include "panels/TimedMessages.h"

#include <algorithm>
#include <utility>

void TimedMessages::setAccepting(bool accepting) {
    accepting_ = accepting;
    if (!accepting) return;
    for (auto& [owner, message] : messages_) message.isUnseen = false;
}

void TimedMessages::hideAll() {
    for (auto& [owner, message] : messages_) message.isUnseen = true;
}

void TimedMessages::set(const void* owner, std::wstring text, MESSAGECOLOR level, int timeoutMs,
                        std::uint64_t nowMs) {
    if (isDismissed(owner, text, nowMs)) return;
    MessageContent message{std::move(text), level, nowMs, timeoutMs, !accepting_};
    if (const auto found = messages_.find(owner); found != messages_.end()) {
        const MessageContent& earlier = found->second;
        const bool isSame = earlier.text == message.text && earlier.level == level;
        message.isRepeated = isSame && isRepetition(earlier, nowMs);
        if (isSame) message.isUnseen = earlier.isUnseen;
    }
    messages_[owner] = std::move(message);
}

void TimedMessages::remove(const void* owner) {
    messages_.erase(owner);
    dismissed_.erase(owner);
}

void TimedMessages::dismiss() {
    for (auto message = messages_.begin(); message != messages_.end();) {
        const auto read = message++;
        if (read->second.isUnseen) continue;
        dismissed_.erase(read->first);
        dismissed_.insert(messages_.extract(read));
    }
}

bool TimedMessages::isRepetition(const MessageContent& earlier, std::uint64_t nowMs) {
    constexpr std::uint64_t longestPauseMs = 1000;
    return nowMs - earlier.toldMs <= longestPauseMs;
}

bool TimedMessages::isDismissed(const void* owner, const std::wstring& text, std::uint64_t nowMs) {
    const auto found = dismissed_.find(owner);
    if (found == dismissed_.end()) return false;
    MessageContent& message = found->second;
    if (message.text == text && isRepetition(message, nowMs)) {
        message.toldMs = nowMs;
        return true;
    }
    dismissed_.erase(found);
    return false;
}

void TimedMessages::removeExpired(std::uint64_t nowMs) {
    const std::uint64_t elapsedMs = nowMs - std::exchange(frameMs_, nowMs);
    for (auto& [owner, message] : messages_)
        if (message.isUnseen && !message.isRepeated)
            message.unseenMs += std::min(elapsedMs, nowMs - message.toldMs);
    std::erase_if(messages_, [nowMs](const auto& entry) {
        const MessageContent& message = entry.second;
        return message.timeoutMs >= 0 &&
               nowMs > message.toldMs + message.unseenMs + static_cast<std::uint64_t>(message.timeoutMs);
    });
}

const std::wstring& TimedMessages::getText() {
    text_.clear();
    bool isFirst = true;
    for (const auto& [owner, message] : messages_) {
        if (message.isUnseen) continue;
        if (!std::exchange(isFirst, false)) text_ += L'\n';
        text_ += message.text;
    }
    return text_;
}

irr::video::SColor TimedMessages::getColor() const {
    int highest = GREEN;
    for (const auto& [owner, message] : messages_)
        if (!message.isUnseen) highest = std::max<int>(highest, message.level);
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
