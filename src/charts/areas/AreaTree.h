#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "charts/ElementInfo.h"
#include "charts/areas/IArea.h"

class IChartElement;

/// The whole earth, divided in seven steps down to 720 × 360 leaves, which list the elements that touch them
/// or lie over them. Areas are numbered depth first; packages and raster charts name them by these indices.
/// Since the shape never changes, an area is made only when it is first asked for.
class AreaTree {
public:
    static constexpr int areaCount = 431576;

    static bool isLeafIndex(int index);

    /// Null for an index outside the tree. Areas live as long as the tree.
    IArea* getArea(int index);

    /// The indices, ascending, of the leaves that hold one of the element's points or are crossed by a line
    /// between them. Leaves that an outline only encloses are not among them: packages don't list those.
    std::vector<int> findLeavesOf(const IChartElement& element);

    /// Enters the element into all leaves that it touches or lies over.
    void updateAreaTree(const IChartElement& element, int id);
    /// The index must be a leaf's.
    void addToLeaf(int index, int id, const ElementInfo& info);
    /// Whether an element also counts where only its inside lies.
    static bool hasInside(const ElementInfo& info);
    /// Adds such an element to the leaves inside, once those of its outline have it. Some in a bay of the
    /// outline may be among them.
    void addInside(const std::vector<int>& outlineLeaves, int id, const ElementInfo& info);
    void deleteElementFromAreaTree(int id);

    /// See IChart.
    std::vector<int> findNearest(std::vector<int> ids, ChartPosition from, std::size_t count) const;

private:
    void findLeavesBelow(int index, const std::vector<ChartPosition>& points, std::vector<int>& leaves);

    /// An element over leaves that its outline doesn't touch. Over an ocean these are thousands, so only
    /// those that have been made get it at once, the others when they are made.
    struct Inside {
        int id;
        ElementInfo info;
        std::vector<int> leaves;  // ascending
    };

    std::unordered_map<int, std::unique_ptr<IArea>> areas_;
    std::vector<Inside> insides_;
};
