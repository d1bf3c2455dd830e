#pragma once

#include <string>
#include <vector>

/// A package whose files lie in the mirror's subfolder `id`.
struct MirrorPackage {
    std::string id, kind, name;
};

/// Lists the files of each package with their digests, and all packages in the catalogue. Their version is
/// today's date.
[[nodiscard]] bool writeCatalogue(const std::string& mirror, const std::vector<MirrorPackage>& packages);
