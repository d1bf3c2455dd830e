#include "view3d/ViewCanvas.h"

#include <cmath>

#include "foundation/math/angles.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/skin/ButtonTexture.h"
#include "graphics/skin/Skin.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

using namespace irr;

// In the order of CanvasBox and CanvasPicture
constexpr std::array boxNames{"pfdRect", "pfdLabel", "pfdLabel2", "label3DBg"};
constexpr std::array pictureNames{"roundline",    "whiteAA",       "pfdSpeedBar", "pfd_ptr",   "pfdBankBg",
                                  "pfdBankArrow", "pfdBankArrow2", "fpshorizon",  "traffic3d", "aoaPointer",
                                  "aoa0",         "aoa1",          "aoa2",        "aoa3",      "aoa4",
                                  "aoa5",         "aoa6"};

ViewCanvas::ViewCanvas(Context& context) : context_(context), drawer_(*context.drawer), text_(context) {
    static_assert(pictureNames.size() == std::tuple_size_v<decltype(pictures_)>);
    for (std::size_t i = 0; i < boxes_.size(); ++i) boxes_[i] = context.skin->getButtonTexture(boxNames[i]);
    for (std::size_t i = 0; i < pictures_.size(); ++i)
        pictures_[i] = context.getPicture(std::string("media/") + pictureNames[i] + ".png");
}

void ViewCanvas::fitFontTo(core::dimension2di panel) {
    constexpr float linesDown = 12, linesAcross = 18, leastLinePixels = 14;
    const float line =
        std::max(std::min(f32(panel.Height) / linesDown, f32(panel.Width) / linesAcross), leastLinePixels);
    fontScale_ = std::min(line / f32(std::max(text_.measure(L"O").Height, 1)), 1.f);
}

ViewCanvas::Batch::Batch(ViewCanvas& canvas)
    : drawer_(canvas.drawer_), materialType_(drawer_.getMaterialType()) {
    drawer_.setAutoResetTransformEnabled(false);
    drawer_.setMaterialType(video::EMT_TRANSPARENT_ALPHA_CHANNEL);
    drawer_.setTextureWrap(video::ETC_CLAMP_TO_EDGE, video::ETC_CLAMP_TO_EDGE);
}

ViewCanvas::Batch::~Batch() {
    drawer_.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
    drawer_.setMaterialType(materialType_);
    drawer_.setColor(white);
    drawer_.setAutoResetTransformEnabled(true);
    drawer_.reset2DTransforms();
}

void ViewCanvas::drawBox(CanvasBox kind, const core::recti& box, video::SColor color) {
    const ButtonTexture* const texture = boxes_[static_cast<int>(kind)];
    if (!texture || box.getWidth() <= 0 || box.getHeight() <= 0) return;
    texture->drawButton(box, nullptr, color);
    if (kind == CanvasBox::Bar)
        context_.panelManager->keepReadable(box +
                                            context_.device->getVideoDriver()->getViewPort().UpperLeftCorner);
}

void ViewCanvas::drawPicture(CanvasPicture picture, core::vector2di position, core::dimension2di size,
                             video::SColor color, float angle, core::vector2df pivot) {
    if (!getTexture(picture)) return;
    drawer_.setColor(color);
    drawer_.draw(getTexture(picture), position, size, angle, pivot);
}

/// Not the drawer's own lines: their ends lie on whole pixels, which makes short slanted ones wobble.
void ViewCanvas::drawLine(CanvasPicture stroke, core::vector2df from, core::vector2df to, int width,
                          video::SColor color) {
    const core::vector2df way = to - from;
    drawer_.setColor(color);
    drawer_.draw(getTexture(stroke), from, {way.getLength(), static_cast<float>(width)},
                 static_cast<float>(std::atan2(-way.Y, way.X) * degreesPerRadian), {0, 0.5f});
}

void ViewCanvas::drawText(const wchar_t* text, const core::recti& box, const TextLook& look) {
    const core::dimension2di size = measure(text, look.scale);
    const core::vector2di room(size.Width, size.Height);
    const core::recti wide(box.UpperLeftCorner - room, box.LowerRightCorner + room);
    if (look.shadowed) {
        const core::vector2di shift(std::max(1, size.Height / 20));
        text_.drawInViewport(text, wide + shift, {.color = black, .scale = look.scale * fontScale_},
                             look.clip);
    }
    text_.drawInViewport(text, wide, {.color = look.color, .scale = look.scale * fontScale_}, look.clip);
}

core::dimension2di ViewCanvas::measure(const wchar_t* text, float scale) const {
    return text_.measure(text, scale * fontScale_);
}

float ViewCanvas::fit(const wchar_t* text, core::dimension2di size) const {
    return text_.fit(text, size) / fontScale_;
}

float ViewCanvas::getRatio(CanvasPicture picture) const {
    if (!getTexture(picture)) return 1;
    const core::dimension2df size(getTexture(picture)->getOriginalSize());
    return size.Width / size.Height;
}
