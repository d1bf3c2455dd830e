#include "map2d/MapScene.h"

#include <algorithm>
#include <cmath>

#include "charts/IChart.h"
#include "charts/IChartElementRenderer.h"
#include "foundation/text/UnitConverter.h"
#include "graphics/drawing/Drawer2D.h"
#include "map2d/Map2D.h"
#include "panels/PanelManager.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Altitude_Data.h"
#include "shell/Context.h"

using namespace irr;

constexpr double shortSidePerMeasure = 0.79057;  // of a 16:10 screen

MapSizes::MapSizes(core::dimension2di screen, const MapSetup& setup)
    : screen(screen),
      measure(std::sqrt(double{1} * screen.Width * screen.Height)),
      symbol(static_cast<int>(setup.symbolSizeFactor * shortSidePerMeasure * measure)),
      ownship(static_cast<int>(setup.ownshipSizeFactor * shortSidePerMeasure * measure)),
      traffic(measure * 0.0395285),
      knob(static_cast<float>(measure * 0.025)) {}

MapScene::MapScene(Context& context, Map2D& map, const MapSetup& setup)
    : context(context),
      map(map),
      driver(*context.device->getVideoDriver()),
      drawer(*context.drawer),
      setup(setup),
      sizes({std::max(context.getScreenWidth(), 1), std::max(context.getScreenHeight(), 1)}, setup),
      options(setup.options),
      view(sizes.screen, sizes.symbol, context.getRecommendedButtonHeight()),
      white_(getPicture("white")) {}

const MapStyle& MapScene::getStyle() const {
    return map2dStyle[std::clamp(context.getStyle2D(), 0, IChartElementRenderer::styleCount - 1)];
}

double MapScene::getAltitude() const {
    constexpr auto type = ISensorData::ALTITUDE;
    const SensorManager& sensors = *context.sensorManager;
    if (const auto* live = sensors.getDefaultData<Altitude_Data>(type)) return live->altitude;
    const bool wasMeasured = std::isfinite(sensors.getDataAge(type));
    const auto* last = wasMeasured && !isAircraftKnown() ? sensors.getLastData<Altitude_Data>(type) : nullptr;
    return last ? last->altitude : 0;
}

bool MapScene::isAircraftKnown() const {
    const SensorManager& sensors = *context.sensorManager;
    return isLive(getTrust(sensors, ISensorData::POSITION)) ||
           isLive(getTrust(sensors, ISensorData::ALTITUDE));
}

core::recti MapScene::clipToUncovered(core::recti strip) const {
    strip.clipAgainst({0, 0, view.getWidth(), view.getHeight()});
    const PanelManager& panels = *context.panelManager;
    if (panels.getFullScreenPanel() == &map) return strip;
    const core::vector2di corner = view.getPanel().UpperLeftCorner;
    for (const int x : {strip.UpperLeftCorner.X, strip.LowerRightCorner.X}) {
        int top = corner.Y, bottom = view.getPanel().LowerRightCorner.Y;
        panels.getYOverlapFreeBoundaries(top, bottom, &map, x + corner.X);
        strip.UpperLeftCorner.Y = std::max(strip.UpperLeftCorner.Y, top - corner.Y);
        strip.LowerRightCorner.Y = std::min(strip.LowerRightCorner.Y, bottom - corner.Y);
    }
    return strip;
}

bool MapScene::isMetric() const {
    const int unit = context.unitConverter->getDefaultUnit(units::DISTANCE);
    return unit == units::M || unit == units::KM;
}

double MapScene::getDistanceStep() const { return isMetric() ? 1000 : metresPerNauticalMile; }

MapScene::Drawable MapScene::load(int id) const {
    IChartElement* const element = context.chart ? context.chart->getChartElement(id) : nullptr;
    return {element, element ? context.getChartElementRenderer(element->getType()) : nullptr};
}

void MapScene::highlight(int id) const {
    if (const Drawable drawable = load(id))
        drawable.renderer->render2D(*drawable.element, map, id, false, true);
}

video::ITexture* MapScene::getPicture(const char* name) const {
    return context.getPicture(std::string("media/") + name + ".png");
}

void MapScene::drawCentred(video::ITexture* picture, core::vector2df centre, core::dimension2df size,
                           float angle, video::SColor tint) const {
    if (!picture) return;
    drawer.setColor(tint);
    drawer.draw(picture, centre, size, angle, {0.5f, 0.5f});
    drawer.setColor(opaqueWhite);
}

void MapScene::drawStretched(video::ITexture* picture, const core::recti& area, video::SColor tint) const {
    if (!picture) return;
    drawer.setColor(tint);
    drawer.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
    drawer.draw(picture, area);
    drawer.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
    drawer.setColor(opaqueWhite);
}

void MapScene::fill(const core::recti& area, video::SColor colour) const {
    drawStretched(white_, area, colour);
}
