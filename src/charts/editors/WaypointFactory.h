/*
 * Binds waypoints to their one-form editor; a given position goes into the file before the form is
 * shown.
 */
#pragma once

#include "charts/editors/ElementFactory.h"
#include "charts/elements/WaypointElement.h"

class WaypointFactory final : public ElementFactory<WaypointElement> {
public:
    void edit(Context& context, IChart& chart, bool isNew, int id,
              const ChartPosition* position) const override;
    std::wstring getName() const override { return L"Waypoint"; }
};
