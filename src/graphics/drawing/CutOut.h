#pragma once

#include "foundation/Counted.h"

/// The parts of a picture that aren't transparent, as triangles on a square of 1 × 1. Drawing only these
/// saves time wherever the processor has to fill the pixels.
class CutOut {
public:
    explicit CutOut(irr::video::ITexture& picture);

    const irr::scene::IMeshBuffer& inColor(irr::video::SColor color);

private:
    const Counted<irr::video::ITexture> picture_;  // so that no other one gets its address
    irr::scene::SMeshBuffer triangles_;
};
