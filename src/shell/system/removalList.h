#pragma once

#include <string>
#include <vector>

#include "shell/system/KnownFile.h"

// Files that are in use are deleted at the next start, before anything opens them. Those on a disk that is
// missing then wait for a start at which it is back. Where other files or another disk have taken their
// place, nothing is deleted any more.

/// Absolute paths; files before their folder.
[[nodiscard]] bool removeAtNextStart(const DataLocations& locations, const std::vector<std::string>& paths);

/// For the files of a data folder that is about to move, both where they are and where they will be. The next
/// start finds out where the folder is used then, and deletes the files at the other place that are there,
/// too, unless another program uses that folder. A mark that is listed as a file goes in any case.
[[nodiscard]] bool removeUnusedAtNextStart(const DataLocations& locations,
                                           const std::vector<KnownFile>& files);
[[nodiscard]] bool removeUnusedAtNextStart(const DataLocations& locations,
                                           const std::vector<std::string>& paths);
/// Does so at once for what is listed beside this mark, and removes the mark.
void removeUnusedNow(const DataLocations& locations, const std::string& mark);
/// When a folder such as "Logs/" begins anew, since its disk is lost: files elsewhere may be the only ones
/// now.
[[nodiscard]] bool keepUnused(const DataLocations& locations, const std::string& folder);

/// At the start, once the places of the data folders are known.
void removeListedFiles(const DataLocations& locations);
