/*
 * Binds NDBs to an editor that asks for radio data and usage on a single form.
 */
#pragma once

#include "charts/editors/ElementFactory.h"
#include "charts/elements/NDBElement.h"

class NDBFactory final : public ElementFactory<NDBElement> {
public:
    void edit(Context& context, IChart& chart, bool isNew, int id,
              const ChartPosition* position) const override;
    std::wstring getName() const override { return L"NDB"; }
};
