#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <ostream>
#include <string>

/// Whether the file can be opened for reading.
bool fileExist(const std::string& path);

/// The whole content. Nothing when it can't be read or has more than `limit` bytes, and for a directory. A
/// file that is there and can't be read counts as damaged, see keptFiles.h.
std::optional<std::string> readFile(const std::string& path, std::size_t limit);

/// Calls the function with the path of each file in a directory, in no particular order. Symbolic links count
/// as files, wherever they lead. When recursive, does the same for the directories below.
void runForAllFiles(const std::string& directory, const std::function<void(std::string)>& function,
                    bool recursive);

/// Whether the name begins with a dot, as that of the "._name" that a Mac leaves beside each file on a stick.
bool isHidden(const std::string& path);

/// The user's own folder; empty when nothing tells it.
std::string getUserHome();

/// Prints bytes in hexadecimal, 8 a line, when asked with their text beside them.
std::ostream& hex_dump(std::ostream& out, const void* data, std::size_t length, bool withText);
