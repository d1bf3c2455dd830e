#include "procedures/approach/ApproachPreview.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "charts/elements/AirportElement.h"
#include "graphics/drawing/Drawer2D.h"
#include "procedures/approach/AppRunway.h"
#include "procedures/approach/boxIntersection.h"
#include "procedures/course/flatMap.h"
#include "procedures/ownAircraft.h"
#include "shell/Context.h"

using namespace irr;

/// The area as the airport's sketch fills it: north up, the airport's position in the middle.
struct ApproachPreview::View {
    View(const AirportSketch& sketch, const core::recti& area)
        : area(area),
          origin(sketch.getOrigin()),
          pixelsPerMetre(sketch.calculatePositionFactor(area)),
          symbolSize(static_cast<int>(0.2 * std::floor(std::sqrt(area.getArea())))),
          symbolReach(static_cast<int>(symbolSize * std::numbers::sqrt2 / 2 + 1)) {}

    core::vector2di toPixel(FlatVector fromOrigin) const {
        const FlatVector offset = fromOrigin * pixelsPerMetre;
        return area.getCenter() + core::vector2di(static_cast<int>(offset.X), static_cast<int>(-offset.Y));
    }

    /// No farther from the airport than a symbol in a corner would be.
    bool covers(const ChartPosition& position) const {
        const core::vector2di corner = area.UpperLeftCorner + symbolReach - area.getCenter();
        const ChartPosition inCorner = fromFlat(origin, FlatVector(corner.X, corner.Y) / pixelsPerMetre);
        return calcDistance2(origin, position) <= calcDistance2(origin, inCorner);
    }

    const core::recti area;
    const ChartPosition origin;
    const double pixelsPerMetre;
    const int symbolSize;
    const int symbolReach;  // from its middle, however it is turned
};

ApproachPreview::ApproachPreview(Context& context)
    : context_(context),
      arrow_(context.getPicture("media/runArrow.png")),
      aircraft_(context.getPicture("media/plane.png")) {}

void ApproachPreview::render(const AirportElement& airport, const AppRunway& runway,
                             const core::recti& area) const {
    if (!airport.getSketch()) return;
    const View view(*airport.getSketch(), area);
    if (!(view.pixelsPerMetre > 0)) return;
    context_.drawer->setColor(0xFFFFFFFF);
    renderArrow(view, airport, runway);
    if (const std::optional<ChartPosition> position = findOwnPosition(*context_.sensorManager))
        renderAircraft(view, *position, findOwnHeading(*context_.sensorManager).value_or(0));
}

void ApproachPreview::renderArrow(const View& view, const AirportElement& airport,
                                  const AppRunway& runway) const {
    const auto& sketches = airport.getSketch()->getRunwaySketches();
    const auto sketch = std::ranges::find(sketches, &runway.getRunway(airport), &RunwaySketch::runway);
    if (sketch == sketches.end()) return;  // it isn't drawn, and may lie outside of the area
    FlatVector threshold(sketch->end0.X, sketch->end0.Z), farThreshold(sketch->end1.X, sketch->end1.Z);
    if (!runway.isEnd0) std::swap(threshold, farThreshold);
    const double course = courseOf(farThreshold - threshold);
    const core::vector2df beforeTip(0.5f, -0.2f);
    context_.drawer->draw(arrow_, view.toPixel(threshold), {view.symbolSize, view.symbolSize},
                          static_cast<float>(-course), beforeTip);
}

void ApproachPreview::renderAircraft(const View& view, const ChartPosition& position, double heading) const {
    const core::vector2di place = view.covers(position)
                                      ? view.toPixel(toFlat(view.origin, position))
                                      : renderBoxAtBorder(view, calcBearing2(view.origin, position));
    context_.drawer->draw(aircraft_, place, {view.symbolSize, view.symbolSize}, static_cast<float>(-heading),
                          {0.5f, 0.5f});
}

core::vector2di ApproachPreview::renderBoxAtBorder(const View& view, double bearing) const {
    using Point = core::vector2d<double>;
    const auto toPoint = [](core::vector2di pixel) { return Point(pixel.X, pixel.Y); };
    const auto toPixel = [](Point point) {
        return core::vector2di(static_cast<int>(point.X), static_cast<int>(point.Y));
    };
    const Point outwards(directionOf(bearing).X, -directionOf(bearing).Y);
    const Point reach(view.symbolReach, view.symbolReach);
    const core::rect<double> area(toPoint(view.area.UpperLeftCorner), toPoint(view.area.LowerRightCorner));
    const Point onBorder = boxIntersection(area, area.getCenter(), outwards);
    const Point middle = boxIntersection<double>({onBorder - reach, onBorder + reach}, onBorder, -outwards);

    const core::recti box(toPixel(middle - reach), toPixel(middle + reach));
    video::IVideoDriver& driver = *context_.device->getVideoDriver();
    driver.draw2DRectangle(video::SColor(100, 255, 255, 255), box);
    driver.draw2DRectangleOutline(box, video::SColor(255, 0, 0, 0));
    return toPixel(middle);
}
