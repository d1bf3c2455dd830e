#include "panels/instruments/SlipIndicator.h"

#include <cmath>

#include "app/Context.h"
#include "app/IniEditor.h"
#include "foundation/IniFile.h"
#include "foundation/rects.h"
#include "foundation/strings.h"
#include "graphics/Drawer2D.h"
#include "graphics/FlexibleFont.h"
#include "graphics/engine.h"
#include "panels/instruments/TurnAndSlip.h"
#include "panels/instruments/trustMarks.h"
#include "panels/numberText.h"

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

video::ITexture* loadPicture(const Context& context, const char* name) {
    return context.device->getVideoDriver()->getTexture(context.getPath(name).c_str());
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
      bar_(loadPicture(context, "media/slip_bg.png")),
      ball_(loadPicture(context, "media/slip_top.png")),
      pointer_(loadPicture(context, "media/slip_bot.png")),
      cross_(loadPicture(context, "media/gauge_none.png")) {}

void SlipIndicator::render(const core::recti& area) {
    TurnAndSlip data = TurnAndSlip::read(*context_.sensorManager);
    const Trust trust = data.dropWorse();
    const Places places(area.getSize(), data.turnRate.value, data.slip.value);
    const core::recti bar = places.bar + area.UpperLeftCorner;
    Drawer2D& drawer = *context_.drawer;

    driver_.draw2DRectangle(look_.background, bar);
    if (const engine::ViewportScope visible{driver_, area}) {
        const core::position2di origin = area.UpperLeftCorner - visible.area.UpperLeftCorner;
        const s32 width = bar.getWidth(), height = s32(width * artBarHeight / artWidth + 0.5);
        drawer.draw(bar_,
                    origin + core::position2di(places.bar.UpperLeftCorner.X, (area.getHeight() - height) / 2),
                    core::dimension2di(width, width), 0, {0, 0});
        if (data.slip.trust != Trust::None)
            drawer.draw(ball_, origin + places.ball, places.markSize, 0, {0, 0});
        if (data.turnRate.trust != Trust::None) {
            drawer.setColor(0xFF000000);
            drawer.draw(pointer_, origin + places.pointer, places.markSize, 0, {0, 0});
            drawer.setColor(0xFFFFFFFF);
        }
    }
    if (trust == Trust::Doubtful) drawDoubtfulFrame(driver_, bar);
    if (data.turnRate.trust <= Trust::Doubtful && look_.drawText)
        drawText(places, area.UpperLeftCorner, data.turnRate.value);
    if (trust == Trust::Old) driver_.draw2DRectangle({178, 8, 9, 11}, bar);
    if (trust >= Trust::Old) drawCross(drawer, cross_, bar);
}

/// Below the pointer, and with it.
void SlipIndicator::drawText(const Places& places, core::position2di panel, double turnRate) {
    FlexibleFont* const font = context_.getFlexibleFont();
    if (!font) return;
    newText_.clear();
    appendNumber(newText_, turnRate, 1);
    newText_ += L" °/s";
    if (newText_ != text_) {
        text_ = newText_;
        textSize_ = core::dimension2di(font->getDimension(text_.c_str()));
        readout_.set(text_);
    }
    const s32 middle = panel.X + places.pointerMiddle, half = textSize_.Width / 2 + 2;
    const s32 top = panel.Y + s32(0.85 * places.bar.LowerRightCorner.Y);
    const core::recti box(middle - half, top, middle + half, top + textSize_.Height);
    driver_.draw2DRectangle(0xFF000000, box);
    readout_.draw(*font, box, look_.text);
}

SlipIndicatorFactory::SlipIndicatorFactory(Context& context)
    : InstrumentFactory(context, "Slip/Skid Indicator", "slip_preview"),
      preview_(loadPicture(context, "media/slip_preview.png")) {}

void SlipIndicatorFactory::loadSetupFromIni(const IniFile& ini, const std::string& section) {
    const auto get = [&](const std::string& key) { return convertStringTo<int>(ini.get(section, key)); };
    const auto getColor = [&](const std::string& key) {
        const auto part = [&](const char* name) { return u32(get(key + name)) & 0xFF; };
        return video::SColor(part(".A"), part(".R"), part(".G"), part(".B"));
    };
    look_ = {get("drawText") != 0, getColor("Color"), getColor("pfdColor")};
}

bool SlipIndicatorFactory::setup(IniFile& ini, const std::string& section) {
    IniEditor editor(context_, section,
                     {{"Color", L"Select Textcolor", "255,255,255,255", IniEntry::COLOR_RGBA},
                      {"drawText", L"Draw TurnRate", "1", IniEntry::BOOLEAN},
                      {"pfdColor", L"Select Backgroundcolor", "128,128,128,64", IniEntry::COLOR_RGBA}});
    const bool accepted = editor.run(ini);
    ini.set(section, "SensorCount", "0");
    return accepted;
}

void SlipIndicatorFactory::renderPreview(const core::recti& area) {
    context_.drawer->draw(preview_, makeXic(area, 3.6440678f));
}
