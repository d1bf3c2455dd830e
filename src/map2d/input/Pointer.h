#pragma once

#include "map2d/input/MapFinger.h"

struct MapParts;

/// One finger, or the mouse: it taps and drags the map, its instruments and the legs of the route. It comes
/// without its trembling, so any move makes it a stroke.
class Pointer {
public:
    explicit Pointer(MapParts& parts) : parts_(parts) {}

    /// False for a press on the map: whatever the finger does then is the map's.
    bool processMouse(const irr::SEvent::SMouseInput& mouse);
    /// Once a frame: opens the long-tap menu when a finger has stayed long enough.
    void checkLongPress();

private:
    // Points are pixels of the panel.
    MapFinger::Target findTarget(irr::core::vector2di point);
    void press(irr::core::vector2di point);
    void pressMap();
    void move(irr::core::vector2di point);
    void lift(irr::core::vector2di point);
    void liftFromMap();

    MapParts& parts_;
};
