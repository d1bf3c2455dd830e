/*
 * Draws the current weather of one airport into a small box, found by the airport's element id.
 * render is the map's way in and only adds the rotation of the map; renderCurrentWeather does the
 * work and can be called with any box. It draws the wind first, then the layers of the sky, then
 * the ceiling, so that the figures stand on the cloud. The font is set up once for both sets of
 * figures, and text_ is a buffer that they share, so a text has to be drawn before the next number
 * is set.
 */
#include "renderers/airport/WeatherRenderer.h"

#include <cwchar>

#include "charts/IChart.h"
#include "foundation/math/angles.h"
#include "foundation/text/UnitConverter.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/fonts/FlexibleFont.h"
#include "graphics/fonts/FontScope.h"
#include "map2d/Map2D.h"
#include "map2d/view/pixels.h"
#include "shell/Context.h"
#include "weather/FISDataManager.h"
#include "weather/reports/Metar.h"

using namespace irr;

namespace {

constexpr float calmUpToKt = 0.1f;
constexpr u32 freezingTint = 0xffff0000;
constexpr float figureRim = 0.18f;  // around the white figures, which also stand on light charts

// In multiples of the font's own
constexpr float weatherFatness = 0.855f, windSpeedScale = 0.8f;

void setNumber(core::stringw& text, const wchar_t* format, int number) {
    // Enough for any 32-bit number: "-2147483648" has 11 characters, and the terminating zero
    // takes the twelfth.
    wchar_t digits[12];
    std::swprintf(digits, std::size(digits), format, number);
    text = digits;
}

}  // namespace

WeatherRenderer::WeatherRenderer(const ElementPainter& painter)
    : painter_(painter),
      sun_(painter.load("sun")),
      moon_(painter.load("moon")),
      clouds_{painter.load("few"), painter.load("scattered"), painter.load("broken"),
              painter.load("overcast")},
      lightRain_(painter.load("light_rain")),
      heavyRain_(painter.load("heavy_rain")),
      snow_(painter.load("snow")),
      lightning_(painter.load("lightning")),
      fog_(painter.load("fog")),
      anyWind_(painter.load("windAny")),
      barbs_{{{2.5f, painter.load("wind0")},
              {7.5f, painter.load("wind5")},
              {12.5f, painter.load("wind10")},
              {17.5f, painter.load("wind15")},
              {22.5f, painter.load("wind20")},
              {27.5f, painter.load("wind25")},
              {32.5f, painter.load("wind30")},
              {37.5f, painter.load("wind35")},
              {45, painter.load("wind40")},
              {55, painter.load("wind50")}}} {}

// Null without a weather service as well as without a report, so callers need only one test.
const Metar* WeatherRenderer::findMetar(long long elementId) const {
    FISDataManager* const weather = painter_.context.fisDataManager;
    return weather ? static_cast<const Metar*>(weather->findCurrentMetar(static_cast<int>(elementId)))
                   : nullptr;
}

void WeatherRenderer::render(const RGDContent& box, Map2D& map, const core::recti* clip) {
    // Boxes with a text of their own aren't weather pictures.
    if (box.text) return;
    // With a track of 90 degrees at the top, north points to the left, which is -90 degrees
    // clockwise.
    renderCurrentWeather(box.elementId, map.calcFinalRGDContentRect(box), clip,
                         static_cast<float>(-map.getTopTrack()));
}

void WeatherRenderer::renderCurrentWeather(long long elementId, const core::recti& box,
                                           const core::recti* clip, float rotationDeg) {
    Context& context = painter_.context;
    const Metar* const metar = findMetar(elementId);
    FlexibleFont* const font = context.getFlexibleFont();
    if (!metar || !font || !context.chart) return;
    const IChartElement* const airport = context.chart->getChartElement(static_cast<int>(elementId));
    if (!airport) return;

    const SkyCondition& sky = metar->getSkyCondition(airport->getPosition().longitude);
    const FontScope fontScope(*font);
    // The rim's width is taken off the fatness, so the white core gets thinner by as much as the
    // rim adds. A fatness of 1 becomes 0.855 - 0.18 = 0.675.
    font->setDefaultFatness(font->getDefaultFatness() * weatherFatness - figureRim);
    font->setDefaultBorderColor(ElementPainter::black);
    font->setDefaultBorderSize(figureRim);
    drawWind(sky, {box, clip}, rotationDeg, *font);
    drawSky(sky, {box, clip});
    writeCeiling(sky, {box, clip}, *font);
}

void WeatherRenderer::drawWind(const SkyCondition& sky, const Box& box, float rotationDeg,
                               FlexibleFont& font) {
    if (sky.windSpeed <= calmUpToKt || !anyWind_) return;
    // Finds the first barb whose limit lies above the speed, so barbs_ has to stay in ascending
    // order. 12 kt gives the picture for 10, 12.5 kt already the one for 15. From 55 kt on there
    // is none, and anyWind_ is drawn with the speed as a number.
    const auto barb = std::ranges::upper_bound(barbs_, sky.windSpeed, {}, &Barb::belowKt);
    const core::dimension2du shape = anyWind_->getOriginalSize();
    const int length = box.area.getHeight();
    // The proportions of anyWind_ serve for all barbs. It multiplies before it divides, as whole
    // numbers would otherwise lose the fraction: a height of 40 and a picture of 64 by 128 give a
    // width of 20.
    const int width = length * static_cast<int>(shape.Width) / static_cast<int>(shape.Height);
    const float directionDeg = rotationDeg + sky.windDirection;

    // The picture's foot stands on the middle of the box and it is as long as the box is high, so
    // its tip reaches half a height beyond the box when it points up.
    painter_.draw(barb != barbs_.end() ? barb->picture : anyWind_, box.area.getCenter(), {width, length},
                  {0.5f, 1}, ElementPainter::white, -directionDeg);
    if (barb == barbs_.end()) writeWindSpeed(sky.windSpeed, box, directionDeg, font);
}

