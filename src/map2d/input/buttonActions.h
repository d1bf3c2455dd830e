#pragma once

#include "foundation/irrlicht.h"

struct MapParts;

/// Acts on a map's buttons and windows. Any button that isn't one for looking around, whoever's it is, ends
/// the free mode. False keeps the event from others.
bool processGUIEvent(MapParts& parts, const irr::SEvent::SGUIEvent& event);
