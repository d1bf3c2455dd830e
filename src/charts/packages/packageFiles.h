#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

/// The files in the folder of a chart package. All numbers in them are little-endian.
namespace packageFiles {

/// The records of the elements, one behind the other.
inline constexpr char elements[] = "/Elements.dat";

/// int32 version, uint32 count, and for each record its uint32 offset.
inline constexpr char offsets[] = "/ElementOffsets.dat";
inline constexpr std::int32_t offsetsVersion = 2;

/// A saved Trie of local indices.
inline constexpr char names[] = "/Names.dat";

/// A version byte, then for each leaf: int32 area index, int32 count, and as many int32 local indices.
inline constexpr char leaves[] = "/AreaLeafes.dat";
inline constexpr std::uint8_t leavesVersion = 1;

/// Computed on the device. int32 version, then as `leaves`, with an ElementInfo in place of each local index.
inline constexpr char staticData[] = "/AreaLeafesAcc.dat";
inline constexpr std::int32_t staticDataVersion = 2;

/// No file that is read whole is larger, in bytes.
inline constexpr std::size_t maxSize = 1 << 30;

void logDamage(const std::string& path);

}  // namespace packageFiles
