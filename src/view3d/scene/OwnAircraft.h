#pragma once

#include "view3d/scene/nodes.h"

namespace view3d {

struct FlightData;

/// The model that the chase camera follows: yellow while the sensors are in doubt, red when they are wrong.
class OwnAircraft {
public:
    /// The span is in metres.
    OwnAircraft(const Context& context, float span);

    void render(const FlightData& flight, irr::core::vector3df place);

private:
    const Context& context_;
    const Node<irr::scene::IMeshSceneNode> model_;
};

}  // namespace view3d
