#include "map2d/MapPainter.h"

#include "foundation/math/angles.h"
#include "foundation/text/utf8.h"
#include "graphics/drawing/Drawer2D.h"
#include "graphics/skin/Skin.h"
#include "map2d/view/pixels.h"
#include "shell/Context.h"

using namespace irr;

video::SColor darkened(video::SColor colour) {
    return {colour.getAlpha(), colour.getRed() / 4, colour.getGreen() / 4, colour.getBlue() / 4};
}

MapPainter::MapPainter(const MapScene& scene)
    : scene_(scene),
      text_(scene.context),
      white_(scene.getPicture("white")),
      arrow_(scene.getPicture("onedir")) {}

void MapPainter::drawSymbol(video::ITexture* texture, core::vector2df centre, float factor,
                            std::optional<core::dimension2di> aspect) const {
    if (!texture) return;
    const core::dimension2di source = aspect.value_or(core::dimension2di(texture->getOriginalSize()));
    if (source.Width <= 0 || source.Height <= 0) return;
    const int longer = roundToPixel(scene_.sizes.symbol * factor);
    const core::dimension2di size = source.Width > source.Height
                                        ? core::dimension2di(longer, longer * source.Height / source.Width)
                                        : core::dimension2di(longer * source.Width / source.Height, longer);
    scene_.drawer.draw(texture, roundToPixel(centre), size, 0, {0.5f, 0.5f});
}

void MapPainter::drawLine(const core::line2df& line, video::ITexture* texture, video::SColor colour,
                          float anchor, int thickness, bool arrow) const {
    if (thickness <= 0) {
        if (!texture) return;
        thickness = static_cast<int>(texture->getOriginalSize().Height);
    }
    scene_.drawer.setColor(colour);
    scene_.drawer.drawLine(texture ? texture : white_, roundToPixel(line.start), roundToPixel(line.end),
                           texture ? thickness : 1, anchor);
    scene_.drawer.setColor(opaqueWhite);
    if (!arrow) return;
    const core::vector2df way = line.getVector(), middle = line.getMiddle();
    scene_.drawCentred(arrow_, {std::trunc(middle.X), std::trunc(middle.Y)},
                       {12.0f * thickness, 10.0f * thickness},
                       static_cast<float>(-std::atan2(way.Y, way.X) * degreesPerRadian));
}

bool MapPainter::isMouseOverLine(const core::line2df& line, core::vector2di point) const {
    if (point.X < 0 || point.Y < 0 || point.X >= scene_.view.getWidth() || point.Y >= scene_.view.getHeight())
        return false;
    const core::vector2df way = line.getVector(), toPoint = toFloat(point) - line.start;
    const float lengthSquared = way.getLengthSQ();
    const float along =
        lengthSquared > 0 ? std::clamp(toPoint.dotProduct(way) / lengthSquared, 0.0f, 1.0f) : 0;
    return (toPoint - way * along).getLength() <= static_cast<float>(scene_.sizes.symbol / 2);
}

void MapPainter::drawText(const std::string& text, core::vector2di point, video::SColor colour,
                          core::vector2df alignment, std::optional<video::SColor> background) {
    const std::wstring wide = convertUtf8ToWString(text);
    const core::dimension2di size = text_.measure(wide.c_str());
    const core::recti box({static_cast<int>(point.X - size.Width * alignment.X),
                           static_cast<int>(point.Y - size.Height * alignment.Y)},
                          size);
    if (background) drawTextBox(box, *background);
    text_.drawInViewport(wide.c_str(), box, {.color = colour, .place = PanelText::Place::UpperLeft});
}

/// Dark over raster charts, which are light and busy.
void MapPainter::drawTextBox(core::recti text, video::SColor colour) const {
    const bool plain = scene_.options.bgType == MapOptions::Background::None;
    const ButtonTexture* const box = scene_.context.skin->getButtonTexture(plain ? "labelBg" : "label3DBg");
    if (!box) return;
    const core::vector2di padding(roundToPixel(std::min(text.getWidth(), text.getHeight()) * 0.175));
    colour.setAlpha(255);
    box->drawButton({text.UpperLeftCorner - padding, text.LowerRightCorner + padding}, nullptr,
                    plain ? colour : darkened(colour));
}
