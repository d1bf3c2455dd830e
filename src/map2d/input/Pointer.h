#pragma once

#include "map2d/view/MapView.h"

struct MapParts;

/// One finger, or the mouse: it taps and drags the map, its instruments and the legs of the route.
class Pointer {
public:
    explicit Pointer(MapParts& parts) : parts_(parts) {}

    /// With `blocked` only the instruments react.
    void processMouse(const irr::SEvent::SMouseInput& mouse, bool blocked);
    /// Once a frame: opens the long-tap menu when a finger has stayed long enough.
    void checkLongPress();

private:
    struct Action {
        irr::EMOUSE_INPUT_EVENT kind;
        bool held;
        irr::core::vector2di point;  // pixels of the panel
    };

    bool useInstruments(const irr::SEvent::SMouseInput& mouse, const Action& action);
    bool isOnMap(irr::core::vector2di point) const;
    void press(irr::core::vector2di point);
    void dragLeg(const Action& action);
    void moveMap(const Action& action);
    void dragMap(const Action& action);
    void watchTap(const Action& action);

    MapParts& parts_;
    MapView::Mode modeBeforeLegDrag_ = MapView::Mode::NorthUp;
};
