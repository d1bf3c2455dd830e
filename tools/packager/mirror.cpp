#include "packager/mirror.h"

#include <chrono>
#include <filesystem>
#include <optional>
#include <set>

#include "foundation/files/files.h"
#include "foundation/files/replaceFile.h"
#include "foundation/files/sha2.h"
#include "foundation/text/json/json.h"

namespace {

bool writeList(const std::string& path, const char* name, std::unique_ptr<ArrayValue> entries) {
    ObjectValue list;
    list.insert(name, std::move(entries));
    return replaceFile(path, convertRPCValueToJSONString(list, true));
}

/// The bytes of all files.
std::optional<long long> writeFileList(const std::string& folder) {
    const std::set<std::filesystem::path> files(std::filesystem::directory_iterator(folder), {});
    auto entries = std::make_unique<ArrayValue>();
    long long total = 0;
    for (const std::filesystem::path& file : files) {
        if (file.extension() != ".dat" && file.extension() != ".terr") continue;
        const auto bytes = readFile(file, std::filesystem::file_size(file));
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
    const year_month_day today(floor<days>(system_clock::now()));
    return int(today.year()) * 10000LL + unsigned(today.month()) * 100 + unsigned(today.day());
}

}  // namespace

bool writeCatalogue(const std::string& mirror, const std::vector<MirrorPackage>& packages) {
    auto entries = std::make_unique<ArrayValue>();
    for (const MirrorPackage& package : packages) {
        const auto bytes = writeFileList(mirror + "/" + package.id);
        if (!bytes) return false;
        auto entry = std::make_unique<ObjectValue>();
        entry->insert("id", createRPCValue(package.id));
        entry->insert("kind", createRPCValue(package.kind));
        entry->insert("name", createRPCValue(package.name));
        entry->insert("version", createRPCValue(getToday()));
        entry->insert("bytes", createRPCValue(*bytes));
        entries->append(std::move(entry));
    }
    return writeList(mirror + "/catalogue.json", "packages", std::move(entries));
}
