#pragma once

#include <string>

class DataLocations;

// Files in the program's own data/ that are in use are deleted at the next start, before anything opens them.

[[nodiscard]] bool removeAtNextStart(const DataLocations& locations, const std::string& path);

/// At the start.
void removeListedFiles(const DataLocations& locations);
