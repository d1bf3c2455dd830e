#pragma once

#include <string>
#include <vector>

#include "updates/packages/Package.h"

/// What its catalogue offers by now.
std::vector<Package> readCatalogue(const std::string& mirror);

/// Lists the files of each package, which lie in the mirror's subfolder of its id, with their digests. Enters
/// the packages in the catalogue beside those that are there, with today's date as their version, or
/// the number after the last one where that is higher: a second one of a day is new, too.
[[nodiscard]] bool writeCatalogue(const std::string& mirror, std::vector<Package> packages);
