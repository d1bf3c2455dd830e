/*
 * Binds points of interest to their editor, which offers the element's own kinds as a choice.
 */
#pragma once

#include "charts/editors/ElementFactory.h"
#include "charts/elements/POIElement.h"

class POIFactory final : public ElementFactory<POIElement> {
public:
    void edit(Context& context, IChart& chart, bool isNew, int id,
              const ChartPosition* position) const override;
    std::wstring getName() const override { return L"POI"; }
};
