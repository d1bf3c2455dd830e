#include "procedures/plan/corridor.h"

#include <algorithm>
#include <cstdint>
#include <set>

#include "charts/IChartElementSource.h"
#include "charts/areas/AreaLeaf.h"
#include "charts/elements/AirportElement.h"
#include "procedures/course/flatMap.h"
#include "procedures/plan/FlightPlan.h"

namespace {

struct Segment {
    ChartPosition from, to;

    double calcDistanceTo(const ChartPosition& position) const {
        return calcDistanceToSegment(toFlat(from, position), {0, 0}, toFlat(from, to));
    }
};

struct AirportRecord {
    int chartIndex;
    ChartPosition position;
    double distance;          // the smallest to the route so far
    std::uint64_t order = 0;  // grows with every distance that gets smaller
};

std::vector<Segment> listSegments(const FlightPlan& plan) {
    std::vector<Segment> segments;
    for (auto leg = plan.getProcedureIterator(); leg != plan.getProcedures().end(); ++leg) {
        const CourseList& list = (*leg)->getCourseList();
        for (std::size_t i = 1; i < list.size(); ++i)
            segments.push_back({list[i - 1].position, list[i].position});
    }
    return segments;
}

std::set<int> findLeaves(const std::vector<Segment>& segments, IChartElementSource& chart, double width) {
    std::set<int> leaves;
    for (const Segment& segment : segments) {
        ChartPosition northWest, southEast, otherNorthWest, otherSouthEast;
        calcRectangleAround(northWest, southEast, segment.from, width);
        calcRectangleAround(otherNorthWest, otherSouthEast, segment.to, width);
        if (transformLongitude(otherNorthWest.longitude, northWest.longitude) < 0)
            northWest.longitude = otherNorthWest.longitude;
        if (transformLongitude(otherSouthEast.longitude, southEast.longitude) > 0)
            southEast.longitude = otherSouthEast.longitude;
        northWest.latitude = std::max(northWest.latitude, otherNorthWest.latitude);
        southEast.latitude = std::min(southEast.latitude, otherSouthEast.latitude);
        for (const int leaf : chart.getOverlappingLeafes(northWest, southEast)) leaves.insert(leaf);
    }
    return leaves;
}

bool passes(const AirportElement& airport, const AirportFilter& filter) {
    return (filter.includeWithoutIdent || !airport.identifier.empty()) &&
           (filter.includeHeliports || !airport.heliport) && (filter.includeClosed || !airport.closed) &&
           (filter.includePrivate || !airport.isPrivate) && (filter.includeGliderSites || !airport.glider);
}

std::vector<AirportRecord> findCandidates(const std::set<int>& leaves, IChartElementSource& chart,
                                          double width, const AirportFilter& filter) {
    std::vector<AirportRecord> records;
    std::set<int> seen;  // an airport on an edge lies in both leaves
    for (const int index : leaves) {
        const AreaLeaf* leaf = chart.getLeaf(index);
        for (std::size_t i = 0; leaf && i < leaf->getElements().size(); ++i) {
            const int id = leaf->getElements()[i];
            if (getElementType(leaf->getElementInfos()[i]) != IChartElement::AIRPORT ||
                !seen.insert(id).second)
                continue;
            const auto* airport = elementCast<AirportElement>(chart.getChartElement(id));
            if (airport && passes(*airport, filter))
                records.push_back({id, airport->getPosition(), 2 * width});
        }
    }
    return records;
}

}  // namespace

std::vector<int> findAirportsAlong(const FlightPlan& plan, IChartElementSource& chart, double widthMetres,
                                   const AirportFilter& filter) {
    const std::vector<Segment> segments = listSegments(plan);
    std::vector<AirportRecord> records =
        findCandidates(findLeaves(segments, chart, widthMetres), chart, widthMetres, filter);
    std::uint64_t counter = 0;
    for (const Segment& segment : segments) {
        for (AirportRecord& record : records) {
            const double distance = segment.calcDistanceTo(record.position);
            if (!(distance < record.distance)) continue;
            record.distance = distance;
            record.order = counter++;
        }
    }
    std::ranges::stable_sort(records, {}, &AirportRecord::order);
    std::vector<int> ids;
    for (const AirportRecord& record : records)
        if (record.distance <= widthMetres / 2) ids.push_back(record.chartIndex);
    return ids;
}
