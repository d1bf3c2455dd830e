#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "charts/ElementInfo.h"
#include "charts/areas/IArea.h"

class IChartElement;

/// The whole earth, divided in seven steps down to 720 × 360 leaves, which list the elements that touch them.
/// Areas are numbered depth first; packages and raster charts name them by these indices. Since the shape
/// never changes, an area is made only when it is first asked for.
class AreaTree {
public:
    static constexpr int areaCount = 431576;

    static bool isLeafIndex(int index);

    /// Null for an index outside the tree. Areas live as long as the tree.
    IArea* getArea(int index);

    /// The indices, ascending, of the leaves that hold one of the element's points or are crossed by a line
    /// between them. Leaves that an outline only encloses are not among them.
    std::vector<int> findLeavesOf(const IChartElement& element);

    /// Enters the element into all those leaves.
    void updateAreaTree(const IChartElement& element, int id);
    /// The index must be a leaf's.
    void addToLeaf(int index, int id, const ElementInfo& info);
    void deleteElementFromAreaTree(int id);

private:
    void findLeavesBelow(int index, const std::vector<ChartPosition>& points, std::vector<int>& leaves);

    std::unordered_map<int, std::unique_ptr<IArea>> areas_;
};
