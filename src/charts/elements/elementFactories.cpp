/*
 * Builds, on first use, a table that leads from an element type to its factory, and hands out the
 * same table from then on.
 */
#include "charts/elements/elementFactories.h"

#include <tuple>

#include "charts/editors/AirportFactory.h"
#include "charts/editors/AirspaceFactory.h"
#include "charts/editors/AirwayFactory.h"
#include "charts/editors/GroundGeometryFactory.h"
#include "charts/editors/MarkFactory.h"
#include "charts/editors/NDBFactory.h"
#include "charts/editors/ObstructionFactory.h"
#include "charts/editors/POIFactory.h"
#include "charts/editors/VORFactory.h"
#include "charts/editors/WaypointFactory.h"

template <class... Factories>
static ChartElementFactories makeFactories() {
    static_assert(sizeof...(Factories) == IChartElement::typeCount);
    // Static because the table keeps pointers into the tuple, which must outlive this call.
    static std::tuple<Factories...> factories;
    // Each factory goes to the slot of its own type, so the order of the template arguments
    // doesn't matter, but their types must differ.
    ChartElementFactories byType{};
    ((byType[Factories::type] = &std::get<Factories>(factories)), ...);
    return byType;
}

const ChartElementFactories& getElementFactories() {
    static const ChartElementFactories factories =
        makeFactories<AirspaceFactory, AirwayFactory, ObstructionFactory, WaypointFactory, MarkFactory,
                      NDBFactory, VORFactory, AirportFactory, GroundGeometryFactory, POIFactory>();
    return factories;
}
