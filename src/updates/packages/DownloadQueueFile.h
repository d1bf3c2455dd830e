#pragma once

#include <string>
#include <vector>

#include "updates/packages/PackageFetch.h"

/// The packages that the user has asked for and hasn't got yet, kept for the next start.
class DownloadQueueFile {
public:
    explicit DownloadQueueFile(std::string path) : path_(std::move(path)), ini_(path_) {}

    /// Without their folders.
    std::vector<Download> read() const;
    void add(const Download& download);
    void remove(const std::string& id);

    /// Nobody wants the package any more, but the disk with what has been fetched of it isn't there.
    void giveUp(const std::string& id);
    std::vector<Package> readGivenUp() const;

private:
    std::vector<Download> read(bool areGivenUp) const;
    void save() const;

    std::string path_;
    IniFile ini_;  // a section for each id
};
