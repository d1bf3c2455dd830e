#pragma once

#include "foundation/irrlicht.h"

/// From where the user has chosen to look, and how closely.
class Viewpoint {
public:
    enum class Mode { Chase, Cockpit, ZoomedCockpit };

    /// Metres; the steps and distances of the chase view follow from it.
    explicit Viewpoint(float modelSize) : modelSize_(modelSize), chaseOffset_(1 - 2 * modelSize) {}

    Mode getMode() const { return mode_; }
    /// From the top of the panel to its bottom.
    double getFieldOfViewDeg() const { return 70 - 10 * (mode_ == Mode::ZoomedCockpit ? zoom_ : 0); }
    /// Metres from the chase camera to the aircraft.
    double getChaseDistance() const { return 2 * modelSize_ + chaseOffset_; }

    void zoomIn();
    void zoomOut();

    void beginPinch();
    /// By how much the fingers have parted since then, as a share of their first distance.
    void pinch(double spread);

    // The chase camera's place around the aircraft, in degrees: azimuth in X, elevation in Y.
    irr::core::vector2df orbit;
    irr::core::vector2df dragOffset;  // of a drag that hasn't ended

private:
    void setZoom(double zoom);
    void leaveZoom();
    void beginChase();
    void setChaseOffset(double offset);

    double modelSize_;
    Mode mode_ = Mode::Cockpit;
    double zoom_ = 0;
    double chaseOffset_;
    double pinchStartZoom_ = 0;
    double pinchStartOffset_ = 0;
};
