#include "procedures/intercept/connectedAirways.h"

#include <cmath>
#include <iostream>
#include <vector>

#include "charts/IChartElementSource.h"
#include "charts/areas/AreaLeaf.h"
#include "charts/elements/AirwayElement.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"

static const AirwayElement* findSegment(IChartElementSource& chart, int id) {
    return elementCast<AirwayElement>(chart.getChartElement(id));
}

static bool isAtFix(const ChartPosition& end, const ChartPosition& fix) {
    constexpr double connectedMetres = 100;
    return calcDistance2(end, fix) < connectedMetres;
}

static void appendAirwaysInVicinity(IChartElementSource& chart, const AreaLeaf& leaf,
                                    const ChartPosition& fix, std::vector<int>& ids) {
    for (std::size_t i = 0; i < leaf.getElements().size(); ++i) {
        if (getElementType(leaf.getElementInfos()[i]) != IChartElement::AIRWAY_SEGMENT) continue;
        const int id = leaf.getElements()[i];
        const AirwayElement* segment = findSegment(chart, id);
        if (!segment || !(isAtFix(segment->start, fix) || isAtFix(segment->end, fix))) continue;
        std::cout << "Connected airway " << segment->name << " found.\n";
        ids.push_back(id);
    }
}

static double calcCourseFromFix(const AirwayElement& segment, const ChartPosition& fix) {
    return isAtFix(segment.start, fix) ? calcBearing2(segment.start, segment.end)
                                       : calcBearing2(segment.end, segment.start);
}

std::map<std::string, int> findConnectedAirways(IChartElementSource& chart, const ChartPosition& fix,
                                                bool isFixKnown) {
    constexpr double searchedSideMetres = 40 * metresPerNauticalMile;
    ChartPosition northWest, southEast;
    calcRectangleAround(northWest, southEast, fix, searchedSideMetres);
    std::vector<int> ids;
    for (const int index : chart.getOverlappingLeafes(northWest, southEast))
        if (const AreaLeaf* leaf = chart.getLeaf(index)) appendAirwaysInVicinity(chart, *leaf, fix, ids);

    std::map<std::string, int> entries;
    for (const int id : ids) {
        const AirwayElement* segment = findSegment(chart, id);
        if (!segment) continue;
        const long course = isFixKnown ? std::lround(calcCourseFromFix(*segment, fix)) : -1;
        entries[segment->name + " (Course " + std::to_string(course) + ")"] = id;
    }
    return entries;
}

std::optional<double> findCourseToFix(IChartElementSource& chart, int segmentId, const ChartPosition& fix) {
    const AirwayElement* segment = findSegment(chart, segmentId);
    if (!segment) return std::nullopt;
    return Angle0to360(calcCourseFromFix(*segment, fix) + 180);
}
