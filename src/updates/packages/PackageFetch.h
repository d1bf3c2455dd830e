#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "updates/packages/Mirror.h"
#include "updates/packages/Package.h"

/// A package to fetch, and what has become of it.
struct Download {
    enum class Outcome { Waiting, Complete, Cancelled, Unreachable, NoRoom, Empty, BadFileList, Damaged };

    Package package;
    std::vector<Mirror> mirrors;  // tried in this order
    std::string folder;           // takes the files; what an earlier attempt has left there is used
    Outcome outcome = Outcome::Waiting;
    std::vector<PackageFile> files = {};  // once complete: all are on the disk and have their digests
};

/// Fetches the files of one package from one mirror. Waits, so it is for a worker thread.
class PackageFetch {
public:
    /// Told the bytes that are there and those of the whole package, and how many have just arrived.
    using Progress = std::function<void(std::uint64_t present, std::uint64_t total, std::uint64_t arrived)>;

    PackageFetch(Download& download, const Mirror& mirror, Progress progress, const std::atomic<bool>& abort)
        : download_(download), mirror_(mirror), progress_(std::move(progress)), abort_(abort) {}

    [[nodiscard]] Download::Outcome run();

private:
    std::uint64_t getSizeOnDisk(const PackageFile& file) const;
    bool hasRoom() const;
    Download::Outcome fetch(const PackageFile& file);
    Download::Outcome append(const PackageFile& file, std::uint64_t from);

    Download& download_;
    const Mirror& mirror_;
    const Progress progress_;
    const std::atomic<bool>& abort_;
    std::uint64_t finishedBytes_ = 0, totalBytes_ = 0;
};
