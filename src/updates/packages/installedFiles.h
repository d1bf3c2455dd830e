#pragma once

#include <string>
#include <unordered_set>

#include "charts/areas/IArea.h"
#include "updates/packages/PackageRecords.h"

// Where the files of packages lie in the folder for their kind of data, and what else tells the program of
// them. That folder ends with '/', and all subpaths are below it.

std::string getSubpath(const PackageRecord& record, const std::string& file);

/// A package has two folders for files that arrive: while one version waits in one of them, the next is
/// loaded into the other.
std::string getIncomingSubpath(const Package& package, bool isSecond);

/// So that coarser levels are computed anew, at the latest at the next start.
[[nodiscard]] bool markDirty(const PackageRecord& record, const std::string& folder);

/// The index of the vendor's raster charts of that type.
std::string getRasterIndexPath(const std::string& folder, const std::string& vendor, IArea::BgType type);

/// Enters raster charts into their index.
[[nodiscard]] bool announceFiles(const PackageRecord& record, const std::string& folder);

/// Leaves those whose subpaths are needed. False when some are still there.
[[nodiscard]] bool deleteFiles(const PackageRecord& record, const std::string& folder,
                               const std::unordered_set<std::string>& needed);
