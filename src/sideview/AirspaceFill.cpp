#include "sideview/AirspaceFill.h"

#include <algorithm>
#include <iostream>
#include <utility>

#include "charts/IChartElementSource.h"
#include "charts/areas/AreaLeaf.h"
#include "charts/areas/AreaNode.h"
#include "charts/elements/AirspaceElement.h"
#include "foundation/clock.h"
#include "foundation/geo/geodesy.h"
#include "foundation/math/isInsidePolygon.h"

namespace {

using Point = irr::core::vector2d<double>;

/// Vertices or samples between two looks at the clock.
constexpr unsigned stepsPerCheck = 10;

Point toFrame(const AirspaceElement& airspace, const ChartPosition& position) {
    const auto place = ChartPosition2Vector3df64(airspace.vertices.front(), position);
    return {place.X, place.Z};
}

/// Those that cover whole countries take long, and some of them say little to a light aircraft.
bool isTooLarge(const AirspaceElement& airspace) {
    constexpr double largeSquareMetres = 1.3451125e11;
    constexpr std::size_t manyVertices = 2000;
    constexpr int highBottomFt = 9999;
    if (airspace.boundingBox.areaSquareMetres <= largeSquareMetres ||
        airspace.vertices.size() <= manyVertices)
        return false;
    const bool endsAboveGround =
        airspace.topFt != AirspaceElement::noLimit && airspace.topReference == AirspaceElement::AGL;
    return airspace.airspaceClass == "G" || endsAboveGround || airspace.bottomFt > highBottomFt;
}

bool isInside(const AirspaceElement& airspace, const PointCall::Examination& examination,
              const ChartPosition& position) {
    const Point point = toFrame(airspace, position), low = examination.polyMin, high = examination.polyMax;
    if (point.X < low.X || point.X > high.X || point.Y < low.Y || point.Y > high.Y) return false;
    return isInsidePolygon(examination.polygon, point);
}

}  // namespace

AirspaceFill::AirspaceFill(IChartElementSource& chart, IsIrrelevant isIrrelevantAirspace, PointCall& call)
    : chart_(chart), isIrrelevantAirspace_(std::move(isIrrelevantAirspace)), call_(call) {}

std::set<int> AirspaceFill::findAreas() const {
    std::set<int> areas;
    for (const ChartPosition& position : call_.positions) hlp_findAreas(IArea::rootIndex, position, areas);
    return areas;
}

void AirspaceFill::hlp_findAreas(int index, const ChartPosition& position, std::set<int>& areas) const {
    const IArea* const area = chart_.getArea(index);
    if (!area || !area->isInside(position)) return;
    if (area->isLeaf())
        areas.insert(index);
    else
        for (const int child : static_cast<const AreaNode*>(area)->getChildren())
            hlp_findAreas(child, position, areas);
}

void AirspaceFill::prepareAirspaceFill() {
    const double start = getSecs();
    PointCall::FillProgress& progress = call_.fillProgress;
    progress.areaIds = findAreas();
    std::cout << "dt: " << getSecs() - start << '\n';
    progress.elementCursor = 0;
    progress.examination.reset();
    call_.filled = true;
    call_.filledFinished = false;
}

bool AirspaceFill::continueAirspaceFill(double budgetSecs) {
    if (call_.filledFinished) return true;
    endSecs_ = getSecs() + budgetSecs;
    PointCall::FillProgress& progress = call_.fillProgress;
    while (!progress.areaIds.empty()) {
        const AreaLeaf* const leaf = chart_.getLeaf(*progress.areaIds.begin());
        if (leaf && !examineLeaf(*leaf)) return false;
        progress.areaIds.erase(progress.areaIds.begin());
        progress.elementCursor = 0;
    }
    call_.filledFinished = true;
    return true;
}

void AirspaceFill::fillAirspaceList() {
    if (call_.filled) return;
    constexpr double budgetSecs = 300;
    prepareAirspaceFill();
    continueAirspaceFill(budgetSecs);
    call_.finishAirspaceFill();
}

bool AirspaceFill::isWanted(const ElementInfo& info) const {
    if (getElementType(info) != IChartElement::AIRSPACE) return false;
    const std::string name(AirspaceElement::staticAirspaceClassNames[readStaticAirspaceClass(info)]);
    return name != "TP" && !isIrrelevantAirspace_(name);
}

bool AirspaceFill::isWanted(const AirspaceElement& airspace) const {
    return !isTooLarge(airspace) && airspace.vertices.size() >= 3 && !airspace.isTrafficPattern() &&
           !isIrrelevantAirspace_(airspace.airspaceClass);
}

bool AirspaceFill::examineLeaf(const AreaLeaf& leaf) {
    PointCall::FillProgress& progress = call_.fillProgress;
    while (progress.elementCursor < leaf.getElements().size()) {
        const int id = leaf.getElements()[progress.elementCursor];
        const bool resumes = progress.examination && progress.examination->elementId == id;
        if (!resumes) {
            if (!isWanted(leaf.getElementInfos()[progress.elementCursor]) ||
                !progress.examinedElementIds.insert(id).second) {
                ++progress.elementCursor;
                continue;
            }
            progress.examination = {.elementId = id};
        }
        const auto* const airspace = elementCast<AirspaceElement>(chart_.getChartElement(id));
        if (airspace && isWanted(*airspace) && !examine(*airspace, *progress.examination)) return false;
        progress.examination.reset();
        ++progress.elementCursor;
        if (isTimeUp()) return false;
    }
    return true;
}

bool AirspaceFill::examine(const AirspaceElement& airspace, PointCall::Examination& examination) {
    if (!convertVertices(airspace, examination)) return false;
    while (examination.pointCursor < call_.count) {
        const std::uint32_t sample = examination.pointCursor++;
        const bool inside = isInside(airspace, examination, call_.positions[sample]);
        const bool wasInside = std::exchange(examination.pointInside, inside);
        if (inside && !wasInside)
            call_.crossedAirspaces.push_back({examination.elementId, sample, call_.count - 1});
        if (wasInside && !inside) call_.crossedAirspaces.back().endSample = sample;
        if (sample % stepsPerCheck == 0 && isTimeUp()) return false;
    }
    return true;
}

/// The box begins as the first vertex, which is the origin.
bool AirspaceFill::convertVertices(const AirspaceElement& airspace,
                                   PointCall::Examination& examination) const {
    auto& polygon = examination.polygon;
    Point &low = examination.polyMin, &high = examination.polyMax;
    polygon.reserve(airspace.vertices.size());
    while (polygon.size() < airspace.vertices.size()) {
        const Point& vertex = polygon.emplace_back(toFrame(airspace, airspace.vertices[polygon.size()]));
        low.set(std::min(low.X, vertex.X), std::min(low.Y, vertex.Y));
        high.set(std::max(high.X, vertex.X), std::max(high.Y, vertex.Y));
        if (polygon.size() % stepsPerCheck == 0 && isTimeUp()) return false;
    }
    return true;
}

bool AirspaceFill::isTimeUp() const { return getSecs() > endSecs_; }
