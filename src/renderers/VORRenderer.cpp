#include "renderers/VORRenderer.h"

#include "charts/elements/VORElement.h"
#include "graphics/drawing/Drawer2D.h"
#include "map2d/Map2D.h"
#include "renderers/base/fixes.h"
#include "renderers/base/texts.h"

using namespace irr;

namespace {

struct VORStyle {
    u32 symbolColor;
    FixStyle fix;
};
constexpr VORStyle lightVORs{0xff0019b4, {0.7f, 0xff0012b4, 0.85f, 0xffffffff, false}};
constexpr VORStyle vstyle[IChartElementRenderer::styleCount] = {
    {0xffffffff, {1.0f, 0xff0000ff, 1.0f, 0xffc8c8c8, true}}, lightVORs, lightVORs};

constexpr double allVORsUpTo = 13.5;
constexpr u32 vorBox3D = 0xff0076ec;
constexpr int vorWidth = 74, vorHeight = 64;

/// What the pilot tunes: "113.050 / 85X".
std::string formatTuning(const VORElement& vor) {
    if (vor.kind == VORElement::TACAN) return vor.tacanChannel;
    return formatMegahertz(vor.frequency) + (vor.tacanChannel.empty() ? "" : " / " + vor.tacanChannel);
}

}  // namespace

VORRenderer::VORRenderer(Context& context)
    : NavaidRenderer(context, allVORsUpTo, vorBox3D),
      symbols_{painter_.load("vor"), painter_.load("vortac"), painter_.load("vordme"),
               painter_.load("tacan")} {}

VORRenderer::Picture VORRenderer::getSymbol(const IChartElement& element) const {
    const auto kind = static_cast<std::size_t>(as<VORElement>(element).kind);
    return kind < symbols_.size() ? symbols_[kind] : symbols_[VORElement::PLAIN_VOR];
}

const FixStyle& VORRenderer::getStyle() const { return vstyle[painter_.getStyle2D()].fix; }

void VORRenderer::drawSymbol(const IChartElement& element, Map2D& map, bool grid, float scale) const {
    painter_.drawer.setColor(vstyle[painter_.getStyle2D()].symbolColor);
    map.drawSingleMapElement(getSymbol(element), element.getPosition(), grid, scale,
                             core::dimension2di(vorWidth, vorHeight));
    painter_.drawer.setColor(ElementPainter::white);
}

void VORRenderer::renderSketch(const IChartElement& element, const core::recti& area) {
    painter_.drawSketchSymbol(getSymbol(element), area, ElementPainter::white, double{vorHeight} / vorWidth);
}

std::string VORRenderer::getSubtitle(const IChartElement& element) const {
    const auto& vor = as<VORElement>(element);
    return vor.getKindName() + ": " + formatTuning(vor);
}

std::string VORRenderer::getSelectionListLabel(const IChartElement& element, const units::UnitConverter&) {
    const auto& vor = as<VORElement>(element);
    return (vor.kind == VORElement::VORDME ? "VOR/DME" : vor.getKindName()) + ": " + vor.identifier;
}

std::vector<std::string> VORRenderer::getSelectionListDetails(const IChartElement& element,
                                                              const units::UnitConverter&, bool) {
    return {formatTuning(as<VORElement>(element))};
}
