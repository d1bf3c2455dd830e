#pragma once

#include <optional>

#include "map2d/view/MapView.h"

/// Moves a view that the user has taken away from the aircraft: with a finger, gliding on after it, and in
/// short animations. In pixels of the panel.
class MapMotion {
public:
    MapMotion(MapView& view, double screenMeasure) : view_(view), screenMeasure_(screenMeasure) {}

    /// The first time, this brings the map to the aircraft, however it was moved before. So does a place that
    /// the user has chosen to plan from, and the first one that is measured after it.
    void setAircraft(ChartPosition position, bool isChosen);
    bool hasAircraft() const { return hasAircraft_; }

    /// A free map follows the aircraft again, keeping its offset. An animation has arrived then.
    void follow();
    /// The aircraft is at its usual place again, at once.
    void dropOffset();
    /// Track up, the aircraft is always at its own place.
    void toggleTrackUp();

    /// The user has done something with the map.
    void noteChange();
    /// Nothing was done for that long.
    bool isIdle(double secs) const;
    /// The same, but for the time in which windows have hidden the map.
    bool isLeftAlone(double secs) const { return isIdle(secs + hiddenSecs_); }
    /// No window has kept the map from being drawn since the last frame.
    void OnPageChange();

    // One finger

    void press();
    /// From where it came down.
    void dragBy(irr::core::vector2di way);
    /// Keeps the map where the finger has left it, to glide on from there.
    void settleDrag();
    void stop() { velocity_.set(0, 0); }
    bool isGliding() const { return gliding_; }

    /// Frees the map.
    void jumpTo(ChartPosition middle);
    void bringToMiddle(irr::core::vector2di point);
    void returnToAircraft();

    /// Once a frame. A map that a finger holds doesn't move by itself.
    void update(bool isHeld, bool isUnderWindow);

private:
    struct Animation {
        PanOffset from, to;
        double startSecs;
    };

    void updateMouseSpeed(irr::core::vector2di way);
    void animateTo(PanOffset target);
    void animate();
    void glide();

    MapView& view_;
    const double screenMeasure_;
    bool hasAircraft_ = false;
    bool isChosen_ = false;  // where it is
    double lastChangeSecs_ = 0;
    double hiddenSecs_ = 0;  // by windows, since then
    double lastFrameSecs_ = 0;
    MapView::Mode lastMode_ = MapView::Mode::Free;  // at the last update()

    irr::core::vector2di sampleWay_;  // of the finger
    double sampleSecs_ = 0;
    irr::core::vector2d<double> velocity_;  // pixels per second
    PanOffset offsetAtRelease_;
    bool gliding_ = false;
    std::optional<Animation> animation_;
};
