#pragma once

#include "foundation/irrlicht.h"

class Drawer2D;

// The signs of bad data for panels without a round case. They need the whole window as viewport.

inline const irr::video::SColor doubtfulColor{0xFFFFE11F};

/// How wide the frame around doubtful data is, in pixels.
int getFrameWidth(const irr::core::recti& area);
void drawDoubtfulFrame(irr::video::IVideoDriver& driver, const irr::core::recti& area);

/// Crosses out what is in the middle. `cross` is media/gauge_none.png.
void drawCross(Drawer2D& drawer, irr::video::ITexture* cross, const irr::core::recti& area);
