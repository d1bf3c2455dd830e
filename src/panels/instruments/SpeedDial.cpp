#include "panels/instruments/SpeedDial.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string>

#include "foundation/math/angles.h"
#include "foundation/text/strings.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/fonts/FlexibleFont.h"
#include "graphics/fonts/FontScope.h"

using namespace irr;

namespace {

const video::SColor Black(255, 0, 0, 0), White(255, 255, 255, 255), Green(255, 0, 125, 50),
    Yellow(255, 255, 225, 31), Red(255, 200, 0, 40), Blue(255, 0, 128, 255);

}  // namespace

SpeedDial SpeedDial::inUnit(double unitsPerKnot) const {
    SpeedDial dial = *this;
    for (int* speed : {&dial.min, &dial.max, &dial.greenStart, &dial.greenEnd, &dial.yellowEnd,
                       &dial.blueLine, &dial.whiteStart, &dial.whiteEnd}) {
        constexpr double limit = 1e6;  // no aircraft is that fast, but somebody may have typed it
        *speed = static_cast<int>(std::clamp(*speed * unitsPerKnot, -limit, limit));
    }
    while (dial.max - dial.min > 1000 * dial.magnitude) dial.magnitude *= 10;
    for (int* end : {&dial.min, &dial.max}) *end = (*end / (10 * dial.magnitude) + 1) * 10 * dial.magnitude;
    return dial;
}

double SpeedDial::getAngle(double speed) const {
    constexpr double stop = 355;  // or a needle far beyond the scale would point at its low speeds
    if (min >= max) return 340;
    if (speed >= min) return std::min(stop, 20 + 320 * std::pow((speed - min) / (max - min), exponent));
    return min > 0 ? 20 * std::max(speed, 0.0) / min : 0;
}

core::vector2df SpeedDial::getPlace(double speed, double radii, int size) const {
    const double radius = size / 2.0, angle = getAngle(speed) / degreesPerRadian;
    return {f32(radius + radii * radius * std::sin(angle)), f32(radius - radii * radius * std::cos(angle))};
}

std::array<SpeedDial::Band, 3> SpeedDial::getBands() const {
    return {{{whiteStart, whiteEnd, 0.234375, White},
             {greenStart, greenEnd, 0.1171875, Green},
             {greenEnd, yellowEnd, 0.1171875, Yellow}}};
}

void SpeedDial::draw(Drawer2D& drawer, FlexibleFont* font, int size) const {
    for (const Band& band : getBands()) {
        if (!band.isThere()) continue;
        drawer.setColor(band.color);
        drawer.drawArc(nullptr, {size / 2, size / 2}, f32(size / 2.0), f32(getAngle(band.from) + 90),
                       f32(getAngle(band.to) + 90), 5, int(size / 2.0 * band.width + 0.5), 0.5f);
    }
    drawer.setColor(White);
    drawTicks(drawer, size);
    if (font) drawLabels(*font, size);
}

/// Ticks are white, and black where they cross a band.
void SpeedDial::drawTicks(Drawer2D& drawer, int size) const {
    constexpr double start = 0.75, shortStart = 0.85, end = 0.95;  // in radii
    const f32 usualSoftness = drawer.getDefaultPolygonAAValue();
    Drawer2D::Points line;
    const auto draw = [&](int speed, double from, double to, double width, video::SColor color) {
        line.set_used(0);
        line.push_back(getPlace(speed, from, size));
        line.push_back(getPlace(speed, to, size));
        const f32 pixels = f32(size * width) + 1;  // of which half a one fades on each side
        drawer.setDefaultPolygonAAValue(1 / pixels);
        drawer.drawPolygon(line, color, pixels, 1, nullptr, false, 0.5f, true);
    };
    constexpr double width = 0.021, widthOnBand = 0.012;
    const Band flaps = getBands()[0];
    for (int speed = min; speed <= max; speed += getTickStep()) {
        if (speed == yellowEnd || speed == blueLine) continue;
        if (flaps.isThere() && speed == flaps.from) continue;  // the band's end is as good as a tick
        const double from = speed % (2 * getTickStep()) == 0 ? start : shortStart;
        const double band = getBandStart(speed);
        if (band < end) draw(speed, std::max(from, band), end, widthOnBand, Black);
        if (band - from > 0.05) draw(speed, from, std::min(band, end), width, White);
    }
    if (yellowEnd > 0) draw(yellowEnd, start, end, width, Red);
    if (blueLine > 0) draw(blueLine, start, end, width, Blue);
    drawer.setDefaultPolygonAAValue(usualSoftness);
}

/// In radii; 1 where there is no band.
double SpeedDial::getBandStart(int speed) const {
    double start = 1;
    for (const Band& band : getBands())
        if (band.isThere() && band.from < speed && speed <= band.to) start = std::min(start, 1 - band.width);
    return start;
}

core::recti SpeedDial::getLabelPlace(int speed, const gui::IGUIFont& font, int size) const {
    const core::dimension2di extent(font.getDimension(convertToWString(speed).c_str()));
    const double diagonal = std::hypot(extent.Width, extent.Height);
    const core::vector2df place = getPlace(speed, 0.75 - diagonal / size, size);
    const core::vector2di middle(s32(place.X), s32(place.Y)), half(extent.Width / 2, extent.Height / 2);
    return {middle - half, middle + half};
}

std::vector<SpeedDial::Label> SpeedDial::getLabels(const gui::IGUIFont& font, int size) const {
    const std::int64_t wishedStep = std::int64_t{labelStep != 0 ? labelStep : 20} * magnitude;
    for (std::int64_t step = wishedStep;; step += wishedStep) {
        std::vector<Label> labels;
        bool complete = true;
        for (int speed = min; speed <= max; speed += getTickStep()) {
            if ((speed - min) % step != 0) continue;
            const core::recti place = getLabelPlace(speed, font, size);
            if (!labels.empty() && place.isRectCollided(labels.back().place))
                complete = false;
            else
                labels.push_back({speed, place});
        }
        if (complete || exponent != 1) return labels;
    }
}

void SpeedDial::drawLabels(FlexibleFont& font, int size) const {
    const u32 capital = u32(size * 26 / 256);
    const f32 scale = font.calculateOptimalScale(L"O", {capital, capital});
    const FontScope scope(font, scale);
    for (const Label& label : getLabels(font, size))
        font.draw(convertToWString(label.speed).c_str(), label.place, White, true, true);
}
