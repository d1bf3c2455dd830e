#pragma once

#include "view3d/scene/PlacedMesh.h"
#include "view3d/scene/nodes.h"
#include "view3d/scene/tunnel.h"

class IProcedure;

struct FlightData;

/// The current leg as boxes to fly through: the procedure manager's mesh, or a tunnel of single frames for as
/// long as it has built none.
class ViewRoute {
public:
    ViewRoute(const Context& context, float modelSize);

    void takeMesh();
    void dropMesh() { boxes_ = {}; }

    /// Nothing without a procedure.
    void render(const FlightData& flight);

private:
    void renderProcedure(const IProcedure& procedure, const FlightData& flight);

    const Context& context_;
    PlacedMesh boxes_;
    irr::video::SMaterial boxMaterial_;

    const float frameSpacing_;  // metres
    const OwnedNode<irr::scene::IMeshSceneNode> frame_;
    std::vector<TunnelFrame> frames_;  // kept for its storage
};
