#pragma once

#include "map2d/MapScene.h"

/// In the lower left corner: the compass, and over it the lock against dragging legs by accident.
class CornerButtons {
public:
    explicit CornerButtons(const MapScene& scene);

    /// `lift` pixels above the panel's lower edge.
    void render(int lift);

    // In pixels of the panel.
    bool isOnCompass(irr::core::vector2di point) const { return compass_.isPointInside(point); }
    bool isOnLock(irr::core::vector2di point) const;

    void toggleLock();

private:
    irr::core::recti getLock() const { return compass_ - irr::core::vector2di(0, compass_.getHeight()); }
    void drawCompass() const;

    const MapScene& scene_;
    irr::video::ITexture* const dial_;
    irr::video::ITexture* const trackUpNeedle_;
    irr::video::ITexture* const northUpNeedle_;
    irr::video::ITexture* const closedLock_;
    irr::video::ITexture* const openLock_;
    irr::core::recti compass_{0, 0, -1, -1};  // nowhere until it is drawn
};
