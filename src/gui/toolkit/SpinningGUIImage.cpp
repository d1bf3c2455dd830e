/*
 * Draws the picture turned by an angle taken from the shared toolkit clock alone, so no state is
 * kept between frames.
 */
#include "gui/toolkit/SpinningGUIImage.h"

#include <cmath>

#include "graphics/drawing/Drawer2D.h"
#include "gui/toolkit/toolkitSecs.h"

using namespace irr;

void SpinningGUIImage::drawPicture(Drawer2D& drawer, video::ITexture* texture, const core::recti& place) {
    // Only the fraction of a turn counts: 0.25 turns per second at 10 s make 2.5, so 0.5 or 180
    // degrees.
    const double turns = std::fmod(frequency_ * toolkitSecs(), 1);
    drawer.draw(texture, place.getCenter(), place.getSize(), static_cast<float>(360 * turns), {0.5f, 0.5f});
}
