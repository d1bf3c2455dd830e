/*
 * Supplies what is particular to NDBs, the symbol, style and texts, and leaves the drawing to
 * NavaidRenderer, which gets the priorities and zoom limit once, at construction.
 */
#include "renderers/NDBRenderer.h"

#include "charts/elements/NDBElement.h"
#include "renderers/base/fixes.h"

constexpr FixStyle darkNDBs{1.0f, 0xfffba7ff, 1.0f, 0xffc8c8c8, true};
constexpr FixStyle lightNDBs{1.1f, 0xff0012b4, 0.8f, 0xffc8c8c8, false};

NDBRenderer::NDBRenderer(Context& context)
    : NavaidRenderer(
          context,
          {.priority = 900, .selectPriority = 102210, .allShownUpTo = 2.5, .boxColour3D = 0xffc900d0}),
      darkSymbol_(painter_.load("ndb")),
      lightSymbol_(painter_.load("icaoNDB")) {}

NDBRenderer::Look NDBRenderer::getLook(const IChartElement&) const {
    return painter_.getStyle2D() == Dark ? Look{darkNDBs, darkSymbol_} : Look{lightNDBs, lightSymbol_};
}

// A frequency of 345 gives "NDB", "345 kHz" and "NDB: 345 kHz ", with a trailing space in the
// last.
NDBRenderer::Texts NDBRenderer::getTexts(const IChartElement& element) const {
    const std::string tuning = std::to_string(as<NDBElement>(element).frequencyKHz) + " kHz";
    return {"NDB", tuning, "NDB: " + tuning + " "};
}
