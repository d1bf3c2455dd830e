#pragma once

#include <vector>

#include "view3d/scene/nodes.h"

class TrafficElement;

class ViewCamera;
struct FlightData;
class ViewSheet;

/// The other aircraft in sight, each as a model in a ring, with how much higher it is. Terrain never hides
/// them.
class ViewTraffic {
public:
    explicit ViewTraffic(const Context& context);

    /// Finds them and draws their models.
    void render(const FlightData& flight, const ViewCamera& camera);
    bool isAnyoneInSight() const { return !sightings_.empty(); }
    /// For those found last.
    void drawMarks(const ViewSheet& sheet) const;
    /// Once more, without figures, for those at the own height.
    void drawNearRings(const ViewSheet& sheet) const;

private:
    struct Sighting {
        irr::core::vector2di point;   // pixels of the panel
        std::optional<double> climb;  // metres above the own aircraft
    };
    void drawMark(const ViewSheet& sheet, const Sighting& sighting) const;
    void renderModel(const TrafficElement& target, irr::core::vector3df place, float ownAltitude);

    const Context& context_;
    const OwnedNode<irr::scene::IMeshSceneNode> model_;
    std::vector<Sighting> sightings_;
};
