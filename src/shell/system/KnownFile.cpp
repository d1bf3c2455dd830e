#include "shell/system/KnownFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <random>

#include "foundation/text/strings.h"
#include "shell/system/DataLocations.h"

namespace fs = std::filesystem;

static constexpr char markPrefix[] = "pending-";

/// So that the name outlives a disk that is pulled out.
static bool flush(int file) { return file >= 0 && fsync(file) == 0 && close(file) == 0; }

KnownFile KnownFile::describe(const std::string& path, const std::string& place, const std::string& mark) {
    struct stat about {};
    const bool isFile = stat(path.c_str(), &about) == 0 && S_ISREG(about.st_mode);
    return isFile ? KnownFile{place, mark, static_cast<std::uint64_t>(about.st_size), about.st_mtime}
                  : KnownFile{place, mark};
}

std::string KnownFile::toLine() const {
    if (mark.empty()) return path;
    return path + "\t" + stripDir(mark) + "\t" + std::to_string(size) + "\t" + std::to_string(changeTime);
}

KnownFile KnownFile::fromLine(const std::string& line) {
    const std::size_t place = line.find("\t" + std::string(markPrefix));
    KnownFile file{line.substr(0, place)};
    const std::vector<std::string> rest =
        parseSeparatedString(place == line.npos ? "" : line.substr(place + 1), '\t');
    if (rest.size() != 3 || rest[0].find('/') != rest[0].npos) return file;
    file.mark = getDataFolder(file.path) + rest[0];
    file.size = convertStringTo<unsigned long>(rest[1]);
    file.changeTime = convertStringTo<long>(rest[2]);
    return file;
}

std::string getDataFolder(const std::string& path) {
    constexpr std::string_view name = "/.Aurilon/";
    const std::size_t place = path.rfind(name);
    return place == path.npos ? "" : path.substr(0, place + name.size());
}

std::int64_t getBirth(const std::string& folder) {
    struct statx about {};
    if (statx(AT_FDCWD, folder.c_str(), 0, STATX_BTIME, &about) != 0 || !(about.stx_mask & STATX_BTIME))
        return 0;
    return about.stx_btime.tv_sec * 1'000'000'000 + about.stx_btime.tv_nsec;
}

std::optional<std::vector<KnownFile>> rememberFiles(const std::vector<std::string>& paths) {
    std::map<std::string, std::string> marks{{"", ""}};  // by data folder
    std::vector<KnownFile> files;
    std::error_code error;
    for (const std::string& path : paths) {
        const std::string folder = getDataFolder(path);
        if (!folder.empty() && !fs::exists(path, error)) continue;
        if (!marks.contains(folder) && (marks[folder] = leaveMark(folder)).empty()) {
            for (const auto& [other, mark] : marks) removeMark(mark);
            return std::nullopt;
        }
        files.push_back(KnownFile::describe(path, path, marks[folder]));
    }
    return files;
}

/// Disks for small devices keep only every other second.
static bool isUnchanged(const KnownFile& known) {
    const bool isProcessLog = known.path.ends_with("/Logs/log.txt");  // which goes on growing
    const KnownFile now = KnownFile::describe(known.path, known.path, known.mark);
    return isProcessLog || (now.size == known.size && std::abs(now.changeTime - known.changeTime) <= 2);
}

Owner findOwner(const DataLocations& locations, const KnownFile& file) {
    const std::string folder = getDataFolder(file.path);
    if (folder.empty()) return Owner::Us;
    struct stat disk {
    }, home{};
    if (stat(folder.c_str(), &disk) != 0) return Owner::MissingDisk;
    std::error_code error;
    if (file.mark.empty())  // no other disk can have taken the place of the one that the program is on
        return stat(locations.getAppHome().c_str(), &home) == 0 && disk.st_dev == home.st_dev ? Owner::Us
                                                                                              : Owner::Others;
    const bool isFile = fs::is_regular_file(file.path, error);
    return fs::exists(file.mark, error) && (!isFile || isUnchanged(file)) ? Owner::Us : Owner::Others;
}

std::string makeRandomName() {
    std::random_device random;
    char name[17];
    std::snprintf(name, sizeof(name), "%08x%08x", random(), random());
    return name;
}

std::string leaveMark(const std::string& dataFolder) {
    const std::string mark = dataFolder + markPrefix + makeRandomName();
    const bool isThere = flush(open(mark.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, 0660)) &&
                         flush(open(dataFolder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    return isThere ? mark : "";
}

void removeMark(const std::string& mark) {
    if (mark.empty()) return;
    std::error_code error;
    fs::remove_all(mark + "-copies", error);
    std::remove(mark.c_str());
}
