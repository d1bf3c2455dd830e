#pragma once

#include "charts/editors/ElementFactory.h"
#include "charts/elements/GroundGeometryElement.h"

/// Its editor asks for the element, then for each vertex.
class GroundGeometryFactory final : public ElementFactory<GroundGeometryElement> {
public:
    void edit(Context& context, IChart& chart, bool isNew, int id,
              const ChartPosition* position) const override;
    std::wstring getName() const override { return L"GroundGeometry"; }
};
