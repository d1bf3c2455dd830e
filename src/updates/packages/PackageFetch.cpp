#include "updates/packages/PackageFetch.h"

#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "foundation/files/disk.h"
#include "foundation/files/sha2.h"
#include "foundation/text/strings.h"
#include "shell/system/fileTree.h"
#include "terrain/terrainFolder.h"

Download::Outcome PackageFetch::run() {
    using enum Download::Outcome;
    const auto list = mirror_.readList(download_.package.id + "/files.json", abort_);
    if (!list) return Unreachable;
    auto files = parseFileList(*list, download_.package.kind);
    if (!files) return BadFileList;
    if (files->empty()) return Empty;
    download_.files = std::move(*files);
    if (!makePath(download_.folder) || !hasRoom()) return NoRoom;

    for (const PackageFile& file : download_.files) totalBytes_ += file.bytes;
    for (const PackageFile& file : download_.files) {
        if (const Download::Outcome outcome = fetch(file); outcome != Complete) return outcome;
        finishedBytes_ += file.bytes;
    }
    return Complete;
}

std::uint64_t PackageFetch::getSizeOnDisk(const PackageFile& file) const {
    std::error_code error;
    const std::uint64_t size = std::filesystem::file_size(download_.folder + file.name, error);
    return error || size > file.bytes ? 0 : size;
}

/// Also for what the next start computes of this package, and of others that wait for it.
bool PackageFetch::hasRoom() const {
    const double computedShare =
        download_.package.kind == Package::Kind::Terrain ? levelShare + summitShare : 1 / 3.;
    std::uint64_t missing = 0, waiting = 0;
    for (const PackageFile& file : download_.files) missing += file.bytes - getSizeOnDisk(file);
    countFileSize(stripFile(download_.folder.substr(0, download_.folder.size() - 1)), waiting);
    const double computed = computedShare * static_cast<double>(missing + waiting);
    return missing == 0 || hasRoomFor(missing + static_cast<std::uint64_t>(computed), download_.folder);
}

/// What was there may be of an older version, so a resumed file that turns out wrong gets a second chance.
Download::Outcome PackageFetch::fetch(const PackageFile& file) {
    using enum Download::Outcome;
    const std::string path = download_.folder + file.name;
    for (std::uint64_t from = getSizeOnDisk(file);; from = 0) {
        const Download::Outcome outcome = append(file, from);
        if (outcome != Complete && outcome != Damaged) return outcome;
        const std::string digest = outcome == Complete ? sha512OfFile(path, abort_) : "";
        if (abort_) return Cancelled;
        if (!digest.empty() && digest == file.sha512) return Complete;
        std::remove(path.c_str());
        if (from == 0) return Damaged;
    }
}

Download::Outcome PackageFetch::append(const PackageFile& file, std::uint64_t from) {
    using enum Download::Outcome;
    std::FILE* const target = std::fopen((download_.folder + file.name).c_str(), from > 0 ? "abe" : "wbe");
    if (!target) return NoRoom;
    std::uint64_t size = from;
    bool isFull = false;  // by now, as with a flight that is being recorded
    const auto take = [&](std::string_view piece) {
        size += piece.size();
        isFull = !hasRoomFor(piece.size(), download_.folder);
        if (size > file.bytes || isFull) return false;
        progress_(finishedBytes_ + size, totalBytes_, piece.size());
        return std::fwrite(piece.data(), 1, piece.size(), target) == piece.size();
    };
    progress_(finishedBytes_ + from, totalBytes_, 0);
    const Mirror::Outcome read =
        from == file.bytes ? Mirror::Outcome::Complete
                           : mirror_.read(download_.package.id + "/" + file.name, from, take, abort_);
    const bool isStored = !std::ferror(target) && std::fflush(target) == 0 && fsync(fileno(target)) == 0;
    if (std::fclose(target) != 0 || !isStored || isFull) return NoRoom;
    if (size > file.bytes || read == Mirror::Outcome::CannotResume) return Damaged;
    if (read == Mirror::Outcome::Failed) return Unreachable;
    return size == file.bytes ? Complete : Damaged;
}
