/*
 * Binds VORs to an editor that takes frequency, station type and usage on a single form.
 */
#pragma once

#include "charts/editors/ElementFactory.h"
#include "charts/elements/VORElement.h"

class VORFactory final : public ElementFactory<VORElement> {
public:
    void edit(Context& context, IChart& chart, bool isNew, int id,
              const ChartPosition* position) const override;
    std::wstring getName() const override { return L"VOR"; }
};
