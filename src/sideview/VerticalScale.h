#pragma once

#include <array>
#include <optional>

#include "graphics/engine.h"

struct PointCall;

/// The altitude at the top edge of the side view, in metres. The user zooms it by buttons or with two
/// fingers, but terrain and aircraft always stay in view.
class VerticalScale {
public:
    /// Once a frame. Returns the range from the lowest ground to the top edge, 1 m or more.
    double fit(const PointCall& call, std::optional<double> aircraftAltitude);

    void zoomIn() { maxAltitude_ /= zoomFactor; }
    void zoomOut() { setMaxAltitude(maxAltitude_ * zoomFactor); }
    /// As low as terrain and aircraft allow.
    void center() { maxAltitude_ = 0; }

    /// Of finger 0 or 1.
    void OnTouch(const engine::Touch& touch);
    void liftFingers() { touchDown_ = {}; }
    bool isPinching() const { return touchDown_[0] && touchDown_[1]; }

private:
    static constexpr double zoomFactor = 1.5;

    void setMaxAltitude(double metres);
    double getFingerDistance() const;

    double maxAltitude_ = 0;
    std::array<bool, 2> touchDown_{};
    std::array<irr::core::position2di, 2> touchPos_;
    double pinchStartDistance_ = 0;  // pixels
    double pinchStartMaxAltitude_ = 0;
};
