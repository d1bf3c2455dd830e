#pragma once

#include <cstddef>

#include "sideview/ProfileFrame.h"

class Context;

/// A finger on the handle of a leg's altitude. The handle follows at once, the flight plan when the finger is
/// lifted. Positions are pixels of the window.
class HandleDrag {
public:
    HandleDrag(Context& context, int markerSize) : context_(context), markerSize_(markerSize) {}

    /// Takes the handle that is there, if any.
    void begin(const ProfileFrame& frame, irr::core::position2di position);
    /// A drag ends with the profile in which it has begun.
    bool isActive() const { return getMarker() != nullptr; }
    /// The handle taken last, also once the finger has left it. Null before the first one.
    const PointCall::AltitudeMarker* getLastMarker() const;

    // Only while it is active

    /// Far to a side, the leg's altitude becomes automatic and the drag ends.
    void moveTo(const ProfileFrame& frame, irr::core::position2di position);
    /// True when that has changed the plan.
    bool drop();

    /// The handle goes back to where it was.
    void cancel();

private:
    PointCall::AltitudeMarker* getMarker() const;
    double snap(double metres) const;
    void setLegAltitude(PointCall::AltitudeMarker& marker, double metres);

    Context& context_;
    const int markerSize_;
    const PointCall* call_ = nullptr;  // may be deleted: only compared
    std::size_t index_ = 0;            // of its altitude markers
    double formerAltitude_ = 0;
    const IProcedure* procedure_ = nullptr;  // of the handle taken last; may be deleted, too
};
