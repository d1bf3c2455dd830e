#include "charts/IChartElementRenderer.h"

#include "charts/IChartElement.h"
#include "foundation/text/utf8.h"

std::string IChartElementRenderer::getSelectionListLabel(const IChartElement& element,
                                                         const units::UnitConverter& converter) {
    return element.getIndicatedLabel(false, converter);
}

IChartElementRenderer::Titles IChartElementRenderer::getTitles(const IChartElement& element,
                                                               const units::UnitConverter& converter) {
    return {convertUtf8ToWString(element.getIndicatedLabel(false, converter)), {}};
}
