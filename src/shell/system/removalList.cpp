#include "shell/system/removalList.h"

#include <cstdio>

#include "foundation/files/files.h"
#include "foundation/text/strings.h"
#include "shell/system/DataLocations.h"

void removeListedFiles(const DataLocations& locations) {
    constexpr std::size_t longest = 1 << 20;
    const std::string list = locations.getAppHome() + "data/remList.txt";
    for (const std::string& path : parseSeparatedString(readFile(list, longest).value_or(""), '\n'))
        if (locations.isOwnSetting(path)) std::remove(path.c_str());
    std::remove(list.c_str());
}
