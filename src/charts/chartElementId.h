#pragma once

// Chart elements are named by an int. From 0 up it is made of a package's index and the element's index in
// that package, and holds while the same packages are loaded. The user's own elements count down from -1.

inline constexpr int noChartElement = -9999999;

inline constexpr int localIndexBits = 23;
inline constexpr int maxElementsPerPackage = 1 << localIndexBits;
inline constexpr int maxPackagesPerVendor = 256;

constexpr int getPackageIndex(int id) { return id >> localIndexBits; }
constexpr int getLocalIndex(int id) { return id & (maxElementsPerPackage - 1); }

constexpr int makeChartElementId(int packageIndex, int localIndex) {
    return (packageIndex & (maxPackagesPerVendor - 1)) << localIndexBits | getLocalIndex(localIndex);
}
