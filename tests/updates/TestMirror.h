/*
 * Builds a package source in a folder: a subfolder for each package with its files and a
 * files.json, and a catalogue.json that lists what has been offered so far.
 */
#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "foundation/files/sha2.h"
#include "support/TemporaryFolder.h"
#include "updates/packages/Package.h"

/// A mirror in a folder, whose lists are typed as a server would send them.
class TestMirror : public TemporaryFolder {
public:
    using Files = std::map<std::string, std::string>;

    /// Replaces the package of that id, which is also its name.
    Package offer(const std::string& id, const std::string& kind, const Files& files, int version = 1) {
        std::filesystem::create_directory(path(id));
        std::string list;
        for (const auto& [name, bytes] : files) {
            // Files from a former offer under this id stay on disk unless they are overwritten,
            // but files.json no longer names them.
            writeBytes(path(id + "/" + name), bytes);
            list += std::string(list.empty() ? "" : ",") + R"({"name": ")" + name + R"(", "bytes": )" +
                    std::to_string(bytes.size()) + R"(, "sha512": ")" + sha512(bytes) + R"("})";
        }
        writeBytes(path(id + "/files.json"), R"({"files": [)" + list + "]}");
        // The size is fixed and independent of the files, so a row shows 1.2 MB even for one byte.
        entries_[id] = R"({"id": ")" + id + R"(", "kind": ")" + kind + R"(", "name": ")" + id +
                       R"(", "version": )" + std::to_string(version) + R"(, "bytes": 1200000})";
        list.clear();
        for (const auto& [other, entry] : entries_) list += (list.empty() ? "" : ",") + entry;
        writeBytes(path("catalogue.json"), R"({"packages": [)" + list + "]}");
        // Parsed from the same entry that the catalogue holds, so both describe the same package.
        return parseCatalogue(R"({"packages": [)" + entries_[id] + "]}").value().at(0);
    }

private:
    std::map<std::string, std::string> entries_;
};
