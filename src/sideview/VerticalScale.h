#pragma once

#include <optional>

#include "panels/TwoFingers.h"

struct PointCall;

/// The altitude at the top edge of the side view, in metres. The user zooms it by buttons or with two
/// fingers, but terrain, plan and aircraft always stay in view.
class VerticalScale {
public:
    /// Once a frame. Returns the range from the lowest ground to the top edge, 1 m or more.
    double fit(const PointCall& call, std::optional<double> aircraftAltitude);

    void zoomIn() { maxAltitude_ /= zoomFactor; }
    void zoomOut() { setMaxAltitude(maxAltitude_ * zoomFactor); }
    /// As low as these allow.
    void center() { maxAltitude_ = 0; }

    void OnTouch(const engine::Touch& touch, const irr::core::recti& panel);
    void liftFingers() { fingers_.liftAll(); }
    bool isPinching() const { return fingers_.isPinching(); }

private:
    static constexpr double zoomFactor = 1.5;

    void setMaxAltitude(double metres);

    double maxAltitude_ = 0;
    TwoFingers fingers_;
    double pinchStartMaxAltitude_ = 0;
};
