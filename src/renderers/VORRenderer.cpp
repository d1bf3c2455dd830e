/*
 * Supplies the symbol, colours and texts of VOR stations and TACANs, and leaves the drawing to
 * NavaidRenderer. The map style selects the colours, and the kind of station selects the symbol
 * and the wording.
 */
#include "renderers/VORRenderer.h"

#include "charts/elements/VORElement.h"
#include "charts/frequencyText.h"
#include "renderers/base/fixes.h"
#include "renderers/base/texts.h"

using namespace irr;

namespace {

struct VORStyle {
    u32 symbolColor;
    FixStyle fix;
};
constexpr VORStyle lightVORs{0xff0019b4, {0.7f, 0xff0012b4, 0.85f, 0xffffffff, false}};
// Indexed by the painter's 2D style, so the order has to follow that enum. The two light styles
// share one entry.
constexpr VORStyle vstyle[IChartElementRenderer::styleCount] = {
    {0xffffffff, {1.0f, 0xff0000ff, 1.0f, 0xffc8c8c8, true}}, lightVORs, lightVORs};

constexpr int vorWidth = 74, vorHeight = 64;

/// What the pilot tunes: "113.050 / 85X".
std::string formatTuning(const VORElement& vor) {
    // A TACAN is tuned by its channel alone. The others show the frequency, followed by the
    // channel if there is one.
    if (vor.kind == VORElement::TACAN) return vor.tacanChannel;
    return formatMegahertz(vor.frequency) + (vor.tacanChannel.empty() ? "" : " / " + vor.tacanChannel);
}

}  // namespace

VORRenderer::VORRenderer(Context& context)
    : NavaidRenderer(
          context,
          {.priority = 1000, .selectPriority = 102410, .allShownUpTo = 13.5, .boxColour3D = 0xff0076ec}),
      symbols_{painter_.load("vor"), painter_.load("vortac"), painter_.load("vordme"),
               painter_.load("tacan")} {}

VORRenderer::Look VORRenderer::getLook(const IChartElement& element) const {
    const VORStyle& style = vstyle[painter_.getStyle2D()];
    const auto kind = static_cast<std::size_t>(as<VORElement>(element).kind);
    // The pictures stand in the order of the kinds in VORElement. A kind outside that range, also
    // a negative one, falls back to the plain VOR symbol.
    const Picture symbol = kind < symbols_.size() ? symbols_[kind] : symbols_[VORElement::PLAIN_VOR];
    return {style.fix, symbol, style.symbolColor, core::dimension2di(vorWidth, vorHeight)};
}

VORRenderer::Texts VORRenderer::getTexts(const IChartElement& element) const {
    const auto& vor = as<VORElement>(element);
    const std::string tuning = formatTuning(vor);
    return {vor.kind == VORElement::VORDME ? "VOR/DME" : vor.getKindName(), tuning,
            vor.getKindName() + ": " + tuning};
}
