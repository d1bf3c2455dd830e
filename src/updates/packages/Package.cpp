#include "updates/packages/Package.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cstring>
#include <set>

#include "foundation/text/json/IRPCValue.h"
#include "foundation/text/json/JSONParser.h"
#include "foundation/text/strings.h"
#include "updates/packages/fileNames.h"

struct KindOfPackage {
    std::string_view word;  // in lists and records
    const char* folder;
};
static constexpr std::array kindsOfPackages = std::to_array<KindOfPackage>(
    {{"chart", "ChartData/"}, {"terrain", "Terrain/"}, {"image", "Images/"}, {"tiles", "Images/"}});
static_assert(kindsOfPackages.size() == static_cast<std::size_t>(Package::Kind::count) &&
                  std::ranges::count(kindsOfPackages, nullptr, &KindOfPackage::folder) == 0,
              "each kind has its word and its folder");

std::string getKindFolder(Package::Kind kind) { return kindsOfPackages[static_cast<int>(kind)].folder; }

int compareVersions(const std::string& one, const std::string& other) {
    return strverscmp(one.c_str(), other.c_str());
}

static bool isPackageId(const std::string& id) {
    constexpr std::size_t longest = 40;
    return !id.empty() && id.size() <= longest && std::ranges::all_of(id, [](unsigned char letter) {
        return std::isalnum(letter) || letter == '-';
    });
}

std::optional<Package> Package::fromKeys(const IniFile::Section& given) {
    IniFile::Section keys = given;
    const auto kind = std::ranges::find(kindsOfPackages, keys["kind"], &KindOfPackage::word);
    if (kind == kindsOfPackages.end() || !isPackageId(keys["id"])) return std::nullopt;
    return Package{keys["id"], static_cast<Kind>(kind - kindsOfPackages.begin()), keys["name"],
                   keys["version"], convertStringTo<std::uint64_t>(keys["bytes"])};
}

IniFile::Section Package::toKeys() const {
    return {{"id", id},
            {"kind", std::string(kindsOfPackages[static_cast<int>(kind)].word)},
            {"name", name},
            {"version", version},
            {"bytes", std::to_string(bytes)}};
}

/// The objects in the list of that name, each with its texts and whole numbers from 0 on.
static std::optional<std::vector<IniFile::Section>> parseObjects(std::string_view json,
                                                                 std::string_view listName) {
    JSONParser parser;
    parser.parse(json);
    const auto* const root = dynamic_cast<const ObjectValue*>(parser.getResult());
    const auto* const list = root ? dynamic_cast<const ArrayValue*>(root->find(listName)) : nullptr;
    if (!list) return std::nullopt;

    std::vector<IniFile::Section> objects(list->size());
    for (std::size_t i = 0; i < objects.size(); ++i) {
        const auto* const object = dynamic_cast<const ObjectValue*>((*list)[i]);
        if (!object) continue;
        for (const auto& [name, value] : *object) {
            const auto* const number = dynamic_cast<const IntegerValue*>(value.get());
            if (number && number->value >= 0) objects[i][name] = std::to_string(number->value);
            if (const auto* const text = dynamic_cast<const StringValue*>(value.get()))
                objects[i][name] = text->value;
        }
    }
    return objects;
}

std::optional<std::vector<Package>> parseCatalogue(std::string_view json) {
    const auto objects = parseObjects(json, "packages");
    if (!objects) return std::nullopt;
    std::vector<Package> packages;
    std::set<std::string> ids;
    for (const IniFile::Section& keys : *objects)
        if (const auto package = Package::fromKeys(keys); package && ids.insert(package->id).second)
            packages.push_back(*package);
    return packages;
}

std::optional<std::vector<PackageFile>> parseFileList(std::string_view json, Package::Kind kind) {
    constexpr std::uint64_t largestFile = std::uint64_t{1} << 40;  // so that no sum overflows
    auto objects = parseObjects(json, "files");
    if (!objects) return std::nullopt;
    std::vector<PackageFile> files;
    std::set<std::string> names;
    for (IniFile::Section& keys : *objects) {
        const PackageFile file{keys["name"], convertStringTo<std::uint64_t>(keys["bytes"]), keys["sha512"]};
        if (!isFileOfKind(file.name, kind) || !names.insert(file.name).second || file.bytes > largestFile)
            return std::nullopt;
        files.push_back(file);
    }
    return files;
}
