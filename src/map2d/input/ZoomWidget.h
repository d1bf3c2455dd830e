#pragma once

#include "map2d/MapScene.h"
#include "panels/PanelText.h"

class MapControls;

/// The strip at the right edge of a map that follows the aircraft. A finger that slides along it zooms, and
/// so does one that is put on one of its ends and lifted there. Points are pixels of the panel.
class ZoomWidget {
public:
    ZoomWidget(const MapScene& scene, MapControls& controls);

    void render();

    bool isAt(irr::core::vector2di point) const { return place_.isPointInside(point); }
    void press();
    void slideTo(irr::core::vector2di point);
    void lift(irr::core::vector2di point);

private:
    irr::core::recti findPlace() const;
    irr::core::recti getPlusEnd() const;
    irr::core::recti getMinusEnd() const;

    const MapScene& scene_;
    MapControls& controls_;
    PanelText text_;
    irr::video::ITexture* const normal_;
    irr::video::ITexture* const pressed_;

    irr::core::recti place_{0, 0, -1, -1};  // nowhere until it is drawn
    double startZoom_ = 0;
    bool isSliding_ = false;
};
