/*
 * Walks the chart's tree of areas, draws the elements in the leaves that overlap the view and
 * raises the safe altitude above obstacles. render makes two passes through renderMapElements, the
 * second for obstacles. Each element is first judged by the short info kept in the leaf, and
 * loaded only if it may be drawn or may raise the altitude. The safe altitude passes by reference
 * through the whole walk and never falls, so the caller must set its starting value.
 */
#include "view3d/scene/ChartElements.h"

#include <algorithm>
#include <cmath>

#include "charts/IChart.h"
#include "charts/IChartElementRenderer.h"
#include "charts/areas/AreaLeaf.h"
#include "charts/areas/AreaNode.h"
#include "charts/elements/ObstructionElement.h"
#include "charts/elements/altitudeCodes.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "shell/Context.h"

ViewArea ViewArea::around(ChartPosition centre, double rangeMetres) {
    constexpr double highestLatitude = 89.9, narrowest = 0.0017453281610231236;
    // Degrees of longitude shrink with the cosine: at latitude 60, a range of 1 degree of latitude
    // takes 2 of longitude. Close to a pole the cosine nears 0 and the width would grow without
    // bound, so a constant takes over.
    const double narrowing = std::abs(centre.latitude) > highestLatitude
                                 ? narrowest
                                 : std::cos(centre.latitude / degreesPerRadian);
    const double halfHeight = rangeMetres / metresPerDegree, halfWidth = halfHeight / narrowing;
    // Around 179.5 with a half width of 1, the edges are 178.5 and -179.5, so the western number
    // can be the greater.
    return {{Angle180(centre.longitude - halfWidth), centre.latitude + halfHeight},
            {Angle180(centre.longitude + halfWidth), centre.latitude - halfHeight}};
}

bool ViewArea::isInside(ChartPosition position) const {
    // Counting degrees eastwards from the western edge works across the 180th meridian. With edges
    // 178.5 and -179.5 the area is 2 wide: 179 gives 0.5 and is inside, 178 gives 359.5 and is
    // not.
    const auto eastOfEdge = [&](double longitude) {
        const double degrees = Angle0to360(longitude - northWest.longitude);
        return degrees > 0 ? degrees : 360;
    };
    return eastOfEdge(position.longitude) <= eastOfEdge(southEast.longitude) &&
           position.latitude >= southEast.latitude && position.latitude <= northWest.latitude;
}

void ChartElements::render(const ViewArea& area, double& safeAltitude) const {
    if (!context_.chart) return;
    // A runway covers whatever was drawn before it.
    for (const bool obstacles : {false, true})
        renderMapElements(IArea::rootIndex, area, obstacles, safeAltitude);
}

/// Down the tree, where a list of the leaves would cost an allocation in every frame.
void ChartElements::renderMapElements(int index, const ViewArea& area, bool obstacles,
                                      double& safeAltitude) const {
    const IArea* const part = context_.chart->getArea(index);
    // An area that doesn't overlap ends the walk for everything below it.
    if (!part || !part->Overlap(area.northWest, area.southEast)) return;
    if (!part->isLeaf()) {
        for (const int child : static_cast<const AreaNode*>(part)->getChildren())
            renderMapElements(child, area, obstacles, safeAltitude);
        return;
    }
    const auto& leaf = *static_cast<const AreaLeaf*>(part);
    for (std::size_t i = 0; i < leaf.getElements().size(); ++i) {
        const int id = leaf.getElements()[i];
        // Ids and infos are parallel lists, so one index must serve both.
        const ElementInfo& info = leaf.getElementInfos()[i];
        const bool isObstacle = getElementType(info) == IChartElement::OBSTRUCTION;
        if (isObstacle != obstacles) continue;
        if (isObstacle) raiseAbove(id, info, area, safeAltitude);
        if (isPotentiallyRenderable(id, info)) renderChartElement(id);
    }
}

/// Also above what the view leaves out. Only an obstacle that matters has to be loaded for its place.
void ChartElements::raiseAbove(int id, const ElementInfo& info, const ViewArea& area,
                               double& safeAltitude) const {
    constexpr double clearanceMetres = 61, roundingMetres = 0.1;
    // The info holds a rounded altitude, so the margin keeps an obstacle from being passed over by
    // rounding. One at 100 m is skipped without loading once the safe altitude is at least 161.1
    // m.
    if (decode16BitAltitude(readKindInfo(info)) + roundingMetres + clearanceMetres <= safeAltitude) return;
    const auto* const obstacle = elementCast<ObstructionElement>(context_.chart->getChartElement(id));
    // A leaf may reach beyond the area, so the obstacle's own place decides. The maximum is needed
    // because the margin above lets through some that turn out lower.
    if (obstacle && area.isInside(obstacle->position))
        safeAltitude = std::max(safeAltitude, obstacle->topMslFt * metresPerFoot + clearanceMetres);
}

bool ChartElements::isPotentiallyRenderable(int id, const ElementInfo& info) const {
    IChartElementRenderer* const renderer = context_.getChartElementRenderer(getElementType(info));
    // A type without a renderer passes here; renderChartElement looks again by the loaded
    // element's own type.
    return !renderer || renderer->isPotentiallyRenderable3D(id, view_, info);
}

void ChartElements::renderChartElement(int id) const {
    const IChartElement* const element = context_.chart->getChartElement(id);
    if (!element) return;
    if (IChartElementRenderer* const renderer = context_.getChartElementRenderer(element->getType()))
        renderer->render3D(*element, view_, id);
}
