#include "shell/system/removalList.h"

#include <cstdio>

#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/strings.h"
#include "shell/system/DataLocations.h"

static std::string getRemovalList(const DataLocations& locations) {
    return locations.getAppHome() + "data/remList.txt";
}

static std::string readRemovalList(const DataLocations& locations) {
    constexpr std::size_t longest = 1 << 20;
    return readFile(getRemovalList(locations), longest).value_or("");
}

bool removeAtNextStart(const DataLocations& locations, const std::string& path) {
    return replaceFile(getRemovalList(locations), readRemovalList(locations) + path + "\n");
}

void removeListedFiles(const DataLocations& locations) {
    for (const std::string& path : parseSeparatedString(readRemovalList(locations), '\n'))
        if (locations.isOwnSetting(path)) std::remove(path.c_str());
    std::remove(getRemovalList(locations).c_str());
}
