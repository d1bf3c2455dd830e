/*
 * Makes the edges of inner tiles agree by copying samples between them. synchronizeBorders walks
 * the tree with many threads and fills each tile's last row and column from its neighbours to the
 * east, south and south-east. synchronize0Longitude then walks only the nodes at 360°, on the
 * calling thread, and repeats there what lies at 0°. Both change tiles through PatchedTile, which
 * holds one loaded grid and saves it only if a sample differs.
 */
#include "terrain/update/borders.h"

#include <algorithm>
#include <cmath>
#include <iostream>
#include <utility>

#include "terrain/tiles/MMTerrainNode.h"
#include "terrain/update/TileStore.h"
#include "terrain/update/Workers.h"

namespace {

struct Sample {
    int row, column;
};

/// A tile that takes samples from others.
class PatchedTile {
public:
    PatchedTile(MMTerrainNode& node, TileStore& store)
        : node_(node), store_(store), data_(store.loadMMDataWithCollector(node)) {}
    ~PatchedTile() { store_.returnMMGarbage(std::move(data_)); }

    bool exists() const { return data_.heights != nullptr; }

    /// Copies so many rows and columns from the north-west corner of the source, if that has a tile.
    void copyCorner(MMTerrainNode* source, int rows, int columns, Sample to) {
        if (!source || !exists()) return;
        // Read from the file even when the source is the patched node itself, as for the root at
        // the seam, so the two grids are separate.
        MMData from = store_.loadMMDataWithCollector(*source);
        for (int row = 0; from.heights && row < rows; ++row) {
            for (int column = 0; column < columns; ++column) {
                const std::int16_t sample = from.at(row, column);
                // exchange returns the old sample, so one difference anywhere is enough to mark
                // the tile.
                changed_ |= std::exchange(data_.at(to.row + row, to.column + column), sample) != sample;
            }
        }
        store_.returnMMGarbage(std::move(from));
    }

    void saveIfChanged() {
        if (changed_) store_.save(node_, data_);
    }

private:
    MMTerrainNode& node_;
    TileStore& store_;
    MMData data_;
    bool changed_ = false;
};

/// A node and its neighbours of the same level, which are null at the edge of the tree.
struct SyncNodeParams {
    MMTerrainNode* node;
    MMTerrainNode* east = nullptr;
    MMTerrainNode* south = nullptr;
    MMTerrainNode* southEast = nullptr;

    /// The row and the column after the last ones lie in the neighbours.
    MMTerrainNode* findChild(int row, int column) const {
        // In a split of 2 by 2, row 0 and column 2 lead to the eastern neighbour's child in row 0,
        // column 0. The neighbours are taken to be split like the node itself.
        const auto [columns, rows] = node->getSplit();
        MMTerrainNode* const parents[2][2] = {{node, east}, {south, southEast}};
        MMTerrainNode* const parent = parents[row / rows][column / columns];
        return parent ? &parent->getChild(row % rows, column % columns) : nullptr;
    }

    SyncNodeParams forChild(int row, int column) const {
        return {findChild(row, column), findChild(row, column + 1), findChild(row + 1, column),
                findChild(row + 1, column + 1)};
    }
};

// Hands on the children first and doesn't wait for them. That is allowed because a tile takes
// samples only from its own level, so the order of the levels doesn't matter.
void hlp_synchronizeWithNeighborsAndSave(const SyncNodeParams& params, TileStore& store, Workers& workers) {
    const auto [columns, rows] = params.node->getSplit();
    for (int i = 0; i < rows * columns && !workers.isCancelled(); ++i) {
        const MMTerrainNode& child = params.node->getChild(i);
        // Leaves and empty subtrees are counted in one go, or the progress would never reach the
        // total.
        if (child.isLeaf() || !store.hasTilesBelow(child))
            workers.countNodes(1 + child.countChildren());
        else
            workers.run([next = params.forChild(i / columns, i % columns), &store, &workers] {
                // next is a copy, since the call that made it may have returned by now.
                hlp_synchronizeWithNeighborsAndSave(next, store, workers);
            });
    }
    if (workers.isCancelled()) return;

    PatchedTile tile(*params.node, store);
    // Only first rows and columns are read, and only last ones are written. The first column's
    // last sample is itself written by its own tile, so it is left out here, and the corner comes
    // from the south-east.
    tile.copyCorner(params.east, tileSteps, 1, {0, tileSteps});
    tile.copyCorner(params.south, 1, tileSteps, {tileSteps, 0});
    tile.copyCorner(params.southEast, 1, 1, {tileSteps, tileSteps});
    tile.saveIfChanged();
    workers.countNodes(1);
}

class Seam {
public:
    Seam(MMTerrainNode& root, TileStore& store, const std::function<bool(double)>& showProgress)
        : root_(root), store_(store), showProgress_(showProgress) {}

    /// False after a cancel.
    bool close(MMTerrainNode& node, double progressStart, double progressSpan) {
        // The tolerance lets in both the node that ends at 360° and the one that begins there,
        // even if their edges are slightly off.
        const bool reachesSeam = node.getNWEdge().longitude <= 360 + toleranceDeg &&
                                 node.getSEEdge().longitude >= 360 - toleranceDeg;
        if (node.isLeaf() || !reachesSeam || !store_.hasTilesBelow(node)) return true;
        closeInTile(node);
        // With four children, a node with the span 1 gives each 0.25, and its third child starts
        // at 0.5.
        const double share = progressSpan / node.getChildrenCount();
        for (int i = 0; i < node.getChildrenCount(); ++i)
            if (!close(node.getChild(i), progressStart + i * share, share)) return false;
        return !showProgress_(progressStart + progressSpan);
    }

private:
    static constexpr double toleranceDeg = 0.0001;

    void closeInTile(MMTerrainNode& node) {
        PatchedTile tile(node, store_);
        if (!tile.exists()) return;
        const ChartPosition northWest = node.getNWEdge(), southEast = node.getSEEdge();
        const double width = southEast.longitude - northWest.longitude;
        // The source has the same width and latitudes but begins at 0°. The root is its own
        // source.
        MMTerrainNode* const source =
            &node == &root_ ? &node
                            : root_.findFittingNode({0, northWest.latitude}, {width, southEast.latitude});
        if (!source) {
            std::cout << "No corresponding node for node " << node.getId()
                      << " for 0-Synchronization found.\n";
            return;
        }
        // The tolerance keeps a quotient just below a whole number from being cut to the column
        // before. A tile from 315° to 360° gets tileSteps, its last column, and one that begins at
        // 360° gets 0.
        const int seam = static_cast<int>((360 + toleranceDeg - northWest.longitude) / width * tileSteps);
        // The column behind the seam too: it takes part in the interpolation there.
        for (int column = std::min(seam, tileSteps); column <= std::min(seam + 1, tileSteps); ++column)
            tile.copyCorner(source, tileSide, 1, {0, column});
        tile.saveIfChanged();
    }

    MMTerrainNode& root_;
    TileStore& store_;
    const std::function<bool(double)>& showProgress_;
};

}  // namespace

void synchronizeBorders(MMTerrainNode& root, TileStore& store, Workers& workers) {
    hlp_synchronizeWithNeighborsAndSave({&root}, store, workers);
}

void synchronize0Longitude(MMTerrainNode& root, TileStore& store,
                           const std::function<bool(double)>& showProgress) {
    // The result of close can be dropped, as showProgress itself has given the cancel.
    Seam(root, store, showProgress).close(root, 0, 1);
}
