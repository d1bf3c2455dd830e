#include "updates/packages/DownloadQueueFile.h"

#include <cstdio>

#include "foundation/files/Logger.h"
#include "foundation/text/strings.h"
#include "shell/system/fileTree.h"

std::vector<Download> DownloadQueueFile::read(bool areGivenUp) const {
    std::vector<Download> downloads;
    for (const auto& [id, keys] : ini_.getSections()) {
        const auto package = Package::fromKeys(keys);
        if (!package || package->id != id || ini_.isAvailable(id, "givenUp") != areGivenUp) continue;
        Download& download = downloads.emplace_back(Download{*package, {}, {}});
        for (const std::string& address : parseSeparatedString(ini_.get(id, "mirrors"), '\n'))
            download.mirrors.emplace_back(address);
    }
    return downloads;
}

std::vector<Download> DownloadQueueFile::read() const { return read(false); }

std::vector<Package> DownloadQueueFile::readGivenUp() const {
    std::vector<Package> packages;
    for (const Download& download : read(true)) packages.push_back(download.package);
    return packages;
}

void DownloadQueueFile::giveUp(const std::string& id) {
    ini_.set(id, "givenUp", "1");
    save();
}

void DownloadQueueFile::add(const Download& download) {
    std::string addresses;
    for (const Mirror& mirror : download.mirrors) addresses += mirror.getAddress() + "\n";
    ini_.setSection(download.package.id, download.package.toKeys());
    ini_.set(download.package.id, "mirrors", addresses);
    save();
}

void DownloadQueueFile::remove(const std::string& id) {
    ini_.removeSection(id);
    if (ini_.save(path_)) return;
    std::remove(path_.c_str());  // a full disk takes the new list only in place of the old one
    save();
}

/// Without the file a download still runs; it only won't go on by itself after a restart.
void DownloadQueueFile::save() const {
    if (!makePath(stripFile(path_)) || !ini_.save(path_)) writeLog("Can't write " + path_ + "\n");
}
