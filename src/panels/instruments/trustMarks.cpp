/*
 * Marks an area with a frame or a cross, both sized by the area itself.
 */
#include "panels/instruments/trustMarks.h"

#include <algorithm>

#include "foundation/math/rects.h"
#include "graphics/drawing/Drawer2D.h"

using namespace irr;

int getFrameWidth(const core::recti& area) {
    const int side = std::min(area.getWidth(), area.getHeight());
    // A side of 160 gives 10 pixels, one of 20 the minimum of 2. Below 8 the quarter wins: a side
    // of 4 gets 1, so opposite bars never meet.
    return std::min(std::max(2, side / 16), side / 4);  // previews of pages are tiny
}

void drawDoubtfulFrame(video::IVideoDriver& driver, const core::recti& area) {
    const int width = getFrameWidth(area);
    const auto [left, top] = std::pair(area.UpperLeftCorner.X, area.UpperLeftCorner.Y);
    const auto [right, bottom] = std::pair(area.LowerRightCorner.X, area.LowerRightCorner.Y);
    driver.draw2DRectangle(doubtfulColor, {left, top, right, top + width});
    driver.draw2DRectangle(doubtfulColor, {left, bottom - width, right, bottom});
    // The side bars stop short of the other two, so no corner is painted twice.
    driver.draw2DRectangle(doubtfulColor, {left, top + width, left + width, bottom - width});
    driver.draw2DRectangle(doubtfulColor, {right - width, top + width, right, bottom - width});
}

void drawCross(Drawer2D& drawer, video::ITexture* cross, const core::recti& area) {
    // Cuts 22 percent off each edge of the picture, so that its middle fills the square. The full
    // range is put back below for whatever the drawer draws next.
    drawer.setTextureCoordinates({{{0.22f, 0.22f}, {0.78f, 0.22f}, {0.22f, 0.78f}, {0.78f, 0.78f}}});
    drawer.draw(cross, makeQuadratic(area));
    drawer.setTextureCoordinates({{{0, 0}, {1, 0}, {0, 1}, {1, 1}}});
}
