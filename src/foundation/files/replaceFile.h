#pragma once

#include <string>
#include <string_view>

/// Writes a whole file, or leaves the old one untouched and answers false: after a full disk, a crash or a
/// power cut there is always one complete version. The bytes are on the disk when this returns, which can
/// take some 10 ms. Keeps the permissions of the old file; a symbolic link stays, and the file that it names
/// is replaced. What must be kept is moved aside first, see keptFiles.h.
/// Without `waitForDisk` it returns at once, but a power cut may damage the file.
[[nodiscard]] bool replaceFile(const std::string& path, std::string_view bytes, bool waitForDisk = true);
