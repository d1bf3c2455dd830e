#pragma once

#include "charts/ElementInfo.h"
#include "map2d/MapScene.h"

/// Some elements, such as obstacles, look different with the aircraft's altitude. This tells when.
class AltitudeWatch {
public:
    explicit AltitudeWatch(const MapScene& scene) : scene_(scene) {}

    /// A picture begins, and shows all elements as they look now.
    void reset() { checkedAltitude_ = scene_.getAltitude(); }

    /// Whether an element within the box has changed its look since then, or since the last time that this
    /// was looked into. It looks only on a near map, and after a climb or descent of 250 ft.
    bool checkChange(const GeoBox& box);

private:
    bool changes(int id, const ElementInfo& info, const GeoBox& box, double altitude) const;

    const MapScene& scene_;
    double checkedAltitude_ = 0;  // metres
};
