#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>

#include "updates/packages/PackageFetch.h"

/// Fetches packages one after the other. All operations are for the main thread, and none waits for a
/// transfer.
class DownloadThread {
public:
    /// Ends within a second. What has been fetched stays for the next attempt.
    ~DownloadThread() { stop(); }

    void add(Download download);
    /// The download comes back as cancelled, and what has been fetched is deleted.
    void cancel(const std::string& id);
    /// False once it is cancelled or claimed.
    bool canCancel(const std::string& id) const;
    /// From add() until takeFinished().
    bool has(const std::string& id) const;
    bool isIdle() const;

    struct Progress {
        std::string id, name;
        std::uint64_t presentBytes = 0, totalBytes = 0;
        std::uint64_t arrivedBytes = 0;  // ever, of all packages
        std::size_t waitingCount = 0;    // behind this one
    };
    /// Nothing while no package waits or is being fetched.
    std::optional<Progress> getProgress() const;

    /// The first that has ended. From now on it can't be cancelled.
    std::optional<Download> claimFinished();
    std::optional<Download> takeFinished();

private:
    void stop();
    void work(const std::stop_token& end);
    Download::Outcome fetch(Download& download);

    std::atomic<bool> abort_ = false;  // of the first in the queue

    mutable std::mutex mutex_;
    std::condition_variable_any hasWork_;
    std::deque<Download> queue_;  // the first is being fetched
    std::deque<Download> finished_;
    bool isFirstClaimed_ = false;  // of those
    std::uint64_t presentBytes_ = 0, totalBytes_ = 0, arrivedBytes_ = 0;

    std::jthread thread_;  // from the first download on
};
