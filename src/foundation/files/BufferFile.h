#pragma once

#include <cstddef>
#include <cstdint>
#include <istream>
#include <optional>
#include <ostream>
#include <span>
#include <vector>

// Buffer files: the length of the data (32 bits, little-endian), then the data as one zlib stream.

/// 0, or the error of zlib. Whether the bytes arrived is for the stream to tell.
int compressBufferToFile(std::ostream& out, std::span<const std::uint8_t> data);

/// Unpacks into `buffer` and answers how many bytes came out. Fewer than `size`: the file was cut off, and
/// the rest of the buffer is as it was. Nothing: the file is empty or damaged, or its data wouldn't fit in.
/// In every case `size` gets the length that the file announces.
std::optional<std::size_t> compressedFileToBuffer(std::istream& in, int& size,
                                                  std::span<std::uint8_t> buffer);

/// Unpacks into a new buffer, as long as what came out. Refuses files that announce more than `limit` bytes.
std::optional<std::vector<std::uint8_t>> compressedFileToBuffer(std::istream& in, int& size,
                                                                std::size_t limit);
