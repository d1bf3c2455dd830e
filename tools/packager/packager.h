#pragma once

#include <cstdint>
#include <optional>
#include <ostream>
#include <string>
#include <vector>

/// What to make of what; see README.md.
struct Packaging {
    std::string folder;
    std::vector<std::string> sources;
    std::string name = "Land";
    std::string vendor = "Aurilon";
    bool asMirror = false;
    std::optional<std::uint32_t> seed = std::nullopt;
};

/// Progress and what is skipped go to `report`. Throws std::runtime_error when a file can't be read or
/// written, or when the sources hold nothing.
void makePackages(const Packaging& packaging, std::ostream& report);
