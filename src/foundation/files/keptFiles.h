#pragma once

#include <string>
#include <vector>

// Files that nobody may write over, because the user would miss what they hold. Any thread may call these.

/// From now on replaceFile() leaves the present file beside the new one: "logbook.old.csv",
/// "logbook.old2.csv" and so on. Where it can't, it fails.
void keepFile(const std::string& path);

/// The same for a file that can't be read in full. The user is told.
void reportDamagedFile(const std::string& path);

/// What the user should know of such files. Returned once.
std::vector<std::string> takeFileNews();

/// For replaceFile(): gives the file its other name, if it is to be kept. True when its own name is free now.
[[nodiscard]] bool makeRoomForNewFile(const std::string& path);
