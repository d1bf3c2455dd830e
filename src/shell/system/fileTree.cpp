#include "shell/system/fileTree.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "foundation/text/LanguageManager.h"
#include "gui/guiUtilities.h"

namespace fs = std::filesystem;

namespace {

struct FolderId {
    dev_t device;
    ino_t number;
    bool operator==(const FolderId&) const = default;
};

/// `walked` are the folder's ancestors as the walk came by them.
bool visit(IFileOperator& visitor, const std::string& directory, std::vector<FolderId>& walked) {
    struct stat about;
    if (stat(directory.c_str(), &about) != 0) return false;
    const FolderId id{about.st_dev, about.st_ino};
    if (std::ranges::find(walked, id) != walked.end()) return true;

    walked.push_back(id);
    std::error_code error;
    bool complete = true;
    for (fs::directory_iterator entry(directory, error); !error && entry != fs::directory_iterator();
         entry.increment(error)) {
        const std::string path = entry->path(), name = entry->path().filename();
        const bool known = stat(path.c_str(), &about) == 0;  // false for a link to nothing
        const bool isDirectory = known && S_ISDIR(about.st_mode);
        visitor.OnFileRead(path, name, known ? static_cast<std::uint64_t>(about.st_size) : 0, isDirectory);
        if (!isDirectory) continue;
        visitor.OnDirChange(name);
        complete &= visit(visitor, path, walked);
        visitor.OnDirChange("..");
    }
    walked.pop_back();
    return complete && !error;
}

class FileSizeCounter : public IFileOperator {
public:
    void OnFileRead(const std::string&, const std::string&, std::uint64_t size, bool) override {
        bytes += size;
        ++entries;
    }

    std::uint64_t bytes = 0, entries = 0;
};

/// Notes what is to be done. Nothing is created during the walk, which might come by it.
class FileCopier : public IFileOperator {
public:
    explicit FileCopier(const std::string& target) : folder_(target) {
        std::printf("initpath: %s\n", folder_.c_str());
    }

    void OnFileRead(const std::string& path, const std::string& name, std::uint64_t,
                    bool isDirectory) override {
        (isDirectory ? folders : files).emplace_back(path, folder_ / name);
        if (!isDirectory) std::printf("toCopy: %s -> %s\n", path.c_str(), files.back().second.c_str());
    }
    void OnDirChange(const std::string& name) override {
        folder_ = name == ".." ? folder_.parent_path() : folder_ / name;
        std::printf(name == ".." ? "prev path: %s\n" : "makepath: %s\n", folder_.c_str());
    }

    std::vector<std::pair<std::string, std::string>> files, folders;  // source and target

private:
    fs::path folder_;
};

/// Adds up the bytes. Returns what failed, for the user.
std::string copyFile(const std::string& source, const std::string& target, std::uint64_t& bytes) {
    std::error_code error;
    if (!fs::is_regular_file(source, error) || fs::equivalent(source, target, error))
        return "This can't be copied:\n" + source;
    std::ifstream in(source, std::ios::binary);
    const std::string unwritable = "This file can't be written:\n" + target;
    std::ofstream out(target, std::ios::binary);
    if (!out) return unwritable;
    std::vector<char> block(1 << 18);
    errno = 0;
    while (in && out) {
        in.read(block.data(), static_cast<std::streamsize>(block.size()));
        out.write(block.data(), in.gcount());
        bytes += static_cast<std::uint64_t>(in.gcount());
    }
    out.close();
    const bool isFull = errno == ENOSPC || errno == EDQUOT;
    if (out && in.eof() && !in.bad()) {
        fs::last_write_time(target, fs::last_write_time(source, error), error);
        return {};
    }
    std::remove(target.c_str());
    if (out) return "This file can't be read:\n" + source;
    return isFull ? "The disk is full." : unwritable;
}

/// Does what the copier has noted for this folder. Returns what failed, for the user.
std::string copyAll(irr::IrrlichtDevice& device, const FileCopier& noted, const std::string& target) {
    for (const auto& [from, to] : noted.folders)
        if (!makePath(to)) return "This folder can't be created:\n" + to;

    static const ConstantLanguagePhrases defaultPhrases{{L"FileTree::COPYING", L"Copying files: %s%%"}};
    std::vector<std::uint64_t> sizes(noted.files.size());
    long shown = 1;
    for (std::size_t i = 0; i < noted.files.size(); ++i) {
        const long percent =
            std::lround(100.0 * static_cast<double>(i) / static_cast<double>(noted.files.size()));
        if (percent > shown) {
            showState(device, translate(L"FileTree::COPYING", defaultPhrases, {std::to_wstring(percent)}));
            shown = percent;
        }
        const std::string failure = copyFile(noted.files[i].first, noted.files[i].second, sizes[i]);
        if (!failure.empty()) return failure;
    }
    if (!flushDisk(target)) return "The disk can't be written.";
    // Others may write to that disk, too.
    for (std::size_t i = 0; i < noted.files.size(); ++i) {
        std::error_code error;
        const std::string& copy = noted.files[i].second;
        if (fs::file_size(copy, error) != sizes[i]) return "This copy is gone or cut short:\n" + copy;
    }
    return {};
}

bool isEqual(const std::string& one, const std::string& other) {
    std::error_code error;
    if (fs::file_size(one, error) != fs::file_size(other, error) || error) return false;
    std::ifstream a(one, std::ios::binary), b(other, std::ios::binary);
    std::vector<char> blockOfA(1 << 16), blockOfB = blockOfA;
    do {
        a.read(blockOfA.data(), std::ssize(blockOfA));
        b.read(blockOfB.data(), std::ssize(blockOfB));
        if (a.gcount() != b.gcount() ||
            !std::equal(blockOfA.begin(), blockOfA.begin() + a.gcount(), blockOfB.begin()))
            return false;
    } while (a && b);
    return a.eof() && b.eof();
}

bool isInside(const std::string& path, const std::string& folder) {
    std::error_code error;
    const fs::path relative = fs::canonical(path, error).lexically_relative(fs::canonical(folder, error));
    return !relative.empty() && *relative.begin() != "..";
}

}  // namespace

