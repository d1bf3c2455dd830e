/*
 * Creates a renderer for each element type listed here, owns it in renderers_, and enters a plain
 * pointer to it in a table that belongs to the caller. The table must outlive this object, since
 * the destructor writes to it.
 */
#include "renderers/ElementRenderers.h"

#include "renderers/AirwayRenderer.h"
#include "renderers/GroundGeometryRenderer.h"
#include "renderers/MarkRenderer.h"
#include "renderers/NDBRenderer.h"
#include "renderers/ObstructionRenderer.h"
#include "renderers/POIRenderer.h"
#include "renderers/VORRenderer.h"
#include "renderers/WaypointRenderer.h"
#include "renderers/airport/AirportRenderer.h"
#include "renderers/airspace/AirspaceRenderer.h"

ElementRenderers::ElementRenderers(Context& context, Table& table) : table_(table) {
    const auto add = [&](IChartElement::Type type, std::unique_ptr<IChartElementRenderer> renderer) {
        // The pointer is to the renderer itself, not to its place in the vector, so it stays valid
        // when the vector grows.
        table[type] = renderers_.emplace_back(std::move(renderer)).get();
    };
    add(IChartElement::AIRSPACE, std::make_unique<AirspaceRenderer>(context));
    add(IChartElement::VOR, std::make_unique<VORRenderer>(context));
    add(IChartElement::AIRPORT, std::make_unique<AirportRenderer>(context));
    add(IChartElement::OBSTRUCTION, std::make_unique<ObstructionRenderer>(context));
    add(IChartElement::AIRWAY_SEGMENT, std::make_unique<AirwayRenderer>(context));
    add(IChartElement::WAYPOINT, std::make_unique<WaypointRenderer>(context));
    add(IChartElement::MARK, std::make_unique<MarkRenderer>(context));
    add(IChartElement::NDB, std::make_unique<NDBRenderer>(context));
    add(IChartElement::GROUNDGEOMETRY, std::make_unique<GroundGeometryRenderer>(context));
    add(IChartElement::POI, std::make_unique<POIRenderer>(context));
}

// Runs before renderers_ is destroyed, so the table never holds pointers to deleted renderers. It
// clears the whole table, not just the types entered above.
ElementRenderers::~ElementRenderers() { table_.fill(nullptr); }
