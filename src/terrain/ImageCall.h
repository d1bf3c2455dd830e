#pragma once

#include <functional>

#include "foundation/geo/ChartPosition.h"
#include "foundation/irrlicht.h"

class ITerrainImageReceiver;
class ITerrainNode;

/// A request for a terrain image, and later its result.
///
/// A pixel holds the height in metres plus 12000 in green (high byte) and blue, and the ground's unit normal
/// in alpha (x) and red (z), with -1 to 1 as 0 to 255.
struct ImageCall {
    /// Leaves images alone that aren't A8R8G8B8. Asks before each row whether to go on.
    void fill(ITerrainNode& terrain, const std::function<bool()>& mayGoOn);

    ITerrainImageReceiver* caller = nullptr;
    ChartPosition northWest, southEast;   // the first and the last pixel
    irr::video::IImage* image = nullptr;  // the caller's

    bool undefined = true;  // no pixel has a height; those without one count as 0
    float minHeight = 0;
    float averageHeight = 0;
    float maxHeight = 0;
};
