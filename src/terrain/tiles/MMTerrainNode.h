#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <vector>

#include "foundation/Counted.h"
#include "terrain/tiles/ITerrainNode.h"
#include "terrain/tiles/MMData.h"

class TileCache;

/// A node of the terrain tree. Each has a tile of the same number of samples: installed data in the leaves,
/// ever coarser levels above them. Nodes are numbered depth first, a parent before its children.
///
/// Children are made when somebody first asks for them. Any thread may walk the tree and load tiles, but
/// heights come through the cache and so are for its thread alone.
class MMTerrainNode final : public ITerrainNode {
public:
    /// How many children the nodes of one level have.
    struct Split {
        int columns, rows;
    };
    /// The raw height in a node without a tile. No grid holds it.
    static constexpr std::int16_t noGrid = -32767;

    /// The root of the whole world: from 0° to 400° east and 100° north to 100° south, which divides evenly
    /// down to leaves of one degree.
    explicit MMTerrainNode(TileCache& cache);
    /// `splits` are those of this level and all below, and outlive the node.
    MMTerrainNode(TileCache& cache, ChartPosition nwEdge, ChartPosition seEdge, std::span<const Split> splits,
                  int id);

    float getHeight(const ChartPosition& position, double requiredDensity, bool interpolate,
                    bool unavailableAsZero) override;
    float getHighest(const ChartPosition& middle, const GroundExtent& extent, double grain) override;
    /// The same as the grids have it, at sea too: it may be voidHeight or noGrid.
    std::int16_t getRawHeight(const ChartPosition& position, double requiredDensity, bool interpolate);
    /// For debugging, a pixel for each sample: the height above the sea in green (high byte) and blue, red
    /// where there is none.
    Counted<irr::video::IImage> calculateTestImage(irr::video::IVideoDriver& driver);

    int getId() const { return id_; }
    ChartPosition getNWEdge() const { return nwEdge_; }
    ChartPosition getSEEdge() const { return seEdge_; }
    /// Samples per km².
    double getDensity() const { return density_; }

    // Children, row by row from the north, each row from the west

    bool isLeaf() const { return splits_.empty(); }
    Split getSplit() const { return isLeaf() ? Split{0, 0} : splits_.front(); }
    int getChildrenCount() const { return getSplit().columns * getSplit().rows; }
    MMTerrainNode& getChild(int index) { return *getChildren()[index]; }
    MMTerrainNode& getChild(int row, int column) { return getChild(row * getSplit().columns + column); }
    /// All descendants. Their ids follow the node's own.
    int countChildren() const;
    /// The descendant with these edges, or null.
    MMTerrainNode* findFittingNode(const ChartPosition& northWest, const ChartPosition& southEast);

    // The tile

    /// The result has no heights when the file is missing or corrupted.
    MMData loadCorrespondingData(const std::string& terrainFolder);
    /// The same into an array of the caller's. False for no heights.
    [[nodiscard]] bool loadCorrespondingData(const std::string& terrainFolder, HeightGrid& heights);
    /// Data without heights need no file.
    [[nodiscard]] bool saveCorrespondingData(const std::string& terrainFolder, const MMData& data) const;

    /// A node that isn't loadable doesn't look for its file. It becomes so when the file was missing.
    bool isLoadable() const { return loadable_; }
    void setLoadable(bool loadable) { loadable_ = loadable; }
    /// For all descendants too. No other thread may use the tree meanwhile.
    void resetLoadable();

private:
    /// In degrees.
    struct Area {
        double west, north, east, south;
        double grainLon, grainLat;
    };
    struct ChildRange {
        int firstRow, lastRow, firstColumn, lastColumn;
    };
    struct Asked {
        MMTerrainNode *node, *parent;
    };

    const std::vector<std::unique_ptr<MMTerrainNode>>& getChildren();
    void makeChildren();
    bool contains(const ChartPosition& position) const;
    bool isSea(const ChartPosition& position);
    std::int16_t hlp_getHeight(const ChartPosition& position, double requiredDensity, bool interpolate);
    bool suits(const Area& area) const;
    ChildRange findChildren(const Area& area) const;
    MMTerrainNode& findNodeAround(const Area& area);
    std::int16_t hlp_getHighest(const Area& area);
    std::int16_t findInOwnGrid(const Area& area);

    TileCache& cache_;
    const ChartPosition nwEdge_, seEdge_;  // off whole degrees by rounding
    const std::span<const Split> splits_;
    const int id_;
    const double density_;
    std::atomic<bool> loadable_ = true;

    Asked lastAsked_{};  // below this one: the next area mostly lies there, too

    std::once_flag childrenMade_;
    std::vector<std::unique_ptr<MMTerrainNode>> children_;
};
