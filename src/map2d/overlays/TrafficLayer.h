#pragma once

#include <optional>
#include <string>

#include "map2d/MapScene.h"
#include "panels/PanelText.h"

class TrafficElement;

/// Other aircraft, with their height above or below the own one and their call signs.
class TrafficLayer {
public:
    explicit TrafficLayer(const MapScene& scene);

    void render();

private:
    void drawTarget(const TrafficElement& target, std::optional<double> relativeAltitude);
    /// The box for `line_`, centred below the point.
    irr::core::recti placeLineBelow(irr::core::vector2di point, float scale) const;

    const MapScene& scene_;
    PanelText text_;
    irr::video::ITexture* const symbol_;
    irr::video::ITexture* const ring_;  // where nobody knows its track
    std::wstring line_;                 // kept for its storage
};

/// From red for traffic at the own altitude over yellow to green.
irr::video::SColor getTrafficColour(double relativeAltitudeMetres, const MapStyle& style);
