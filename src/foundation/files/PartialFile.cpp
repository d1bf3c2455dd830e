#include "foundation/files/PartialFile.h"

#include <algorithm>

PartialFile::PartialFile(const std::string& path, std::uint32_t windowSize, std::uint64_t refillThreshold)
    : file_(path, std::ios::binary | std::ios::ate), refillThreshold_(refillThreshold), window_(windowSize) {
    if (!file_) return;
    fileSize_ = static_cast<std::uint64_t>(file_.tellg());
    file_.seekg(0);
    update();
}

void PartialFile::update() {
    const std::span<const std::uint8_t> unread = getUnread();
    const std::uint64_t left = fileSize_ - filePosition_;
    if (!good() || left == 0 || unread.size() > refillThreshold_) return;

    std::copy(unread.begin(), unread.end(), window_.begin());
    bufferedBytes_ = unread.size();
    readPosition_ = 0;
    const std::uint64_t wanted = std::min<std::uint64_t>(window_.size() - bufferedBytes_, left);
    file_.read(reinterpret_cast<char*>(window_.data() + bufferedBytes_),
               static_cast<std::streamsize>(wanted));
    const auto delivered = static_cast<std::size_t>(file_.gcount());
    bufferedBytes_ += delivered;
    filePosition_ += delivered;
}

std::span<const std::uint8_t> PartialFile::getUnread() const {
    return std::span(window_).subspan(readPosition_, bufferedBytes_ - readPosition_);
}

void PartialFile::skip(std::size_t count) {
    readPosition_ += std::min(count, bufferedBytes_ - readPosition_);
}
