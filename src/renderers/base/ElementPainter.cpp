/*
 * Loads pictures and draws them through the shared drawer, as symbols, highlights, lines or list
 * sketches. The symbol methods all end in draw, which, like drawLine, sets the drawer's state and
 * afterwards puts back white and, where it changed it, the repeating wrap. A missing picture
 * returns before any state is touched.
 */
#include "renderers/base/ElementPainter.h"

#include <algorithm>
#include <cmath>

#include "charts/IChartElementRenderer.h"
#include "graphics/drawing/Drawer2D.h"
#include "shell/Context.h"

using namespace irr;

// Members are initialised in the order of their declaration, which matters here: the measure needs
// the screen, and load needs the context. The double{1} makes the product floating-point from the
// start, so it can't overflow an integer.
ElementPainter::ElementPainter(Context& context)
    : context(context),
      driver(*context.device->getVideoDriver()),
      drawer(*context.drawer),
      screen(driver.getScreenSize()),
      screenMeasure(std::sqrt(double{1} * screen.Width * screen.Height)),
      highlight_(load("selected")) {}

ElementPainter::Picture ElementPainter::load(const std::string& name) const {
    return context.getPicture("media/" + name + ".png");
}

int ElementPainter::getStyle2D() const {
    // A stored value outside the range is moved to the nearest style, -1 to 0 for instance.
    return std::clamp(context.getStyle2D(), 0, IChartElementRenderer::styleCount - 1);
}

void ElementPainter::draw(Picture picture, core::vector2di point, core::dimension2di size,
                          core::vector2df anchor, video::SColor tint, float angleDeg) const {
    if (!picture) return;
    drawer.setColor(tint);
    // With a repeating wrap, filtering would mix the opposite edge into the border of such a
    // picture.
    drawer.setTextureWrap(video::ETC_CLAMP, video::ETC_CLAMP);  // some reach their edge
    drawer.draw(picture, point, size, angleDeg, anchor);
    // drawLine sets no wrap of its own, so it works with the one left here.
    drawer.setTextureWrap(video::ETC_REPEAT, video::ETC_REPEAT);
    drawer.setColor(white);
}

void ElementPainter::drawCentred(Picture picture, core::vector2di centre, int side, float angleDeg) const {
    draw(picture, centre, {side, side}, {0.5f, 0.5f}, white, angleDeg);
}

void ElementPainter::drawHighlight(core::vector2di point, double side, core::vector2df anchor) const {
    const int pixels = static_cast<int>(side);
    draw(highlight_, point, {pixels, pixels}, anchor);
}

void ElementPainter::drawLine(Picture picture, core::vector2di from, core::vector2di to, int width,
                              video::SColor colour) const {
    if (!picture) return;
    drawer.setColor(colour);
    drawer.drawLine(picture, from, to, width, 0.5f);
    drawer.setColor(white);
}

int ElementPainter::getSketchSide(core::dimension2di area) const {
    // On a 1920 × 1080 screen the limit is 108 pixels; an area of 200 × 40 lowers it to 40.
    return std::min({std::min(screen.Width, screen.Height) / 10, area.Width, area.Height});
}

void ElementPainter::drawSketchSymbol(Picture picture, const core::recti& area, video::SColor tint,
                                      double heightShare) const {
    const int width = getSketchSide(area.getSize());
    // Only the width is fitted to the area. With a share above 1 the height can exceed it.
    const int height = static_cast<int>(std::lround(width * heightShare));
    // The anchor is the top left corner, so half the size is taken off the centre: a symbol of 108
    // × 54 starts 54 pixels to the left and 27 above.
    draw(picture, area.getCenter() - core::vector2di(width / 2, height / 2), {width, height}, {0, 0}, tint);
}
