#include "renderers/NDBRenderer.h"

#include "charts/elements/NDBElement.h"
#include "map2d/Map2D.h"
#include "renderers/base/fixes.h"

using namespace irr;

constexpr FixStyle darkNDBs{1.0f, 0xfffba7ff, 1.0f, 0xffc8c8c8, true};
constexpr FixStyle lightNDBs{1.1f, 0xff0012b4, 0.8f, 0xffc8c8c8, false};
constexpr double allNDBsUpTo = 2.5;
constexpr u32 ndbBox3D = 0xffc900d0;

static std::string formatKilohertz(const NDBElement& ndb) {
    return std::to_string(ndb.frequencyKHz) + " kHz";
}

NDBRenderer::NDBRenderer(Context& context)
    : NavaidRenderer(context, allNDBsUpTo, ndbBox3D),
      darkSymbol_(painter_.load("ndb")),
      lightSymbol_(painter_.load("icaoNDB")) {}

const FixStyle& NDBRenderer::getStyle() const { return painter_.getStyle2D() == Dark ? darkNDBs : lightNDBs; }

void NDBRenderer::drawSymbol(const IChartElement& element, Map2D& map, bool grid, float scale) const {
    map.drawSingleMapElement(getSymbol(), element.getPosition(), grid, scale);
}

void NDBRenderer::renderSketch(const IChartElement&, const core::recti& area) {
    painter_.drawSketchSymbol(getSymbol(), area);
}

std::string NDBRenderer::getSubtitle(const IChartElement& element) const {
    return "NDB: " + formatKilohertz(as<NDBElement>(element)) + " ";
}

std::string NDBRenderer::getSelectionListLabel(const IChartElement& element, const units::UnitConverter&) {
    return "NDB: " + as<NDBElement>(element).identifier;
}

std::vector<std::string> NDBRenderer::getSelectionListDetails(const IChartElement& element,
                                                              const units::UnitConverter&, bool) {
    return {formatKilohertz(as<NDBElement>(element))};
}
