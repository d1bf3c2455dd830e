#pragma once

#include "charts/editors/ElementFactory.h"
#include "charts/elements/AirwayElement.h"

class AirwayFactory final : public ElementFactory<AirwayElement> {
public:
    void edit(Context& context, IChart& chart, bool isNew, int id,
              const ChartPosition* position) const override;
    std::wstring getName() const override { return L"Airway"; }
};
