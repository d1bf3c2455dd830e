/*
 * Keeps a folder from which packages can be fetched: a subfolder for each package with a list of
 * its files, and one catalogue over all. writeCatalogue lists the files of each new package, gives
 * it a size and a version, adds the earlier packages that still have their folder, and writes the
 * catalogue last. If a file list fails, the old catalogue therefore stays in place.
 */
#include "packager/mirror.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <optional>
#include <set>

#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "foundation/files/sha2.h"
#include "foundation/text/json/json.h"
#include "foundation/text/strings.h"
#include "updates/packages/fileNames.h"

namespace {

bool writeList(const std::string& path, const char* name, std::unique_ptr<ArrayValue> entries) {
    ObjectValue list;
    list.insert(name, std::move(entries));
    return replaceFile(path, convertRPCValueToJSONString(list, true));
}

/// The bytes of all files.
std::optional<long long> writeFileList(const std::string& folder, Package::Kind kind) {
    // A directory is listed in no certain order. The set sorts it, so the same files give the same
    // list.
    const std::set<std::filesystem::path> files(std::filesystem::directory_iterator(folder), {});
    auto entries = std::make_unique<ArrayValue>();
    long long total = 0;
    for (const std::filesystem::path& file : files) {
        if (!isFileOfKind(file.filename(), kind)) continue;
        const auto bytes = readFile(file, std::filesystem::file_size(file));
        // One file that can't be read fails the whole list, rather than leaving a package with a
        // gap.
        if (!bytes) return std::nullopt;
        auto entry = std::make_unique<ObjectValue>();
        entry->insert("name", createRPCValue(file.filename().string()));
        entry->insert("bytes", createRPCValue(static_cast<long long>(bytes->size())));
        entry->insert("sha512", createRPCValue(sha512(*bytes)));
        entries->append(std::move(entry));
        total += std::ssize(*bytes);
    }
    return writeList(folder + "/files.json", "files", std::move(entries)) ? std::optional(total)
                                                                          : std::nullopt;
}

/// Such as 20260314.
long long getToday() {
    using namespace std::chrono;
    // The day is that of UTC, so it may differ from the local one around midnight.
    const year_month_day today(floor<days>(system_clock::now()));
    return int(today.year()) * 10000LL + unsigned(today.month()) * 100 + unsigned(today.day());
}

std::unique_ptr<IRPCValue> describe(const Package& package) {
    auto entry = std::make_unique<ObjectValue>();
    for (const auto& [key, text] : package.toKeys()) {
        // These two become JSON numbers; anything else in them stays text.
        const bool isNumber = (key == "version" || key == "bytes") && isPositiveInteger(text);
        entry->insert(key,
                      isNumber ? createRPCValue(convertStringTo<long long>(text)) : createRPCValue(text));
    }
    return entry;
}

std::string getCataloguePath(const std::string& mirror) { return mirror + "/catalogue.json"; }

}  // namespace

std::vector<Package> readCatalogue(const std::string& mirror) {
    constexpr std::size_t longestCatalogue = 1 << 20;
    // A catalogue that is missing or can't be parsed counts as empty, so a new mirror needs no
    // preparation.
    return parseCatalogue(readFile(getCataloguePath(mirror), longestCatalogue).value_or(""))
        .value_or(std::vector<Package>());
}

bool writeCatalogue(const std::string& mirror, std::vector<Package> packages) {
    const std::vector<Package> offered = readCatalogue(mirror);
    for (Package& package : packages) {
        const auto bytes = writeFileList(mirror + "/" + package.id, package.kind);
        if (!bytes) return false;
        package.bytes = *bytes;
        const auto last = std::ranges::find(offered, package.id, &Package::id);
        // Versions must grow even when a package is made twice in a day: after 20260314 comes
        // 20260315, and on the next day 20260316. A new package gets today's date.
        const auto next = last == offered.end() ? 0 : convertStringTo<long long>(last->version) + 1;
        package.version = std::to_string(std::max(getToday(), next));
    }
    // A run may cover only some of the packages. The others keep their version and size as they
    // were.
    for (const Package& earlier : offered)
        if (std::ranges::count(packages, earlier.id, &Package::id) == 0 &&
            std::filesystem::exists(mirror + "/" + earlier.id))
            packages.push_back(earlier);

    auto entries = std::make_unique<ArrayValue>();
    for (const Package& package : packages) entries->append(describe(package));
    return writeList(getCataloguePath(mirror), "packages", std::move(entries));
}
