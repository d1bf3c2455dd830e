#pragma once

#include <string>
#include <vector>

class DataLocations;

// Files that are in use are deleted at the next start, before anything opens them.

/// Absolute paths; files before their folder.
[[nodiscard]] bool removeAtNextStart(const DataLocations& locations, const std::vector<std::string>& paths);
/// The paths that begin so and are waiting for that.
std::vector<std::string> findRemovals(const DataLocations& locations, const std::string& prefix);
/// They stay after all.
[[nodiscard]] bool cancelRemovals(const DataLocations& locations, const std::string& prefix);
