#pragma once

#include <future>
#include <memory>
#include <vector>

#include "terrain/tiles/MMTerrainNode.h"
#include "terrain/update/TileStore.h"
#include "terrain/update/Workers.h"

/// What `calculate` gives for each child of a node. The last child is always this thread's, which would only
/// wait otherwise. A child without any tile has no future, and none has after a cancel.
template <class Result>
std::vector<std::future<Result>> startChildren(MMTerrainNode& node, TileStore& store, Workers& workers,
                                               Result (*calculate)(MMTerrainNode&, TileStore&, Workers&)) {
    std::vector<std::future<Result>> results(node.getChildrenCount());
    for (int i = 0; i < node.getChildrenCount() && !workers.isCancelled(); ++i) {
        MMTerrainNode& child = node.getChild(i);
        if (!store.hasTilesBelow(child)) {
            workers.countNodes(1 + child.countChildren());
            continue;
        }
        const auto task = std::make_shared<std::packaged_task<Result()>>(
            [&child, &store, &workers, calculate] { return calculate(child, store, workers); });
        results[i] = task->get_future();
        if (i + 1 < node.getChildrenCount())
            workers.run([task] { (*task)(); });
        else
            (*task)();
    }
    return results;
}