/// At the tip of the barb, in the user's unit.
void WeatherRenderer::writeWindSpeed(float speedKt, const Box& box, float directionDeg, FlexibleFont& font) {
    const double speed =
        painter_.context.unitConverter->convertToDefaultUnit(units::SPEED, speedKt, units::KNOTS);
    setNumber(text_, L"%d", static_cast<int>(std::lround(speed)));
    FontScope fontScope(font);
    // Has to come before the text is measured, since its width decides how far out it is placed.
    fontScope.setScale(windSpeedScale);

    const int width = static_cast<int>(font.getDimension(text_.c_str()).Width);
    // Half the text's width is added to the barb's length to keep the figures off its tip. A box
    // 40 high and a text 20 wide give 50 pixels.
    const int distance = box.area.getHeight() + width / 2;
    const double angle = directionDeg / degreesPerRadian;
    // The angle runs clockwise from the top and Y grows downwards, hence the minus before the
    // cosine: 0 degrees leads up, 90 to the right.
    const core::vector2di centre =
        box.area.getCenter() +
        core::vector2di(roundToPixel(std::sin(angle) * distance), roundToPixel(-std::cos(angle) * distance));
    font.draw(text_, {centre - width, centre + width}, ElementPainter::white, true, true, box.clip);
}

// Paints from back to front: sun or moon, fog, precipitation, lightning and the cloud on top.
// Several may be drawn for one report. Under an overcast sky the sun or moon is left out.
void WeatherRenderer::drawSky(const SkyCondition& sky, const Box& box) const {
    const video::SColor precipitationTint = sky.freezing ? freezingTint : ElementPainter::white;
    if (sky.isSkyTold && sky.cover != Ceiling::OVERCAST) drawLayer(sky.night ? moon_ : sun_, box);
    if (sky.reducedVisibility) drawLayer(fog_, box);
    if (sky.rain) drawLayer(sky.heavy ? heavyRain_ : lightRain_, box, precipitationTint);
    if (sky.snow) drawLayer(snow_, box, precipitationTint);
    if (sky.thunderstorm) drawLayer(lightning_, box);
    // The test also guards the index, as the cover may have values outside this range. clouds_ has
    // to keep the order of the enumeration.
    if (sky.cover >= Ceiling::FEW && sky.cover <= Ceiling::OVERCAST)
        drawLayer(clouds_[sky.cover - Ceiling::FEW], box);
}

void WeatherRenderer::drawLayer(Picture picture, const Box& box, video::SColor tint) const {
    if (!picture) return;
    painter_.drawer.setColor(tint);
    painter_.drawer.draw(picture, box.area, box.clip);
    // The colour stays set in the shared drawer, so a red tint would otherwise reach whatever is
    // drawn next.
    painter_.drawer.setColor(ElementPainter::white);
}

/// The hundreds of feet large, the last two digits small; lower down when something lies below the cloud.
void WeatherRenderer::writeCeiling(const SkyCondition& sky, const Box& box, FlexibleFont& font) {
    if (sky.cover == Ceiling::SKY_CLEAR || sky.ceilingFeet == SkyCondition::noLayer) return;
    const int height = static_cast<int>(box.area.getHeight() * 0.6);
    const bool isLow = sky.reducedVisibility || sky.rain || sky.snow || sky.thunderstorm;
    // In a box 100 high the figures are 60 high. They begin 40 above its lower edge, or 20 when
    // they are low, and so reach 20 or 40 below it.
    const int top = box.area.LowerRightCorner.Y - (isLow ? height / 3 : 4 * height / 6);
    const int hundredsWidth = 7 * box.area.getWidth() / 10;
    const int split = box.area.UpperLeftCorner.X + hundredsWidth;

    // Sets both text_ and the font's scale, which write then uses, so the two have to be called in
    // pairs.
    const auto fit = [&](const wchar_t* format, int number, int width) {
        setNumber(text_, format, number);
        const float scale = font.calculateOptimalScale(text_.c_str(), core::dimension2du(width, height));
        font.setDefaultScale({scale, scale});
    };
    const auto write = [&](int left, int right) {
        font.draw(text_, {left, top, right, top + height}, ElementPainter::white, false, true, box.clip);
    };
    fit(L"%d", sky.ceilingFeet / 100, hundredsWidth);
    // Right-aligned at the split, so that the two groups of figures meet there whatever the number
    // of digits.
    write(split - static_cast<int>(font.getDimension(text_.c_str()).Width), split);
    // The leading zero matters: 1205 ft is written as a large 12 and a small 05.
    fit(L"%02d", sky.ceilingFeet % 100, box.area.getWidth() - hundredsWidth);
    write(split, box.area.LowerRightCorner.X);
}
