#include "map2d/overlays/TrafficLayer.h"

#include "foundation/text/UnitConverter.h"
#include "graphics/fonts/FlexibleFont.h"
#include "map2d/view/pixels.h"
#include "panels/PanelManager.h"
#include "panels/numberText.h"
#include "sensors/core/SensorManager.h"
#include "sensors/core/trafficWarning.h"
#include "sensors/records/Traffic_Data.h"
#include "shell/Context.h"

using namespace irr;

constexpr u32 symbolColour = 0xff87a3ff;
constexpr u32 plateColour = 0xc8000000;  // red and green figures are lost on terrain of their own colour
constexpr float altitudeScale = 0.75f, callSignScale = 0.5f;
constexpr double smallSymbolsFrom = 15;  // see MapView::currentDegAreaOverScreenArea()

video::SColor getTrafficColour(double relativeAltitudeMetres, const MapStyle& style) {
    const double beyondClose = std::abs(relativeAltitudeMetres) - 46;
    return {255, static_cast<u32>(style.nearLevel * std::clamp(2 - beyondClose / 91.5, 0.0, 1.0)),
            static_cast<u32>(style.farLevel * std::clamp(beyondClose / 61 - 0.5, 0.0, 1.0)), 0};
}

TrafficLayer::TrafficLayer(const MapScene& scene)
    : scene_(scene),
      text_(scene.context),
      symbol_(scene.getPicture("traffic")),
      ring_(scene.getPicture("traffic3d")) {}

void TrafficLayer::render() {
    const SensorManager& sensors = *scene_.context.sensorManager;
    const auto* traffic = sensors.getDefaultData<Traffic_Data>(ISensorData::TRAFFIC);
    if (!traffic) return;
    const OwnFlight own = sensors.getOwnFlight();
    const GeoBox visible = scene_.view.getVisibleBounds();
    const int filterFt = std::max(scene_.options.trafficFilterAlt, 0);
    // Whoever flies at the own height comes last: nobody else's figures cover theirs.
    for (const bool atOwnHeight : {false, true})
        for (const auto& [address, target] : traffic->targets) {
            if (!target.hasPosition() || !visible.contains({target.longitude, target.latitude})) continue;
            const std::optional<double> climb = calcClimb(target, own);
            if (isAtOwnHeight(climb) != atOwnHeight || isSameAircraft(target, own.aircraft) ||
                isOutsideBand(target, own, filterFt, BandEdge::Outside))
                continue;
            drawTarget(target, climb);
        }
}

void TrafficLayer::drawTarget(const TrafficElement& target, std::optional<double> relativeAltitude) {
    const MapView& view = scene_.view;
    const MapStyle& style = scene_.getStyle();
    const bool small = view.currentDegAreaOverScreenArea() > smallSymbolsFrom;
    const auto side = static_cast<float>(scene_.sizes.traffic / (small ? 2 : 1));
    const core::vector2df point = view.getSeenPoint({target.longitude, target.latitude});
    scene_.drawCentred(target.hasTrack() ? symbol_ : ring_, point, {side, side},
                       static_cast<float>(view.getTopTrack()) - target.track, symbolColour);

    const core::vector2df half(side / 2, side / 2);
    core::recti seen(roundToPixel(point - half), roundToPixel(point + half));
    core::vector2di below = roundToPixel(point + core::vector2df(0, side / 2));
    if (relativeAltitude) {
        const double shown =
            scene_.context.unitConverter->convertToDefaultUnit(units::ALTITUDE, *relativeAltitude, units::M);
        line_ = *relativeAltitude > 0 ? L"+" : L"";
        appendNumber(line_, std::round(shown / 10) * 10);
        core::recti box = placeLineBelow(below, altitudeScale);
        const bool isOnTop = isAtOwnHeight(relativeAltitude);
        if (isOnTop) {  // else the longer figure of another would be read as a part of it
            const int halfWidth = std::max(box.getWidth() / 2, box.getHeight() * 3 / 2);
            box.UpperLeftCorner.X = below.X - halfWidth;
            box.LowerRightCorner.X = below.X + halfWidth;
        }
        scene_.fill(box, isOnTop ? 0xff000000 : plateColour);
        text_.drawInViewport(line_.c_str(), box,
                             {.color = getTrafficColour(*relativeAltitude, style), .scale = altitudeScale});
        below.Y += box.getHeight();
        seen.addInternalPoint(box.UpperLeftCorner);
        seen.addInternalPoint(box.LowerRightCorner);
    }
    scene_.context.panelManager->keepInSight(seen);
    if (target.name.empty()) return;
    line_.clear();
    for (const unsigned char letter : target.name) line_ += letter < 0x80 ? wchar_t{letter} : L'?';
    const FlexibleFont* const font = scene_.context.getFlexibleFont();
    const float scale = font ? font->keepReadable(callSignScale) : callSignScale;
    text_.drawInViewport(line_.c_str(), placeLineBelow(below, scale),
                         {.color = style.text, .scale = scale, .withHalo = true});
}

core::recti TrafficLayer::placeLineBelow(core::vector2di point, float scale) const {
    const core::dimension2di size = text_.measure(line_.c_str(), scale);
    const int halfWidth = size.Width / 2 + size.Height / 6;
    return {point.X - halfWidth, point.Y, point.X + halfWidth, point.Y + size.Height};
}
