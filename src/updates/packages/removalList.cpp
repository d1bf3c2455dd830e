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

bool removeAtNextStart(const DataLocations& locations, const std::vector<std::string>& paths) {
    std::string list = readRemovalList(locations);
    for (const std::string& path : paths) list += path + "\n";
    return replaceFile(locations.getAbsolutePath(removalListFile), list);
}

std::vector<std::string> findRemovals(const DataLocations& locations, const std::string& prefix) {
    std::vector<std::string> paths = parseSeparatedString(readRemovalList(locations), '\n');
    std::erase_if(paths, [&prefix](const std::string& path) { return !path.starts_with(prefix); });
    return paths;
}