bool visitFiles(IFileOperator& visitor, const std::string& directory) {
    std::vector<FolderId> walked;
    return visit(visitor, directory, walked);
}

std::vector<std::string> listEntries(const std::string& directory, std::error_code& error) {
    std::vector<std::string> paths;
    for (fs::directory_iterator entry(directory, error), end; !error && entry != end; entry.increment(error))
        paths.push_back(entry->path());
    return paths;
}

std::vector<std::string> listFiles(const std::string& directory, std::error_code& error) {
    std::vector<std::string> files;
    for (fs::recursive_directory_iterator entry(directory, error), end; !error && entry != end;
         entry.increment(error)) {
        if (!entry->is_directory(error)) files.push_back(entry->path().string().substr(directory.size()));
        if (error) break;
    }
    return files;
}

bool isCopyOf(const std::string& copy, const std::string& file) {
    constexpr auto coarsestStep = std::chrono::seconds(2);  // of the times that a disk keeps
    std::error_code error, missing;
    return fs::file_size(copy, missing) == fs::file_size(file, error) && !missing && !error &&
           std::chrono::abs(fs::last_write_time(copy, missing) - fs::last_write_time(file, error)) <
               coarsestStep &&
           !missing && !error;
}

std::string findNameFor(const std::string& file, const std::string& path) {
    const fs::path wanted = path;
    std::string name = path;
    std::error_code error;
    for (int i = 2; fs::exists(name, error) && !isEqual(file, name); ++i)
        name = wanted.parent_path() /
               (wanted.stem().string() + "-" + std::to_string(i) + wanted.extension().string());
    return name;
}

std::uint64_t countFileSize(const std::string& directory, std::uint64_t& bytes) {
    FileSizeCounter counter;
    visitFiles(counter, directory);
    bytes = counter.bytes;
    return counter.entries;
}

std::uint64_t getFileSystemBlockSize(const std::string& path) {
    struct stat about;
    constexpr std::uint64_t usual = 4096;
    return stat(path.c_str(), &about) == 0 ? static_cast<std::uint64_t>(about.st_blksize) : usual;
}

/// "/disk/.Aurilon/" and "/disk/.Aurilon/Terrain", but nothing below.
static bool isPartOfPlace(std::string_view folder) {
    if (folder.ends_with('/')) folder.remove_suffix(1);
    return folder.ends_with("/.Aurilon") || folder.substr(0, folder.rfind('/')).ends_with("/.Aurilon");
}

bool makePath(const std::string& path) {
    constexpr std::size_t root = 3;  // as long as "C:/", which nobody can create
    for (std::size_t length = root + 1; length <= path.size(); ++length) {
        const std::string_view folder = std::string_view(path).substr(0, length);
        const bool isEnd = folder.ends_with('/') || length == path.size();
        if (isEnd && !isPartOfPlace(folder)) mkdir(std::string(folder).c_str(), 0770);
    }
    std::error_code error;
    return fs::is_directory(path, error);
}

bool flushDisk(const std::string& folder) {
    const int file = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (file < 0) return false;
    // A disk that has just been pulled out answers only the second one truly. Some can't do that for a
    // folder.
    const bool flushed = syncfs(file) == 0 && (fsync(file) == 0 || errno == EINVAL);
    close(file);
    return flushed;
}

CopiedFiles copyFiles(irr::IrrlichtDevice& device, const std::string& source, const std::string& target) {
    if (!makePath(target) || isInside(target, source)) return {{}, "This folder can't take them:\n" + target};
    FileCopier copier(target);
    if (!visitFiles(copier, source)) return {{}, "This folder can't be read:\n" + source};
    const std::string failure = copyAll(device, copier, target);
    return {std::move(copier.files), failure};
}
