#pragma once

#include "view3d/scene/nodes.h"

struct FlightData;

/// The model that the chase camera follows: yellow while the sensors are in doubt, red when they are wrong.
class OwnAircraft {
public:
    /// The span is in metres.
    OwnAircraft(const Context& context, float span);

    void render(const FlightData& flight, irr::core::vector3df place);

private:
    const Context& context_;
    const OwnedNode<irr::scene::IMeshSceneNode> model_;
};
