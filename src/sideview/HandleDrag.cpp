#include "sideview/HandleDrag.h"

#include <algorithm>
#include <cmath>

#include "foundation/geo/units.h"
#include "foundation/text/UnitConverter.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"

using namespace irr;

PointCall::AltitudeMarker* HandleDrag::getMarker() const {
    PointCall* const call = context_.procedureManager->getLastPointCall();
    return call && call == call_ && index_ < call->altitudeMarkers.size() ? &call->altitudeMarkers[index_]
                                                                          : nullptr;
}

const PointCall::AltitudeMarker* HandleDrag::getLastMarker() const {
    const PointCall* const call = context_.procedureManager->getLastPointCall();
    if (!call) return nullptr;
    const auto marker =
        std::ranges::find(call->altitudeMarkers, procedure_, &PointCall::AltitudeMarker::procedure);
    return marker == call->altitudeMarkers.end() ? nullptr : &*marker;
}

/// Of two that overlap it takes the later, which is drawn on top.
void HandleDrag::begin(const ProfileFrame& frame, core::position2di position) {
    const PointCall* const call = context_.procedureManager->getLastPointCall();
    if (!call) return;
    const core::position2di finger = position - frame.area.UpperLeftCorner;
    const int reach = markerSize_ / 2;
    for (std::size_t i = 0; i < call->altitudeMarkers.size(); ++i) {
        const core::vector2d<double> handle = frame.getHandle(*call, call->altitudeMarkers[i]);
        if (std::abs(finger.X - handle.X) > reach || std::abs(finger.Y - handle.Y) > reach) continue;
        call_ = call;
        index_ = i;
        formerAltitude_ = call->altitudeMarkers[i].altitude;
        procedure_ = call->altitudeMarkers[i].procedure;
    }
}

void HandleDrag::moveTo(const ProfileFrame& frame, core::position2di position) {
    PointCall::AltitudeMarker& marker = *getMarker();
    const core::position2di finger = position - frame.area.UpperLeftCorner;
    if (std::abs(finger.X - frame.getX(marker.sample)) > 2 * markerSize_)
        setLegAltitude(marker, IProcedure::autoAltitude);
    else
        marker.altitude = snap(std::max(frame.getAltitude(finger.Y), frame.bottomAltitude));
}

bool HandleDrag::drop() {
    constexpr double sameMetres = 1;
    PointCall::AltitudeMarker& marker = *getMarker();
    call_ = nullptr;
    if (std::abs(marker.altitude - marker.procedure->getLocationAltitude()) <= sameMetres) return false;
    setLegAltitude(marker, marker.altitude);
    return true;
}

void HandleDrag::cancel() {
    if (PointCall::AltitudeMarker* marker = getMarker()) marker->altitude = formerAltitude_;
    call_ = nullptr;
}

double HandleDrag::snap(double metres) const {
    const int unit = context_.unitConverter->getDefaultUnit(units::ALTITUDE);
    if (unit != units::FT && unit != units::M) return metres;
    const double step = unit == units::FT ? 250 * metresPerFoot : 100;
    return std::round(metres / step) * step;
}

/// Deletes the marker with its profile.
void HandleDrag::setLegAltitude(PointCall::AltitudeMarker& marker, double metres) {
    call_ = nullptr;
    marker.altitude = metres;
    marker.procedure->setLocationAltitude(metres);
    context_.procedureManager->calculateCourseList(true, true);
}
