#pragma once

#include <array>

#include "renderers/base/NavaidRenderer.h"

/// VOR, VORTAC, VOR/DME and TACAN, each with its symbol.
class VORRenderer final : public NavaidRenderer {
public:
    explicit VORRenderer(Context& context);

private:
    Look getLook(const IChartElement& element) const override;
    Texts getTexts(const IChartElement& element) const override;

    const std::array<Picture, 4> symbols_;  // by VORElement::Kind
};
