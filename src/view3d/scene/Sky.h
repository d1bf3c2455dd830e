#pragma once

#include "view3d/scene/nodes.h"

/// What lies behind everything, and the light that falls on the models.
class Sky {
public:
    /// Without a sky box the panel's background shows.
    Sky(const Context& context, bool useSkyBox, float modelSize);

    /// First of all. The light stands above the aircraft, and north of it.
    void render(irr::core::vector3df aircraftPlace);
    /// After the last model.
    void switchLightOff() { light_->setVisible(false); }

private:
    const Context& context_;
    const float lightOffset_;
    const OwnedNode<irr::scene::ILightSceneNode> light_;
    OwnedNode<irr::scene::ISceneNode> box_;  // may be null
};
