#include "panels/instruments/SlipIndicator.h"

#include <algorithm>
#include <cmath>

#include "foundation/math/rects.h"
#include "foundation/text/IniFile.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "graphics/fonts/FlexibleFont.h"
#include "panels/instruments/TurnAndSlip.h"
#include "panels/instruments/trustMarks.h"
#include "shell/Context.h"
#include "shell/IniEditor.h"

using namespace irr;

namespace {

// The picture of the bar is this wide, and the bar fills the top of it.
constexpr double artWidth = 747;
constexpr double artBarHeight = 68;

/// Units of the picture between the pointer and the middle.
int getDeflection(double turnRate) {
    const double magnitude = std::abs(turnRate);
    // Even up to 6 degrees a second. Beyond, the pointer creeps towards the end.
    const double units = magnitude <= 6
                             ? 28 * magnitude
                             : 373 - 465.22547207943126 * std::exp(-0.13658536585365855 * magnitude);
    return int(std::copysign(units, turnRate));
}

}  // namespace

SlipIndicator::Places::Places(core::dimension2di panel, double turnRate, double slip)
    : bar(makeXic({{0, 0}, panel}, 5.2605634f)) {
    const int width = bar.getWidth(), size = int(bar.getHeight() * 0.45), half = size / 2;
    markSize = {2 * half, size};
    ball.set(panel.Width / 2 + int(width * slip * 0.5) - half, bar.UpperLeftCorner.Y);
    pointerMiddle = panel.Width / 2 + int(getDeflection(turnRate) * width / artWidth);
    pointer.set(pointerMiddle - half, bar.LowerRightCorner.Y - size);
}

SlipIndicator::SlipIndicator(Context& context, const Look& look)
    : context_(context),
      driver_(*context.device->getVideoDriver()),
      look_(look),
      bar_(context.getPicture("media/slip_bg.png")),
      ball_(context.getPicture("media/slip_top.png")),
      pointer_(context.getPicture("media/slip_bot.png")),
      cross_(context.getPicture("media/gauge_none.png")) {}

void SlipIndicator::render(const core::recti& area) {
    TurnAndSlip data = TurnAndSlip::read(*context_.sensorManager);
    const Trust trust = data.dropWorse();
    const Places places(area.getSize(), data.turnRate.value, data.slip.value);
    const core::recti bar = places.bar + area.UpperLeftCorner;

    driver_.draw2DRectangle(look_.background, bar);
    drawBar(places, area);
    if (trust == Trust::Doubtful) drawDoubtfulFrame(driver_, bar);
    drawMarks(places, area, data);
    if (data.turnRate.trust <= Trust::Doubtful && look_.drawText) drawText(places, area, data.turnRate.value);
    if (trust == Trust::Old) driver_.draw2DRectangle({178, 8, 9, 11}, bar);
    if (trust >= Trust::Old) drawCross(*context_.drawer, cross_, bar);
}

void SlipIndicator::drawBar(const Places& places, const core::recti& area) const {
    const engine::ViewportScope visible{driver_, area};
    if (!visible) return;
    const s32 width = places.bar.getWidth(), height = s32(width * artBarHeight / artWidth + 0.5);
    const core::position2di place(places.bar.UpperLeftCorner.X, (area.getHeight() - height) / 2);
    context_.drawer->draw(bar_, area.UpperLeftCorner - visible.area.UpperLeftCorner + place,
                          core::dimension2di(width, width), 0, {0, 0});
}

void SlipIndicator::drawMarks(const Places& places, const core::recti& area, const TurnAndSlip& data) const {
    const engine::ViewportScope visible{driver_, area};
    if (!visible) return;
    const core::position2di origin = area.UpperLeftCorner - visible.area.UpperLeftCorner;
    Drawer2D& drawer = *context_.drawer;
    // Else a small pointer has traces of its foot above its tip.
    drawer.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);
    if (data.slip.trust != Trust::None) drawer.draw(ball_, origin + places.ball, places.markSize, 0, {0, 0});
    if (data.turnRate.trust != Trust::None) {
        drawer.setColor(0xFF000000);
        drawer.draw(pointer_, origin + places.pointer, places.markSize, 0, {0, 0});
        drawer.setColor(0xFFFFFFFF);
    }
    drawer.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
}

/// Over the foot of the pointer, and with it.
void SlipIndicator::drawText(const Places& places, const core::recti& area, double turnRate) {
    FlexibleFont* const font = context_.getFlexibleFont();
    if (!font) return;
    readout_.set(turnRate, 1, L" °/s");
    const core::dimension2di size(font->getDimension(readout_.getText().c_str()));
    const s32 top = s32(0.85 * places.bar.LowerRightCorner.Y);
    // Without room for it below, it still leaves the pointer's tip in sight.
    const s32 room = std::max(area.getHeight() - top, places.markSize.Height * 3 / 5);
    const s32 height = std::min(size.Height, room);
    const s32 half = size.Width * height / std::max(1, size.Height) / 2 + 2;
    const core::position2di middle = area.UpperLeftCorner + core::position2di(places.pointerMiddle, top);
    const core::recti box = limitRect(core::recti(-half, 0, half, height) + middle, area);
    driver_.draw2DRectangle(0xFF000000, box);
    readout_.draw(*font, box, look_.text);
}

SlipIndicatorFactory::SlipIndicatorFactory(Context& context)
    : InstrumentFactory(context, "Slip/Skid Indicator", "slip_preview"),
      preview_(context.getPicture("media/slip_preview.png")) {}

void SlipIndicatorFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    const auto getColor = [&](const std::string& key) {
        const auto part = [&](const char* name) { return u32(ini.getInt(section, key + name)) & 0xFF; };
        return video::SColor(part(".A"), part(".R"), part(".G"), part(".B"));
    };
    look_ = {ini.getFlag(section, "drawText"), getColor("Color"), getColor("pfdColor")};
}

bool SlipIndicatorFactory::setup(IniFile& ini, const std::string& section) {
    IniEditor editor(context_, section,
                     {{"Color", L"Select Textcolor", "255,255,255,255", IniEntry::COLOR_RGBA},
                      {"drawText", L"Draw TurnRate", "1", IniEntry::BOOLEAN},
                      {"pfdColor", L"Select Backgroundcolor", "128,128,128,64", IniEntry::COLOR_RGBA}},
                     "PanelSetup.hti");
    const bool accepted = editor.run(ini);
    ini.set(section, "SensorCount", "0");
    return accepted;
}

void SlipIndicatorFactory::renderPreview(const core::recti& area) {
    context_.drawer->draw(preview_, makeXic(area, 3.6440678f));
}
