#pragma once

#include "sideview/ProfileFrame.h"

class Context;

/// A finger on the handle of a leg's altitude. The handle follows at once, the flight plan when the finger is
/// lifted. Positions are pixels of the window.
class HandleDrag {
public:
    HandleDrag(Context& context, int markerSize) : context_(context), markerSize_(markerSize) {}

    /// Takes the handle that is there, if any.
    void begin(const ProfileFrame& frame, irr::core::position2di position);
    bool isActive() const { return isHeld_ && getLastMarker(); }
    /// The handle taken last, also once the finger has left it. Null before the first one, and while there is
    /// no profile.
    PointCall::AltitudeMarker* getLastMarker() const;

    // Only while it is active

    /// Far to a side, the leg's altitude becomes automatic and the drag ends.
    void moveTo(const ProfileFrame& frame, irr::core::position2di position);
    /// True when that has changed the plan.
    bool drop();

    /// The handle goes back to where it was.
    void cancel();
    /// Cancels too, and forgets a leg that is gone: another one may get its address.
    void OnProcedureChanged();

private:
    double snap(double metres) const;
    void setLegAltitude(PointCall::AltitudeMarker& marker, double metres);

    Context& context_;
    const int markerSize_;
    const IProcedure* procedure_ = nullptr;  // of the handle taken last
    bool isHeld_ = false;
};
