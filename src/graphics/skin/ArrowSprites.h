#pragma once

#include "foundation/irrlicht.h"

/// The arrows on the buttons of scroll bars and combo boxes. Irrlicht's own have one size, at which they are
/// specks on a large screen.
class ArrowSprites {
public:
    /// Adds four sprites to the skin's bank and makes them its cursor icons. They are empty until resize().
    ArrowSprites(irr::gui::IGUISkin& skin, irr::video::IVideoDriver& driver);

    /// Controls that exist already follow.
    void resize(int widthPixels);

private:
    irr::video::IVideoDriver& driver_;
    irr::gui::IGUISpriteBank& bank_;  // the skin's
    const irr::u32 textureIndex_;
    const irr::u32 firstPosition_;
};
