/*
 * Computes the inner tiles from the leaves upwards. A node starts its children, partly on other
 * threads, waits for their grids, shrinks each into its own part of a new grid, saves that and
 * passes it up to its parent. The ids of the saved tiles travel up the same way.
 */
#include "terrain/update/levels.h"

#include <cmath>

#include "terrain/update/children.h"

namespace {

struct Level {
    MMData data;
    std::vector<int> writtenIds = {};  // of the whole subtree
};

/// Voids count as 0.
std::int16_t calcMean(const MMData& data, int firstRow, int firstColumn, MMTerrainNode::Split size) {
    // The divisor stays the full count: 10, 11, 20 and a void give 41 / 4 = 10.25, rounded to 10.
    int sum = 0;
    for (int row = firstRow; row < firstRow + size.rows; ++row)
        for (int column = firstColumn; column < firstColumn + size.columns; ++column)
            if (const int sample = data.at(row, column); sample != voidHeight) sum += sample;
    return static_cast<std::int16_t>(std::lround(float(sum) / float(size.rows * size.columns)));
}

void shrinkIntoParent(const MMData& child, int childIndex, MMTerrainNode::Split split, MMData& parent) {
    const int rows = tileSteps / split.rows, columns = tileSteps / split.columns;
    // Children are numbered row by row: in a split of 2 by 2, child 3 fills the lower right
    // quarter. The parent's last row and column stay 0 until synchronizeBorders fills them.
    const int top = rows * (childIndex / split.columns), left = columns * (childIndex % split.columns);
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            parent.at(top + row, left + column) =
                calcMean(child, row * split.rows, column * split.columns, split);
}

Level hlp_recalculateMipMapLevels(MMTerrainNode& node, TileStore& store, Workers& workers);

Level calculateInnerNode(MMTerrainNode& node, TileStore& store, Workers& workers) {
    Level level;
    std::vector<std::future<Level>> children =
        startChildren(node, store, workers, hlp_recalculateMipMapLevels);
    for (int i = 0; i < node.getChildrenCount(); ++i) {
        if (!children[i].valid()) continue;
        // Waits even after a cancel, so that the child's grid goes back and its written ids are
        // kept.
        Level child = children[i].get();
        level.writtenIds.insert(level.writtenIds.end(), child.writtenIds.begin(), child.writtenIds.end());
        if (child.data.heights && !workers.isCancelled()) {
            // Made for the first child with data, so null heights mean that no child had any. The
            // parts of absent children stay 0.
            if (!level.data.heights) level.data = store.createFlat();
            shrinkIntoParent(child.data, i, node.getSplit(), level.data);
        }
        store.returnMMGarbage(std::move(child.data));
    }
    if (workers.isCancelled()) return level;  // children may be missing: the old tile stays in use

    node.setLoadable(level.data.heights != nullptr);
    if (!level.data.heights) store.remove(node);  // its last leaf has been removed
    // A failed save only leaves out the id; the parent still gets the grid.
    if (level.data.heights && store.save(node, level.data)) level.writtenIds.push_back(node.getId());
    return level;
}

Level hlp_recalculateMipMapLevels(MMTerrainNode& node, TileStore& store, Workers& workers) {
    Level level =
        node.isLeaf() ? Level{store.loadMMDataWithCollector(node)} : calculateInnerNode(node, store, workers);
    workers.countNodes(1);
    return level;
}

}  // namespace

std::vector<int> calculateLevels(MMTerrainNode& root, TileStore& store, Workers& workers) {
    Level top = hlp_recalculateMipMapLevels(root, store, workers);
    store.returnMMGarbage(std::move(top.data));
    // A member isn't moved by a plain return, so the move is spelled out.
    return std::move(top.writtenIds);
}
