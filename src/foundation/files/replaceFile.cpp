#include "foundation/files/replaceFile.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <utility>

#include "foundation/files/keptFiles.h"

namespace fs = std::filesystem;

namespace {

class FileDescriptor {
public:
    explicit FileDescriptor(int number) : number_(number) {}
    FileDescriptor(const FileDescriptor&) = delete;
    ~FileDescriptor() { close(); }

    operator int() const { return number_; }
    bool close() { return number_ < 0 || ::close(std::exchange(number_, -1)) == 0; }

private:
    int number_;
};

/// The file that a chain of symbolic links names, which needn't exist; nothing when the chain doesn't end.
std::optional<fs::path> followLinks(fs::path path) {
    constexpr int longestChain = 40;  // as the kernel has it
    for (int i = 0; i < longestChain; ++i) {
        std::error_code notALink;
        const fs::path target = fs::read_symlink(path, notALink);
        if (notALink) return path;
        path = path.parent_path() / target;
    }
    return {};
}

/// Creates a file with a name that nobody uses. The leading dot and the missing extension keep one that a
/// power cut left behind out of every list of files.
int createTemporary(const fs::path& folder, std::string& name) {
    constexpr int mostLeftBehind = 10000;
    for (int i = 0; i < mostLeftBehind; ++i) {
        name = folder / (".saving-" + std::to_string(i));
        const int file = open(name.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
        if (file >= 0 || errno != EEXIST) return file;
    }
    return -1;
}

bool writeAll(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) bytes.remove_prefix(written);
    }
    return true;
}

/// False when the old file may not be written, or is no file but a device or a folder.
bool takeOverPermissions(const fs::path& oldFile, int newFile) {
    struct stat old;
    if (stat(oldFile.c_str(), &old) != 0) return errno == ENOENT;
    if (!S_ISREG(old.st_mode) || access(oldFile.c_str(), W_OK) != 0) return false;
    // Only root may give files away; for everybody else the file becomes their own.
    [[maybe_unused]] const int owner = fchown(newFile, old.st_uid, old.st_gid);
    struct stat created;
    if (fstat(newFile, &created) != 0) return false;
    // On disks that give all files to one user, nobody else may set even what holds already.
    constexpr mode_t permissions = 07777;
    const mode_t wanted = old.st_mode & permissions;
    return (created.st_mode & permissions) == wanted || fchmod(newFile, wanted) == 0;
}

}  // namespace

bool replaceFile(const std::string& path, std::string_view bytes, bool waitForDisk) {
    if (path.find('\0') != path.npos) return false;  // the system would take another path
    const auto target = followLinks(path);
    if (!target) return false;
    const fs::path folderPath = target->has_parent_path() ? target->parent_path() : ".";
    const FileDescriptor folder(open(folderPath.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    if (folder < 0) return false;

    std::string temporary;
    FileDescriptor file(createTemporary(folderPath, temporary));
    if (file < 0) return false;
    if (!takeOverPermissions(*target, file) || !writeAll(file, bytes) || (waitForDisk && fsync(file) != 0) ||
        !file.close() || !makeRoomForNewFile(*target) ||
        std::rename(temporary.c_str(), target->c_str()) != 0) {
        unlink(temporary.c_str());
        return false;
    }
    return !waitForDisk || fsync(folder) == 0 || errno == EINVAL;  // some file systems can't sync a folder
}
