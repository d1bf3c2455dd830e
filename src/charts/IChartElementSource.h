#pragma once

#include <vector>

#include "charts/areas/IArea.h"
#include "charts/chartElementId.h"

class AreaLeaf;
class IChartElement;

/// Hands out chart elements and finds them by place. Rectangles may have any longitudes and cross 0.
/// Main thread only.
class IChartElementSource {
public:
    virtual ~IChartElementSource() = default;

    /// Null when the id names nothing that can be read. Keep the id, not the element: the next call may
    /// destroy it.
    virtual IChartElement* getChartElement(int id) = 0;

    /// Null for an index outside the tree. Valid until the vendor changes or the packages are loaded anew.
    virtual const IArea* getArea(int index) = 0;
    /// Null also when that area is no leaf.
    const AreaLeaf* getLeaf(int index);

    /// Ids, without private heliports. An element that touches several leaves comes once for each.
    std::vector<int> findChartElementsInVicinity(ChartPosition center, double radiusNm, bool airportsOnly,
                                                 bool sortByDistance);

    /// Indices of areas that cover the rectangle together: the largest that are no larger than the rectangle
    /// times the factor, in square degrees.
    std::vector<int> getBestFittingAreaList(ChartPosition northWest, ChartPosition southEast, double factor);

    /// Indices of all leaves that touch the rectangle, in the order of the tree.
    std::vector<int> getOverlappingLeafes(ChartPosition northWest, ChartPosition southEast);

    /// Indices of the leaves in these areas.
    std::vector<int> getLeafesFromAreaList(const std::vector<int>& areas);
    /// Appends them.
    void getLeafesFromAreaList(std::vector<int>& leaves, const std::vector<int>& areas);
};
