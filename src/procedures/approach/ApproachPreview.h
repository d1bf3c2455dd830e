#pragma once

#include "foundation/geo/ChartPosition.h"
#include "foundation/irrlicht.h"

class AirportElement;
class Context;
struct AppRunway;

/// What the preview of an approach adds to the sketch of its airport: an arrow before the threshold, and the
/// aircraft. One that is too far away is shown in a box at the border, in its direction.
class ApproachPreview {
public:
    explicit ApproachPreview(Context& context);

    /// The area is in pixels of the window.
    void render(const AirportElement& airport, const AppRunway& runway, const irr::core::recti& area) const;

private:
    struct View;

    void renderArrow(const View& view, const AirportElement& airport, const AppRunway& runway) const;
    void renderAircraft(const View& view, const ChartPosition& position, double heading) const;
    /// Returns the middle of the box.
    irr::core::vector2di renderBoxAtBorder(const View& view, double bearing) const;

    Context& context_;
    irr::video::ITexture* const arrow_;  // both the driver's
    irr::video::ITexture* const aircraft_;
};
