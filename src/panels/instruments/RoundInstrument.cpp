#include "panels/instruments/RoundInstrument.h"

#include "foundation/math/rects.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/engine.h"
#include "shell/Context.h"

using namespace irr;

RoundInstrument::RoundInstrument(Context& context)
    : context_(context),
      driver_(*context.device->getVideoDriver()),
      drawer_(*context.drawer),
      ring_(loadPicture("gauge_back_alpha")),
      corners_(loadPicture("gauge_back_back")),
      doubtful_(loadPicture("gauge_doubtful")),
      old_(loadPicture("gauge_old")),
      none_(loadPicture("gauge_none")) {}

video::ITexture* RoundInstrument::loadPicture(const std::string& name) const {
    return context_.getPicture("media/" + name + ".png");
}

void RoundInstrument::render(const core::recti& area) {
    area_ = area;
    square_ = makeQuadratic(area);
    if (const engine::ViewportScope visible{driver_, square_}) {
        origin_ = square_.UpperLeftCorner - visible.area.UpperLeftCorner;
        const Trust trust = drawDial();
        if (cornerColor_) {
            drawer_.setColor(*cornerColor_);
            drawOverAll(corners_);
            drawer_.setColor(0xFFFFFFFF);
        }
        drawOverAll(ring_);
        if (trust == Trust::Doubtful) drawOverAll(doubtful_);
        if (trust == Trust::Old) drawOverAll(old_);
        if (trust == Trust::None) drawOverAll(none_);
    }
    if (outlineColor_) driver_.draw2DRectangleOutline(square_, *outlineColor_);
}

void RoundInstrument::draw(video::ITexture* picture, double degrees) const {
    const core::dimension2di size = square_.getSize();
    const core::vector2df middle(f32(origin_.X + size.Width / 2.0), f32(origin_.Y + size.Height / 2.0));
    const s32 width = s32(size.Width * DialPart), height = s32(size.Height * DialPart);
    drawer_.drawCutOut(picture, middle, core::dimension2df(f32(width), f32(height)), f32(-degrees),
                       {0.5f, 0.5f});
}

void RoundInstrument::drawOverAll(video::ITexture* picture) const {
    drawer_.drawCutOut(picture, core::vector2df(f32(origin_.X), f32(origin_.Y)),
                       core::dimension2df(square_.getSize()), 0, {0, 0});
}

void RoundInstrument::draw(DialText& text, double x, double y, double width, double height,
                           video::SColor color) const {
    FlexibleFont* const font = context_.getFlexibleFont();
    if (!font) return;
    const double radius = square_.getWidth() * DialPart / 2;
    const core::vector2di middle = square_.getCenter() + core::vector2di(s32(x * radius), s32(y * radius));
    const core::vector2di half(s32(width * radius / 2), s32(height * radius / 2));
    text.draw(*font, {middle - half, middle + half}, color);
}
