#include "charts/backgrounds/bgFile.h"

#include <set>

#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/strings.h"

static IArea::BgType parseType(std::string_view word) {
    return word == "vfr" ? IArea::VFR : word == "ifr" ? IArea::IFR_LOW : IArea::IFR_HIGH;
}

std::string getBgTypeWord(IArea::BgType type) {
    return type == IArea::VFR ? "vfr" : type == IArea::IFR_LOW ? "ifr" : "ifrh";
}

BgFile parseBgFile(const std::string& path) {
    constexpr std::size_t maxSize = 64 << 20;  // all areas of the world take 3 MB
    const std::string text = readFile(path, maxSize).value_or("");
    BgFile file;
    bool flagSeen = false;
    std::string_view rest = text;
    for (std::size_t end; (end = rest.find('\n')) != rest.npos; rest.remove_prefix(end + 1)) {
        const std::string_view line = rest.substr(0, end);
        if (file.name.empty()) {
            file.name = line;
        } else if (file.secondLine.empty()) {
            file.secondLine = line;
        } else if (file.type == IArea::NO_BACKGROUND) {
            file.type = parseType(line);
        } else if (!flagSeen) {
            file.isCommon = convertStringTo<int>(line) != 0;
            flagSeen = true;
        } else if (isPositiveInteger(line)) {
            file.areas.push_back(convertStringTo<int>(line));
        }
    }
    file.last = rest;
    return file;
}

bool writeBgFile(const std::string& path, const std::string& name, IArea::BgType type, bool isCommon,
                 const std::vector<int>& areas) {
    std::string text = name + "\nPlaceholder\n" + getBgTypeWord(type) + (isCommon ? "\n1\n" : "\n0\n");
    for (const int area : areas) text += std::to_string(area) + '\n';
    return replaceFile(path, text + "Placeholder");
}

bool mergeBgFile(const std::string& path, const std::string& name, IArea::BgType type, bool isCommon,
                 std::vector<int> areas) {
    if (fileExist(path)) {
        std::set<int> united(areas.begin(), areas.end());
        for (const int area : parseBgFile(path).areas) united.insert(area);
        areas.assign(united.begin(), united.end());
    }
    return writeBgFile(path, name, type, isCommon, areas);
}
