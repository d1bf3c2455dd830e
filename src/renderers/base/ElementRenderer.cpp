#include "renderers/base/ElementRenderer.h"

#include <cstdlib>

#include "map2d/Map2D.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"

using namespace irr;

ElementInfo ElementRenderer::getInfo(const IChartElement& element) {
    ElementInfo info{};
    element.writeStaticData(info);
    return info;
}

bool ElementRenderer::isTarget(int id) const {
    const ProcedureManager* const plan = painter_.context.procedureManager;
    return plan && plan->isProcedureTarget(id);
}

bool ElementRenderer::isOverSymbol(const Map2D& map, ChartPosition position, core::vector2di tap,
                                   double reach) {
    const core::vector2di offset = tap - map.calcScreenCoordinates(position, false);
    return isInPanel(map, tap) && std::abs(offset.X) <= reach && std::abs(offset.Y) <= reach;
}

bool ElementRenderer::isInPanel(const Map2D& map, core::vector2di tap) {
    return tap.X > 0 && tap.X < map.getView().getWidth() && tap.Y > 0 && tap.Y < map.getView().getHeight();
}
