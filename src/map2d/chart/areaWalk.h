#pragma once

#include <vector>

#include "charts/IChart.h"
#include "charts/areas/AreaLeaf.h"
#include "charts/areas/AreaNode.h"
#include "foundation/files/Logger.h"
#include "map2d/view/GeoBox.h"

inline GeoBox getBox(const IArea& area) { return GeoBox::between(area.getNWEdge(), area.getSEEdge()); }

/// Areas that cover the box, none larger than `factor` times it.
inline std::vector<int> findAreas(IChart& chart, const GeoBox& box, double factor) {
    return chart.getBestFittingAreaList(box.getNorthWest(), box.getSouthEast(), factor);
}

/// Calls `visit(id, info)` for the elements of all leaves that touch the box, until it returns true.
template <class Visit>
bool findElement(IChart& chart, const std::vector<int>& areas, const GeoBox& box, Visit visit) {
    for (const int index : areas) {
        const IArea* const area = chart.getArea(index);
        if (!area) {
            writeLog("Error in worldwide Area Tree.\n");
        } else if (!box.overlaps(getBox(*area))) {
            continue;
        } else if (!area->isLeaf()) {
            if (findElement(chart, getChildren(*area), box, visit)) return true;
        } else {
            const auto& leaf = static_cast<const AreaLeaf&>(*area);
            for (std::size_t i = 0; i < leaf.getElements().size(); ++i)
                if (visit(leaf.getElements()[i], leaf.getElementInfos()[i])) return true;
        }
    }
    return false;
}
