/*
 * Finds the highest ground in the cells of each terrain node by walking the tree from the leaves
 * up. A leaf's grid comes from its height samples, an inner node's from the grids of its children,
 * which startChildren() hands to the workers. Grids go up as return values, and only those of
 * inner nodes are saved.
 */
#include "terrain/update/summits.h"

#include <algorithm>

#include "terrain/update/children.h"

namespace {

using Summits = std::unique_ptr<SummitGrid>;  // null when the node has no tiles

/// A cell reaches to the first samples of the next one, so that it is above the ground up to its edges.
Summits findSummits(const MMData& leaf) {
    constexpr int steps = tileSteps / summitSide;
    auto summits = std::make_unique_for_overwrite<SummitGrid>();
    summits->fill(voidHeight);
    // Neighbouring cells share their border samples. The last cell reads up to index tileSteps in
    // both directions, so a tile needs tileSteps + 1 samples a side.
    for (int row = 0; row < summitSide; ++row)
        for (int line = row * steps; line <= (row + 1) * steps; ++line)
            for (int column = 0; column < summitSide; ++column) {
                const std::int16_t* const first = &(*leaf.heights)[line * tileSide + column * steps];
                std::int16_t& summit = (*summits)[row * summitSide + column];
                summit = std::max(summit, *std::max_element(first, first + steps + 1));
            }
    return summits;
}

// Children are numbered row by row. With a split of 2 by 2, child 3 starts at row and column
// summitSide / 2, and four of its cells fall on each parent cell, which keeps the maximum.
void raiseParent(const SummitGrid& child, int childIndex, MMTerrainNode::Split split, SummitGrid& parent) {
    const int top = summitSide / split.rows * (childIndex / split.columns),
              left = summitSide / split.columns * (childIndex % split.columns);
    for (int row = 0; row < summitSide; ++row)
        for (int column = 0; column < summitSide; ++column) {
            std::int16_t& summit =
                parent[(top + row / split.rows) * summitSide + left + column / split.columns];
            summit = std::max(summit, child[row * summitSide + column]);
        }
}

Summits hlp_calculateSummits(MMTerrainNode& node, TileStore& store, Workers& workers) {
    Summits summits;
    if (node.isLeaf()) {
        MMData data = store.loadMMDataWithCollector(node);
        if (data.heights) summits = findSummits(data);
        store.returnMMGarbage(std::move(data));
    } else {
        auto children = startChildren(node, store, workers, hlp_calculateSummits);
        for (int i = 0; i < node.getChildrenCount(); ++i) {
            // A child without a future or without tiles adds nothing. If that holds for each of
            // them, this node has no grid either.
            const Summits child = children[i].valid() ? children[i].get() : nullptr;
            if (!child) continue;
            if (!summits) {
                summits = std::make_unique_for_overwrite<SummitGrid>();
                summits->fill(voidHeight);
            }
            raiseParent(*child, i, node.getSplit(), *summits);
        }
        // After a cancellation nothing more is saved, though the grid still goes up to the parent.
        if (summits && !workers.isCancelled()) store.saveSummits(node, *summits);
    }
    workers.countNodes(1);
    return summits;
}

}  // namespace

void calculateSummits(MMTerrainNode& root, TileStore& store, Workers& workers) {
    hlp_calculateSummits(root, store, workers);
}
