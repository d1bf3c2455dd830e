#pragma once

// What one frame takes from a link at most, so that no flood can hold it up. It is more than the system keeps
// for a socket by default.
inline constexpr int maxBytesPerFrame = 256 * 1024;
inline constexpr int costOfReading = 512;  // as many bytes take the same time

/// For the simulators, whose datagrams are small and take longer to apply than to read.
inline constexpr int maxDatagramsPerFrame = 128;
