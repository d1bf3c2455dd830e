/*
 * Projects the two corrected thresholds of a runway to the screen and draws from them its lights,
 * its surface and, on near maps, a dashed line outwards from both ends. Thresholds does the
 * projection, AirportPainter paints lights and surface, and addDesignator hands the names of the
 * ends to the map as labels. The two drawing methods don't depend on each other. drawCentreLines
 * isn't const because it fills strip_ anew for each line.
 */
#include "renderers/airport/RunwayLayer.h"

#include <array>

#include "charts/elements/AirportElement.h"
#include "charts/elements/airport/runwayGeometry.h"
#include "foundation/geo/units.h"
#include "foundation/text/UnitConverter.h"
#include "foundation/text/utf8.h"
#include "graphics/drawing/Drawer2D.h"
#include "map2d/Map2D.h"
#include "map2d/view/pixels.h"
#include "renderers/airport/IAirportStyle.h"
#include "shell/Context.h"

using namespace irr;

namespace {

constexpr u32 centreLineColour = 0xff00ff00;
constexpr double centreLinesBelow = 2.5;  // zoom measure
// Keeps the division by metres per pixel in drawCentreLines away from zero and from lengths that
// are absurdly large.
constexpr double finestMetresPerPixel = 1e-8;
constexpr double centreLineWidthShare = 0.005, dashesPerScreenMeasure = 40;

// Both forms are kept because labels are anchored by chart position, while lights, surfaces and
// centre lines need pixels. Index 0 and 1 are the runway's ends in both arrays.
struct Thresholds {
    Thresholds(const RunwayLayer::Job& job, const Runway& runway) {
        selectAndCorrectThresholdPositions(job.airport, runway, positions[0], positions[1]);
        for (const int end : {0, 1}) points[end] = job.map.calcScreenCoordinatesf32(positions[end], job.grid);
    }

    std::array<ChartPosition, 2> positions;
    std::array<core::vector2df, 2> points;
};

void addDesignator(const RunwayLayer::Job& job, std::size_t runwayIndex, int end, ChartPosition anchor,
                   bool alwaysShow) {
    if (!job.withLabels) return;
    const Runway& runway = job.airport.runways[runwayIndex];
    double bearingDeg = 0;
    // The fan repeats after three runways: indices 0, 1 and 2 give -5, 5 and 15 degrees, and index
    // 3 gives -5 again.
    selectRunwayDirection(runway, end == 0, bearingDeg);
    // Those of parallel runways begin a little apart, so that the solver can tell which way to move them.
    const double fanDeg = -5.0 + 10.0 * static_cast<double>(runwayIndex % 3);

    const bool raster = hasRaster(job.map);
    job.map.addRGDText(
        convertUtf8ToWString(getRunwayEndLabel(runway, end == 0)),
        {.anchor = anchor, .angle = bearingDeg + 180 + fanDeg, .side = LabelPlace::Side::OfMap},
        {.color = job.style.getRunwayLabelColor(raster),
         .backgroundColor = job.style.getRunwayLabelBgColor(raster),
         .alwaysShow = alwaysShow,
         .withBackground = true});
}

}  // namespace

bool hasRaster(const Map2D& map) { return map.getOptions().bgType != MapOptions::Background::None; }

RunwayLayer::RunwayLayer(const ElementPainter& painter)
    : painter_(painter), pieces_(painter), dashes_(painter.load("finalLine")) {
    // drawCentreLines assigns the two points by index, so they have to exist before its first
    // call.
    strip_.set_used(2);
}

void RunwayLayer::drawRunways(const Job& job) const {
    const std::vector<Runway>& runways = job.airport.runways;
    const int symbolSize = job.map.getSymbolSize();
    // The lights of all runways come first, in a loop of their own, so that they can't cover the
    // surface of a runway that crosses.
    for (const Runway& runway : runways) {
        const Thresholds ends(job, runway);
        pieces_.drawLights(runway, roundToPixel(ends.points[0]), roundToPixel(ends.points[1]), symbolSize);
    }
    for (std::size_t i = 0; i < runways.size(); ++i) {
        const Thresholds ends(job, runways[i]);
        pieces_.drawSurface(runways[i], roundToPixel(ends.points[0]), roundToPixel(ends.points[1]),
                            symbolSize);
        for (const int end : {0, 1}) addDesignator(job, i, end, ends.positions[end], false);
    }
}

void RunwayLayer::drawCentreLines(const Job& job) {
    const double metresPerPixel = job.map.getView().getMetresPerPixel();
    if (metresPerPixel <= finestMetresPerPixel || job.map.currentDegAreaOverScreenArea() >= centreLinesBelow)
        return;
    const bool inMiles = painter_.context.unitConverter->getDefaultUnit(units::DISTANCE) == units::NM;
    // At 50 m per pixel, 10 NM are 18520 m and the line gets about 370 pixels.
    const auto length = static_cast<float>(10 * (inMiles ? metresPerNauticalMile : 1000) / metresPerPixel);
    const auto width = static_cast<float>(centreLineWidthShare * painter_.screenMeasure);
    const auto dashesPerPixel = static_cast<float>(dashesPerScreenMeasure / painter_.screenMeasure);

    for (std::size_t i = 0; i < job.airport.runways.size(); ++i) {
        const Thresholds ends(job, job.airport.runways[i]);
        for (const int end : {0, 1}) {
            // Irrlicht leaves a zero vector as it is, so the line has no length if both ends fall
            // on the same point.
            const core::vector2df outwards = (ends.points[end] - ends.points[1 - end]).normalize();
            strip_[0] = ends.points[end];
            strip_[1] = ends.points[end] + outwards * length;
            painter_.drawer.drawPolygon(strip_, centreLineColour, width, dashesPerPixel, dashes_, false, 0.5f,
                                        true);
            // The far end is known only in pixels and has to go back to a chart position, with the
            // same grid flag as on the way there.
            addDesignator(job, i, end, job.map.calcChartPositionFromScreenCoordinates(strip_[1], job.grid),
                          true);
        }
    }
}
