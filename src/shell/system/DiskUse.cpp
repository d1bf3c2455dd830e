#include "shell/system/DiskUse.h"

#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/strings.h"
#include "shell/system/DataLocations.h"
#include "shell/system/KnownFile.h"

/// Made once. Empty when it can't be kept.
static std::string getProgramId(const std::string& home) {
    const std::string path = home + "data/id.txt";
    constexpr std::size_t longest = 100;
    if (const auto id = readFile(path, longest); id && !id->empty()) return *id;
    const std::string id = makeRandomName();
    return replaceFile(path, id) ? id : "";
}

/// Whether it is the folder for which the list was written, and no copy of it. Some disks keep local times,
/// which differ by whole quarters of an hour.
static bool isListOf(const std::string& folder, const std::string& writtenBirth) {
    constexpr std::int64_t quarter = 900'000'000'000;
    const std::int64_t birth = getBirth(folder), written = convertStringTo<long>(writtenBirth);
    return birth == 0 || written == 0 || (birth - written) % quarter == 0;
}

DiskUse::DiskUse(const DataLocations& locations, const std::string& path) {
    const std::string folder = getDataFolder(path), prefix = folder + "user-";
    ownList_ = prefix + getProgramId(locations.getAppHome()) + ".txt";
    const auto read = [&](const std::string& list) {
        if (!list.starts_with(prefix) || !list.ends_with(".txt")) return;
        constexpr std::size_t longest = 256 << 20;
        const std::vector<std::string> lines =
            parseSeparatedString(readFile(list, longest).value_or(""), '\n');
        if (list == ownList_ && !lines.empty() && !isListOf(folder, lines[0])) return;
        for (const std::string& name : lines)
            if (name.find('/') != name.npos) (list == ownList_ ? ours : others).insert(name);
    };
    runForAllFiles(folder, read, false);
}

bool DiskUse::save() const {
    std::string text = std::to_string(getBirth(getDataFolder(ownList_))) + "\n";
    for (const std::string& name : ours) text += name + "\n";
    return replaceFile(ownList_, text);
}
