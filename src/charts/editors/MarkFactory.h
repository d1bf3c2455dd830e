/*
 * Binds marks to their one-form editor; a null position presets nothing, so the form supplies the
 * place.
 */
#pragma once

#include "charts/editors/ElementFactory.h"
#include "charts/elements/MarkElement.h"

class MarkFactory final : public ElementFactory<MarkElement> {
public:
    void edit(Context& context, IChart& chart, bool isNew, int id,
              const ChartPosition* position) const override;
    std::wstring getName() const override { return L"Mark"; }
};
