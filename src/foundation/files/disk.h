#pragma once

#include <cstdint>
#include <string>

// Questions to the disk.

/// Whether there is a file or folder of that name; with a '/' at its end only a folder counts.
bool isThere(const std::string& path);

/// What large data leave free on every disk, in bytes. A full one takes no setting and no logbook entry any
/// more, nor the notes by which data move to another disk.
inline constexpr std::uint64_t roomForSettings = 32 << 20;

/// Whether so many more bytes leave that room on the disk of a file or folder. Where nobody can tell, writing
/// them will.
bool hasRoomFor(std::uint64_t bytes, const std::string& path);
