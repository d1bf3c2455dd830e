#pragma once

#include "map2d/view/MapView.h"

/// The finger that came down on a map. What it touched there is all that it acts on until it is lifted.
/// Points are pixels of the panel.
struct MapFinger {
    enum Target { Compass, Lock, ZoomStrip, List, Leg, Map };

    Target target;
    irr::core::vector2di start;
    double startSecs;
    MapView::Mode formerMode;  // of the view, when it came down
    bool isStroke = false;     // it has moved, and not only trembled
    double farthest = 0;       // pixels that it has been away from its start
};
