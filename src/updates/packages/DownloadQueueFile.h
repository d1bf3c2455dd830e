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

private:
    void save() const;

    const std::string path_;
    IniFile ini_;  // a section for each id
};
