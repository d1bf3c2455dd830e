#include "updates/packages/DownloadThread.h"

#include <algorithm>
#include <filesystem>
#include <ranges>

static auto isDownloadOf(const std::string& id) {
    return [&id](const Download& download) { return download.package.id == id; };
}

void DownloadThread::stop() {
    if (!thread_.joinable()) return;
    thread_.request_stop();
    {
        const std::lock_guard lock(mutex_);
        abort_ = true;
    }
    thread_.join();
}

void DownloadThread::add(Download download) {
    if (!thread_.joinable()) thread_ = std::jthread([this](const std::stop_token& end) { work(end); });
    const std::lock_guard lock(mutex_);
    queue_.push_back(std::move(download));
    hasWork_.notify_one();
}

void DownloadThread::cancel(const std::string& id) {
    const std::lock_guard lock(mutex_);
    for (Download& ended : finished_ | std::views::drop(isFirstClaimed_))
        if (ended.package.id == id) ended.outcome = Download::Outcome::Cancelled;
    const auto download = std::ranges::find_if(queue_, isDownloadOf(id));
    if (download == queue_.end()) return;
    download->outcome = Download::Outcome::Cancelled;
    if (download == queue_.begin()) {
        abort_ = true;
    } else {
        finished_.push_back(std::move(*download));
        queue_.erase(download);
    }
}

bool DownloadThread::canCancel(const std::string& id) const {
    const std::lock_guard lock(mutex_);
    const auto isOpen = [&id](const Download& download) {
        return download.package.id == id && download.outcome != Download::Outcome::Cancelled;
    };
    return std::ranges::any_of(queue_, isOpen) ||
           std::ranges::any_of(finished_ | std::views::drop(isFirstClaimed_), isOpen);
}

bool DownloadThread::has(const std::string& id) const {
    const std::lock_guard lock(mutex_);
    return std::ranges::any_of(queue_, isDownloadOf(id)) || std::ranges::any_of(finished_, isDownloadOf(id));
}

bool DownloadThread::isIdle() const {
    const std::lock_guard lock(mutex_);
    return queue_.empty() && finished_.empty();
}

std::optional<DownloadThread::Progress> DownloadThread::getProgress() const {
    const std::lock_guard lock(mutex_);
    if (queue_.empty()) return std::nullopt;
    const Package& package = queue_.front().package;
    return Progress{package.id, package.name, presentBytes_, totalBytes_, arrivedBytes_, queue_.size() - 1};
}

std::optional<Download> DownloadThread::claimFinished() {
    const std::lock_guard lock(mutex_);
    isFirstClaimed_ = !finished_.empty();
    return isFirstClaimed_ ? std::optional(finished_.front()) : std::nullopt;
}

std::optional<Download> DownloadThread::takeFinished() {
    std::unique_lock lock(mutex_);
    if (finished_.empty()) return std::nullopt;
    Download download = std::move(finished_.front());
    finished_.pop_front();
    isFirstClaimed_ = false;
    lock.unlock();
    std::error_code error;
    if (download.outcome == Download::Outcome::Cancelled) std::filesystem::remove_all(download.folder, error);
    return download;
}

void DownloadThread::work(const std::stop_token& end) {
    std::unique_lock lock(mutex_);
    while (hasWork_.wait(lock, end, [this] { return !queue_.empty(); }) && !end.stop_requested()) {
        Download download = queue_.front();
        abort_ = download.outcome == Download::Outcome::Cancelled;
        lock.unlock();
        download.outcome = fetch(download);
        lock.lock();
        if (abort_) download.outcome = Download::Outcome::Cancelled;
        presentBytes_ = totalBytes_ = 0;
        queue_.pop_front();
        finished_.push_back(std::move(download));
    }
}

/// Of several failures the one of a mirror that has answered tells more.
Download::Outcome DownloadThread::fetch(Download& download) {
    using enum Download::Outcome;
    const auto report = [this](std::uint64_t present, std::uint64_t total, std::uint64_t arrived) {
        const std::lock_guard lock(mutex_);
        presentBytes_ = present;
        totalBytes_ = total;
        arrivedBytes_ += arrived;
    };
    Download::Outcome failure = Unreachable;
    for (const Mirror& mirror : download.mirrors) {
        const Download::Outcome outcome = PackageFetch(download, mirror, report, abort_).run();
        if (outcome == Complete || outcome == NoRoom || abort_) return outcome;
        if (outcome != Unreachable) failure = outcome;
    }
    return failure;
}
