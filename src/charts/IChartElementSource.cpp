#include "charts/IChartElementSource.h"

#include <algorithm>
#include <cmath>

#include "charts/areas/AreaLeaf.h"
#include "charts/areas/AreaNode.h"
#include "charts/elements/AirportElement.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"

namespace {

/// Where the western part of a rectangle across longitude 0 ends; 360 would count as 0.
constexpr double lastLongitude = 359.999;

/// An eastern edge at 360 stays there.
ChartPosition normalizeCorner(ChartPosition position) {
    return {Angle360(position.longitude), Latitudinize(position.latitude)};
}

double getSquareDegrees(ChartPosition northWest, ChartPosition southEast) {
    return std::abs((southEast.longitude - northWest.longitude) * (northWest.latitude - southEast.latitude));
}

/// Walks down the tree where it touches a rectangle that doesn't cross longitude 0.
struct RectangleQuery {
    IChartElementSource& source;
    ChartPosition northWest;
    ChartPosition southEast;
    std::vector<int>& found;

    void collectLeaves(int index) const {
        const IArea* area = source.getArea(index);
        if (!area || !area->Overlap(northWest, southEast)) return;
        if (area->isLeaf()) return found.push_back(index);
        for (const int child : getChildren(*area)) collectLeaves(child);
    }

    void chooseAreas(int index, double maxSquareDegrees) const {
        const IArea* area = source.getArea(index);
        if (!area) return;
        const std::size_t before = found.size();
        if (!area->isLeaf() && maxSquareDegrees < getSquareDegrees(area->getNWEdge(), area->getSEEdge())) {
            for (const int index : getChildren(*area)) {
                const IArea* child = source.getArea(index);
                if (child && child->Overlap(northWest, southEast)) chooseAreas(index, maxSquareDegrees);
            }
        }
        if (found.size() == before) found.push_back(index);
    }
};

/// Where the meridians run together, a circle takes all of them.
void takePolarCap(ChartPosition& northWest, ChartPosition& southEast, ChartPosition center, double radiusNm) {
    constexpr double capLatitude = 88;
    const double radiusDeg = radiusNm / 60;
    if (std::abs(center.latitude) + radiusDeg < capLatitude) return;
    northWest = {0, std::min(center.latitude + radiusDeg, 90.0)};
    southEast = {lastLongitude, std::max(center.latitude - radiusDeg, -90.0)};
}

bool isPrivateHeliport(const IChartElement& element) {
    const auto* airport = elementCast<AirportElement>(&element);
    return airport && airport->heliport && airport->isPrivate;
}

}  // namespace

const AreaLeaf* IChartElementSource::getLeaf(int index) {
    const IArea* area = getArea(index);
    return area && area->isLeaf() ? static_cast<const AreaLeaf*>(area) : nullptr;
}

std::vector<int> IChartElementSource::findChartElementsInVicinity(ChartPosition center, double radiusNm,
                                                                  bool airportsOnly, bool sortByDistance) {
    const double radiusM = radiusNm * metresPerNauticalMile;
    ChartPosition northWest, southEast;
    calcRectangleAround(northWest, southEast, center, 2 * radiusM);
    takePolarCap(northWest, southEast, center, radiusNm);

    struct Near {
        int id;
        double distanceM;
    };
    std::vector<Near> found;
    for (const int index : getOverlappingLeafes(northWest, southEast)) {
        const AreaLeaf& leaf = *getLeaf(index);
        for (std::size_t i = 0; i < leaf.getElements().size(); ++i) {
            if (airportsOnly && getElementType(leaf.getElementInfos()[i]) != IChartElement::AIRPORT) continue;
            const int id = leaf.getElements()[i];
            const IChartElement* element = getChartElement(id);
            if (!element || isPrivateHeliport(*element)) continue;
            if (airportsOnly && element->getType() != IChartElement::AIRPORT) continue;
            const double distanceM = calcDistance2(center, element->getPosition());
            if (distanceM <= radiusM) found.push_back({id, distanceM});
        }
    }
    if (sortByDistance) std::ranges::stable_sort(found, {}, &Near::distanceM);

    std::vector<int> ids(found.size());
    std::ranges::transform(found, ids.begin(), &Near::id);
    return ids;
}

std::vector<int> IChartElementSource::getBestFittingAreaList(ChartPosition northWest, ChartPosition southEast,
                                                             double factor) {
    northWest = normalizeCorner(northWest);
    southEast = normalizeCorner(southEast);
    if (northWest.latitude < southEast.latitude) std::swap(northWest.latitude, southEast.latitude);

    std::vector<int> areas;
    const auto cover = [&](double west, double east) {
        const RectangleQuery query{*this, {west, northWest.latitude}, {east, southEast.latitude}, areas};
        query.chooseAreas(IArea::rootIndex, getSquareDegrees(query.northWest, query.southEast) * factor);
    };
    if (northWest.longitude > southEast.longitude) {
        if (northWest.longitude < lastLongitude) cover(northWest.longitude, lastLongitude);
        if (southEast.longitude > 0) cover(0, southEast.longitude);
    } else {
        cover(northWest.longitude, southEast.longitude);
    }
    return areas;
}

std::vector<int> IChartElementSource::getOverlappingLeafes(ChartPosition northWest, ChartPosition southEast) {
    northWest = normalizeCorner(northWest);
    southEast = normalizeCorner(southEast);

    std::vector<int> leaves;
    const auto collect = [&](double west, double east) {
        RectangleQuery{*this, {west, northWest.latitude}, {east, southEast.latitude}, leaves}.collectLeaves(
            IArea::rootIndex);
    };
    if (northWest.longitude > southEast.longitude) {
        collect(0, southEast.longitude);
        collect(std::min(northWest.longitude, lastLongitude), lastLongitude);
    } else {
        collect(northWest.longitude, southEast.longitude);
    }
    return leaves;
}

std::vector<int> IChartElementSource::getLeafesFromAreaList(const std::vector<int>& areas) {
    std::vector<int> leaves;
    getLeafesFromAreaList(leaves, areas);
    return leaves;
}

void IChartElementSource::getLeafesFromAreaList(std::vector<int>& leaves, const std::vector<int>& areas) {
    for (const int index : areas) {
        const IArea* area = getArea(index);
        if (!area) continue;
        if (area->isLeaf()) {
            leaves.push_back(index);
        } else {
            getLeafesFromAreaList(leaves, getChildren(*area));
        }
    }
}
