#pragma once

#include "gui/hypertext/Style.h"

/// What the elements of a page need to know while they are drawn. All places are pixels of the window.
struct PageView {
    enum Finger { Away, Pressed, Lifted };  // lifted: it has just tapped, for one frame

    irr::video::IVideoDriver& driver;
    irr::core::recti clip;  // what can be seen of the page
    Finger finger;
    irr::core::position2di pointer;  // the finger, or where it was last

    /// The box behind a text, or the tint of a picture.
    irr::video::SColor getBoxColor(const Style& style, const irr::core::recti& place) const;
    void drawFrame(const Style& style, const irr::core::recti& place) const;
};
