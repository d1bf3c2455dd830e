/*
 * Holds what the element renderers have in common: reading an element's static data, asking
 * whether it is a procedure's target, testing taps on the 2D map and labelling fixes in the 3D
 * view. Both the tap test and the label first check that the place is in view.
 */
#include "renderers/base/ElementRenderer.h"

#include <cstdlib>

#include "foundation/geo/geodesy.h"
#include "map2d/Map2D.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"
#include "view3d/Map3D.h"

using namespace irr;

ElementInfo ElementRenderer::getInfo(const IChartElement& element) {
    ElementInfo info{};
    element.writeStaticData(info);
    return info;
}

bool ElementRenderer::isTarget(int id) const {
    const ProcedureManager* const plan = painter_.context.procedureManager;
    // Without a procedure manager, nothing is a target.
    return plan && plan->isProcedureTarget(id);
}

bool ElementRenderer::isOverSymbol(const Map2D& map, ChartPosition position, core::vector2di tap,
                                   double reach) {
    // The reach spans a square around the symbol, not a circle. With a reach of 20, an offset of
    // (20, -20) is a hit and (21, 0) a miss.
    const core::vector2di offset = tap - map.calcScreenCoordinates(position, false);
    return isInPanel(map, tap) && std::abs(offset.X) <= reach && std::abs(offset.Y) <= reach;
}

bool ElementRenderer::isInPanel(const Map2D& map, core::vector2di tap) {
    // Taps count from the panel's top left corner. The borders are excluded: in a panel 800 wide,
    // X may run from 1 to 799.
    return tap.X > 0 && tap.X < map.getView().getWidth() && tap.Y > 0 && tap.Y < map.getView().getHeight();
}

std::optional<double> ElementRenderer::getDistanceInView(const Map3D& map, ChartPosition position) {
    const double distance = calcDistance2(map.getPosition(), position);
    // An element exactly at the view range is already out. The distance is returned so that
    // addFixLabel can pass it on without calculating it again.
    return distance < map.getViewRange() ? std::optional(distance) : std::nullopt;
}

void ElementRenderer::addFixLabel(const IChartElement& element, Map3D& map, video::SColor boxColour) const {
    const std::optional<double> distance = getDistanceInView(map, element.getPosition());
    if (!distance) return;
    // renderLabel takes the colours by address, so black needs a variable here.
    const video::SColor textColour = ElementPainter::black;
    map.renderLabel(element.getIndicatedLabel(false, *painter_.context.unitConverter), element.getPosition(),
                    map.getAltitude(), map.getAltitude() + 1, 0, false, &textColour, true, &boxColour,
                    *distance);
}
