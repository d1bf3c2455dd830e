#pragma once

#include "charts/editors/ElementFactory.h"
#include "charts/elements/AirportElement.h"

/// Its editor asks for the airport, then for each runway, then for each frequency.
class AirportFactory final : public ElementFactory<AirportElement> {
public:
    void edit(Context& context, IChart& chart, bool isNew, int id,
              const ChartPosition* position) const override;
    std::wstring getName() const override { return L"Airport"; }
};
