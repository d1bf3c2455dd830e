#pragma once

#include "renderers/base/NavaidRenderer.h"

/// Non-directional beacons, with a symbol for the dark style and one for the light ones.
class NDBRenderer final : public NavaidRenderer {
public:
    explicit NDBRenderer(Context& context);

private:
    Look getLook(const IChartElement& element) const override;
    Texts getTexts(const IChartElement& element) const override;

    const Picture darkSymbol_, lightSymbol_;
};
