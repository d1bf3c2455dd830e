#pragma once

#include "foundation/irrlicht.h"

/// The colour of ground at `height` in a landscape from `minHeight` to `maxHeight`: blue at 0, else from
/// green over brown to grey. All in metres.
///
/// With `warnings`, ground above the reference altitude or close below it turns red and yellow; `translucent`
/// then leaves out all other land. Where no shader does so, ground near that altitude is marked in any case.
irr::video::SColor calcTerrainColor(float referenceAltitude, float height, float minHeight, float maxHeight,
                                    bool warnings, bool translucent, bool shaderSupported = true);
