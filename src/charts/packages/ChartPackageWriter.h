#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "charts/Trie.h"
#include "charts/areas/AreaTree.h"
#include "foundation/files/ByteWriter.h"

/// Makes a chart package of elements, for tools and tests.
class ChartPackageWriter {
public:
    struct Descriptor {
        std::string vendor;
        std::string areaName;
        int version = 1;
    };

    /// Elements get their local indices in this order, from 0. False when the package is full.
    [[nodiscard]] bool add(const IChartElement& element);
    int getElementCount() const { return static_cast<int>(offsets_.size()); }

    /// Only the package's files, into a folder that is created if need be. Static area data that an earlier
    /// package has left there are removed.
    [[nodiscard]] bool writeFolder(const std::string& folder) const;
    /// As an installed package: the folder `name` and, beside it, the descriptor `name`.sci.
    [[nodiscard]] bool install(const std::string& chartDataFolder, const std::string& name,
                               const Descriptor& descriptor) const;

private:
    std::string encodeOffsets() const;
    std::string encodeNames() const;
    std::string encodeLeaves() const;

    ByteWriter records_;
    std::vector<std::uint32_t> offsets_;
    Trie names_;
    AreaTree tree_;
    std::map<int, std::vector<int>> leaves_;  // local indices by area index
};
