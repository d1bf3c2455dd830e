/*
 * Draws an airport into a given rectangle, as a diagram of its runways where that is worthwhile
 * and as a plain symbol otherwise. A diagram begins with a Layout, which fixes scale and symbol
 * size for the steps that follow. Lights come first, then surfaces, pattern arrows, designators,
 * the closed sign and the reference point, each over the former. Designators are first collected
 * as boxes and pushed apart, then drawn in a second loop.
 */
#include "renderers/airport/AirportSketcher.h"

#include <algorithm>
#include <cmath>

#include "charts/elements/airport/runwayGeometry.h"
#include "charts/elements/airport/runways.h"
#include "foundation/math/angles.h"
#include "foundation/text/utf8.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/fonts/FontScope.h"
#include "map2d/labels/OverlapPreventer.h"
#include "shell/Context.h"

using namespace irr;

constexpr u32 estimatedColour = 0xffff5858, doubtfulColour = 0xffffff21, surveyedColour = 0xff58ff58;
constexpr double diagramShare = 0.7;               // of the area
constexpr double referencePointShare = 0.0474342;  // of the screen's measure
constexpr float arrowFoot = 14.0f / 128;           // from the left of its picture
constexpr int solverPasses = 5;
constexpr int designatorMargin = 1;  // pixels; without it "18" and "07C" side by side read as one

struct AirportSketcher::Layout {
    core::recti area;
    double pixelsPerMetre;
    int symbolSize;

    core::vector2di place(const RunwaySketch& runway, int end) const {
        return AirportPainter::place(end == 0 ? runway.end0 : runway.end1, area.getCenter(), pixelsPerMetre);
    }
};

static bool isWorthADiagram(const std::vector<Runway>& runways) {
    // No runway gives false and several give true; a single one must be longer than a pad.
    if (runways.size() != 1) return runways.size() > 1;
    return isLongerThanAPad(runways[0]);
}

static video::SColor getAccuracyColour(const AirportElement& airport, const Runway& runway, int end) {
    if (!runway.hasThreshold(end == 0)) return estimatedColour;
    // The lesser of the two accuracies counts, so a good runway record cannot make up for a poor
    // airport one.
    return std::min(airport.accuracy, runway.accuracy) < MEDIUM_ACCURACY ? doubtfulColour : surveyedColour;
}

/// Below 1 where the designators of many runways would hide a small diagram.
static float getDesignatorScale(const AirportSketch& sketch, const FlexibleFont& font,
                                const core::recti& area) {
    constexpr float coveredShare = 0.05f, smallestScale = 0.65f;
    // Two labels per runway, each taken to be as large as "00L". An area of 300 by 200 allows
    // 3000; with a label area of 300, 6 runways cover 3600, so the scale is sqrt(3000 / 3600),
    // about 0.91.
    const auto covered = 2 * sketch.getRunwaySketches().size() * font.getDimension(L"00L").getArea();
    const float allowed = coveredShare * static_cast<float>(area.getArea());
    if (static_cast<float>(covered) <= allowed) return 1;
    // The root is taken because the covered area shrinks with the square of the scale. In the same
    // example 12 runways would need 0.645 and get 0.65.
    return std::max(smallestScale, std::sqrt(allowed / static_cast<float>(covered)));
}

AirportSketcher::AirportSketcher(const ElementPainter& painter)
    : painter_(painter),
      pieces_(painter),
      patternArrow_(painter.load("patternArrow")),
      referencePoint_(painter.load("georef")) {}

void AirportSketcher::draw(const AirportElement& airport, const core::recti& area) const {
    // drawDiagram dereferences the sketch, so it may be called just after this null test.
    if (airport.getSketch() && isWorthADiagram(airport.runways))
        drawDiagram(airport, area);
    else
        drawSymbol(airport, area);
}

void AirportSketcher::drawSymbol(const AirportElement& airport, const core::recti& area) const {
    const int side = painter_.getSketchSide(area.getSize());
    // The fill is fixed to false, so this symbol does not tell whether a runway is hard.
    pieces_.drawDisc(airport.towered, false, area.getCenter(), side);
    pieces_.drawUses(airport, area.getCenter(), side);
    pieces_.drawClosedSign(airport, area.getCenter(), side);
}

