#include "procedures/profile/sampleRoute.h"

#include <cmath>

#include "foundation/geo/geodesy.h"
#include "procedures/course/courseLists.h"
#include "procedures/plan/FlightPlan.h"
#include "terrain/PointCall.h"

namespace {

struct PathPoint {
    CourseElement element;
    double distance;  // metres from the start
    IProcedure* procedure;
};

struct Path {
    std::vector<PathPoint> points;
    std::vector<PointCall::TargetLabel> targets;
    double length = 0;
};

Path joinLegs(const FlightPlan& plan) {
    Path path;
    for (auto leg = plan.getProcedureIterator(); leg != plan.getProcedures().end(); ++leg) {
        IProcedure& procedure = **leg;
        for (const CourseElement& element : procedure.getCourseList()) {
            if (!path.points.empty())
                path.length += calcDistance2(path.points.back().element.position, element.position);
            path.points.push_back({element, path.length, &procedure});
        }
        if (procedure.getLocationType() == IProcedure::LOCATION_CHART_ELEMENT)
            path.targets.push_back({path.length, procedure.getLocationChartIndex()});
    }
    return path;
}

void setSample(PointCall& call, std::uint32_t sample, double distance, const PathPoint& from,
               const PathPoint& to) {
    const double apart = to.distance - from.distance;
    const double part = apart >= samePlaceMetres ? (distance - from.distance) / apart : 0.5;
    const ChartPosition &a = from.element.position, &b = to.element.position;
    calcChartPositionFromVector(calcVectorFromChartPositionf64(a.longitude, a.latitude) * (1 - part) +
                                    calcVectorFromChartPositionf64(b.longitude, b.latitude) * part,
                                call.positions[sample].longitude, call.positions[sample].latitude);
    call.flags[sample] = from.element.isEntry;
    call.altitudes[sample] = static_cast<float>(std::lerp(from.element.altitude, to.element.altitude, part));
}

}  // namespace

std::unique_ptr<PointCall> sampleRoute(const FlightPlan& plan, std::uint32_t count,
                                       ITerrainPointCallback* callback) {
    const Path path = joinLegs(plan);
    if (path.points.size() < 2) return nullptr;
    const double spacing = path.length / (count - 1), halfSpacingKm = spacing / 2 / 1000;
    auto call = std::make_unique<PointCall>(callback, count, halfSpacingKm * halfSpacingKm, path.length);
    call->targetLabels = path.targets;

    IProcedure* procedure = path.points.front().procedure;
    const auto markEnd = [&](std::uint32_t sample) {
        if (procedure->isLocationAltitudeMutable())
            call->altitudeMarkers.push_back({sample, procedure, procedure->getLocationAltitude()});
    };
    std::size_t next = 1;
    for (std::uint32_t sample = 0; sample < count; ++sample) {
        const double distance = sample * spacing;
        while (next + 1 < path.points.size() && path.points[next].distance <= distance - samePlaceMetres)
            ++next;
        setSample(*call, sample, distance, path.points[next - 1], path.points[next]);
        if (path.points[next].procedure != procedure) markEnd(sample);
        procedure = path.points[next].procedure;
    }
    markEnd(count - 1);
    return call;
}
