/*
 * Plays a recording by polling: each call of read compares the time since the current record was
 * taken up with the pause between the recorded times, and moves on by at most one record. The
 * whole index is loaded at the start, while the bytes are fetched from the data file as they fall
 * due.
 */
#include "devices/logs/RawPlayer.h"

#include <algorithm>
#include <utility>

#include "foundation/files/ByteReader.h"
#include "foundation/math/angles.h"

RawPlayer::RawPlayer(const std::string& dataFileName, const std::string& indexFileName, SensorClock clock)
    : clock_(std::move(clock)),
      data_(dataFileName, std::ios::binary | std::ios::ate),
      dataSize_(data_.tellg()) {
    std::ifstream index(indexFileName, std::ios::binary);
    // Stops at the first incomplete entry, so a cut-off tail is ignored.
    for (char bytes[12]; index.read(bytes, sizeof bytes);) {
        ByteReader reader(std::string_view(bytes, sizeof bytes));
        index_.push_back({.offset = reader.little<std::uint32_t>(),
                          .timeMs = reader.little<std::uint32_t>(),
                          .length = reader.little<std::int32_t>()});
    }
    makeCurrent(0);
}

std::string_view RawPlayer::read() {
    if (index_.empty()) return {};
    const std::size_t next = (current_ + 1) % index_.size();
    // The first record follows the last one at once, as their times give no pause.
    const int pauseMs = next == 0 ? 0 : TimeDiff(index_[next].timeMs, index_[current_].timeMs);
    if (TimeDiff(clock_.getTicks(), currentSinceMs_) < pauseMs) return {};
    makeCurrent(next);
    return readCurrentIndex();
}

void RawPlayer::setPlayPosition(float position) {
    if (index_.empty()) return;
    const std::size_t last = index_.size() - 1;
    const float share = position > 0 ? std::min(position, 1.f) : 0;
    // Rounds to the nearest: of 5 records, 0.6 gives 0.5 + 4 * 0.6 = 2.9 and so entry 2.
    makeCurrent(std::min(static_cast<std::size_t>(0.5f + static_cast<float>(last) * share), last));
}

void RawPlayer::makeCurrent(std::size_t entry) {
    current_ = entry;
    currentSinceMs_ = clock_.getTicks();
}

std::string_view RawPlayer::readCurrentIndex() {
    const Entry& entry = index_[current_];
    // Without the data file its size is negative, so each entry fails here.
    if (entry.length < 0 || std::int64_t{entry.offset} + entry.length > dataSize_) return {};
    // An earlier failed read would otherwise block tellg and all later reads.
    data_.clear();
    if (data_.tellg() != entry.offset) data_.seekg(entry.offset);
    record_.resize(static_cast<std::size_t>(entry.length));
    if (!data_.read(record_.data(), entry.length)) return {};
    return record_;
}
