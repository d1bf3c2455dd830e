#pragma once

#include "foundation/irrlicht.h"

class ViewCamera;
class ViewSheet;

/// Horizon, pitch ladder, the lines of an instrument landing system and the centre mark. `screenRoot` is the
/// square root of the screen's area. The ladder has no figures where they would be cut by the panel's edge,
/// by the bank scale or by what is `covered`.
void drawCockpitSymbols(const ViewSheet& sheet, const ViewCamera& camera, double screenRoot,
                        const irr::core::recti& covered);

/// Over a scene that no longer follows the flight, as over the round instruments.
void drawFailureCross(const ViewSheet& sheet);
