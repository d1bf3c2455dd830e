#pragma once

#include <optional>

#include "foundation/Counted.h"
#include "view3d/scene/nodes.h"

struct FlightData;
class Viewpoint;

/// Looks at the scene from the cockpit or from behind, and tells where things are seen.
class ViewCamera {
public:
    ViewCamera(const Context& context, double viewRange);

    /// Once a frame.
    void place(const Viewpoint& viewpoint, const FlightData& flight, irr::core::dimension2di panel);

    /// Makes it the scene's and the driver's camera for a while.
    class Use {
    public:
        explicit Use(ViewCamera& camera);
        ~Use();

    private:
        irr::scene::ISceneManager& scene_;
        const Counted<irr::scene::ICameraSceneNode> former_;
    };

    /// Where the aircraft is in the scene: at its altitude, or on the ground when that is a little below.
    irr::core::vector3df getAircraftPlace() const { return aircraftPlace_; }
    /// Radians.
    float getFieldOfView() const { return node_->getFOV(); }

    // To pixels of the panel, once it is in use. None for what lies behind it.

    std::optional<irr::core::vector2df> project(irr::core::vector3df point) const;
    std::optional<irr::core::vector2df> projectDirection(irr::core::vector3df direction) const;

    bool isInPanel(irr::core::vector2df point) const;

private:
    const Context& context_;
    const OwnedNode<irr::scene::ICameraSceneNode> node_;
    irr::core::dimension2df panel_;
    irr::core::vector3df aircraftPlace_;
};
