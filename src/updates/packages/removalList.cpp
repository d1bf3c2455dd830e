/*
 * Keeps a text file with one path a line, naming what is to be deleted at the next start. Each
 * change reads the whole list and replaces the file with the new one; a list that can't be read
 * counts as empty.
 */
#include "updates/packages/removalList.h"

#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/strings.h"
#include "shell/system/DataLocations.h"

static constexpr char removalListFile[] = "data/remList.txt";

static std::string readRemovalList(const DataLocations& locations) {
    constexpr std::size_t longest = 256 << 20;
    return readFile(locations.getAbsolutePath(removalListFile), longest).value_or("");
}

static bool writeRemovalList(const DataLocations& locations, std::string list,
                             const std::vector<std::string>& more) {
    // Every path is written with its line end, so new ones can be appended directly to the text
    // read before.
    for (const std::string& path : more) list += path + "\n";
    return replaceFile(locations.getAbsolutePath(removalListFile), list);
}

bool removeAtNextStart(const DataLocations& locations, const std::vector<std::string>& paths) {
    return writeRemovalList(locations, readRemovalList(locations), paths);
}

std::vector<std::string> findRemovals(const DataLocations& locations, const std::string& prefix) {
    std::vector<std::string> paths = parseSeparatedString(readRemovalList(locations), '\n');
    std::erase_if(paths, [&prefix](const std::string& path) { return !path.starts_with(prefix); });
    return paths;
}

bool cancelRemovals(const DataLocations& locations, const std::string& prefix) {
    std::vector<std::string> paths = findRemovals(locations, "");
    // The prefix is compared as plain text: "/a/b" also cancels "/a/bc", so a folder needs its
    // closing slash.
    std::erase_if(paths, [&prefix](const std::string& path) { return path.starts_with(prefix); });
    return writeRemovalList(locations, "", paths);
}