void AirportSketcher::drawDiagram(const AirportElement& airport, const core::recti& area) const {
    const AirportSketch& sketch = *airport.getSketch();
    // For an area of 200 by 100 the symbol size comes from 140 by 70, while the position factor is
    // given the full area.
    const Layout layout{area, sketch.calculatePositionFactor(area),
                        painter_.getSketchSide({static_cast<int>(diagramShare * area.getWidth()),
                                                static_cast<int>(diagramShare * area.getHeight())})};
    const std::vector<RunwaySketch>& runways = sketch.getRunwaySketches();
    for (const RunwaySketch& each : runways)
        pieces_.drawLights(*each.runway, layout.place(each, 0), layout.place(each, 1), layout.symbolSize);
    for (const RunwaySketch& each : runways)
        pieces_.drawSurface(*each.runway, layout.place(each, 0), layout.place(each, 1), layout.symbolSize);
    for (const RunwaySketch& each : runways) drawPatternArrows(each, layout);
    drawDesignators(airport, layout);
    pieces_.drawClosedSign(airport, area.getCenter(), layout.symbolSize);
    painter_.drawCentred(referencePoint_, area.getCenter(),
                         static_cast<int>(referencePointShare * painter_.screenMeasure));
}

/// Each begins where a take-off leaves the runway, at its far end. The picture turns right.
void AirportSketcher::drawPatternArrows(const RunwaySketch& runway, const Layout& layout) const {
    const core::vector3d<double> along = runway.end1 - runway.end0;
    // X before Z gives a bearing clockwise from north: where end1 lies due east of end0, Z is 0
    // and the result is 90.
    const double bearingDeg = std::atan2(along.X, along.Z) * degreesPerRadian;
    const int side = layout.symbolSize / 2;
    for (const int end : {0, 1}) {
        const RunwayEnd::TrafficPattern pattern = runway.runway->ends[end].trafficPattern;
        const bool isLeft = pattern == RunwayEnd::LEFT_HAND;
        if (!isLeft && pattern != RunwayEnd::RIGHT_HAND) continue;
        painter_.drawer.setMirroring(isLeft, false);
        // The arrow's foot sits on the opposite end, hence 1 - end. At a bearing of 90 the angle
        // is -90 for end 0 and 180 - 90 = 90 for end 1, half a turn apart. Mirroring moves the
        // foot to the other side of the picture, to 1 - 14 / 128, about 0.89.
        painter_.draw(patternArrow_, layout.place(runway, 1 - end), {side, side},
                      {isLeft ? 1 - arrowFoot : arrowFoot, 1}, ElementPainter::white,
                      static_cast<float>(180 * end - bearingDeg));
        painter_.drawer.setMirroring(isLeft, false);  // undoes it
    }
}

void AirportSketcher::drawDesignators(const AirportElement& airport, const Layout& layout) const {
    FlexibleFont* const font = painter_.context.getFlexibleFont();
    if (!font) return;
    FontScope scope(*font);
    // Set before the boxes are measured below, so that they fit the scaled text.
    scope.setScale(getDesignatorScale(*airport.getSketch(), *font, layout.area));

    std::vector<std::pair<std::wstring, video::SColor>> designators;  // by the id of their box
    OverlapPreventer boxes;
    for (const RunwaySketch& each : airport.getSketch()->getRunwaySketches()) {
        for (const int end : {0, 1}) {
            std::wstring text = convertUtf8ToWString(getRunwayEndLabel(*each.runway, end == 0));
            const core::dimension2di size(font->getDimension(text.c_str()));
            const core::vector2di corner = layout.place(each, end) - core::vector2di(size) / 2;
            const core::recti box(corner - designatorMargin,
                                  corner + core::vector2di(size) + designatorMargin);
            // Must come before the designator is appended: size() is then the index that the
            // designator is about to get.
            boxes.emplace_back(toRectf64(box), nullptr, static_cast<int>(designators.size()), 1);
            designators.emplace_back(std::move(text), getAccuracyColour(airport, *each.runway, end));
        }
    }
    boxes.overlapSolver(solverPasses);

    for (const OverlapRecord& record : boxes) {
        const auto& [text, colour] = designators[record.id];
        const core::recti taken = toRects32(record.rectangle);
        // Takes the margin off again, so two boxes that just touch leave 2 pixels between the
        // drawn designators.
        const core::recti box(taken.UpperLeftCorner + designatorMargin,
                              taken.LowerRightCorner - designatorMargin);
        // Both the box and its text are clipped to the area, since the solver may have pushed them
        // over its edge.
        painter_.driver.draw2DRectangle(colour, box, &layout.area);
        font->draw(text.c_str(), box, ElementPainter::black, false, false, &layout.area);
    }
}
