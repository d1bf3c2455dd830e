#pragma once

#include "charts/editors/ElementFactory.h"
#include "charts/elements/AirspaceElement.h"

/// Its editor asks for the airspace, then for each vertex.
class AirspaceFactory final : public ElementFactory<AirspaceElement> {
public:
    void edit(Context& context, IChart& chart, bool isNew, int id,
              const ChartPosition* position) const override;
    std::wstring getName() const override { return L"Airspace"; }
};
