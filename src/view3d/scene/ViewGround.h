#pragma once

#include <optional>

#include "view3d/scene/PlacedMesh.h"

class Context;

struct FlightData;

/// The terrain manager's two meshes, coloured by height and by how close they come to the aircraft's
/// altitude.
class ViewGround {
public:
    explicit ViewGround(const Context& context);

    /// Of the near mesh, in metres. None without one, or when it knows no height.
    std::optional<double> getMaxElevation() const;

    /// The sun goes round with the time.
    void render(const FlightData& flight, double nowSecs) const;

private:
    void setShader(const FlightData& flight, double nowSecs) const;
    void drawWideMesh(const PlacedMesh& wide, ChartPosition aircraft) const;

    const Context& context_;
    irr::video::IVideoDriver& driver_;
    irr::video::SMaterial nearMaterial_;
    irr::video::SMaterial wideMaterial_;
};
