#pragma once

#include <array>

#include "renderers/base/ElementPainter.h"
#include "renderers/base/SceneModel.h"

class AirportElement;
struct Runway;

/// Runways in the 3D view, wider than they are. They lie on top of the terrain beneath them, and behind a
/// ridge that stands in front.
class RunwayModel {
public:
    explicit RunwayModel(const ElementPainter& painter);

    /// The number painted on end 0, modulo 36.
    static int getPlateIndex(const Runway& runway, double bearingDeg);

    void draw(const AirportElement& airport, const Runway& runway, const Map3D& map);

private:
    static constexpr int plateCount = 36;

    irr::scene::ISceneManager& scene_;
    SceneModel model_;  // a metre long and wide; its origin is the middle of end 1
    std::array<ElementPainter::Picture, plateCount> plates_;
};
