/*
 * Binds obstructions to their one-form editor; the position may be null, which leaves the
 * coordinates to the form.
 */
#pragma once

#include "charts/editors/ElementFactory.h"
#include "charts/elements/ObstructionElement.h"

class ObstructionFactory final : public ElementFactory<ObstructionElement> {
public:
    void edit(Context& context, IChart& chart, bool isNew, int id,
              const ChartPosition* position) const override;
    std::wstring getName() const override { return L"Obstruction"; }
};
