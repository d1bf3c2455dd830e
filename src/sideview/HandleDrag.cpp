#include "sideview/HandleDrag.h"

#include <algorithm>
#include <cmath>

#include "foundation/geo/units.h"
#include "foundation/text/UnitConverter.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"

using namespace irr;

PointCall::AltitudeMarker* HandleDrag::getLastMarker() const {
    PointCall* const call = context_.procedureManager->getLastPointCall();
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
    for (const PointCall::AltitudeMarker& marker : call->altitudeMarkers) {
        const core::vector2d<double> handle = frame.getHandle(*call, marker);
        if (std::abs(finger.X - handle.X) > reach || std::abs(finger.Y - handle.Y) > reach) continue;
        procedure_ = marker.procedure;
        isHeld_ = true;
    }
}

void HandleDrag::moveTo(const ProfileFrame& frame, core::position2di position) {
    PointCall::AltitudeMarker& marker = *getLastMarker();
    const core::position2di finger = position - frame.area.UpperLeftCorner;
    if (std::abs(finger.X - frame.getX(marker.sample)) > 2 * markerSize_)
        setLegAltitude(marker, IProcedure::autoAltitude);
    else
        marker.altitude = snap(std::max(frame.getAltitude(finger.Y), frame.bottomAltitude));
}

bool HandleDrag::drop() {
    constexpr double sameMetres = 1;
    PointCall::AltitudeMarker& marker = *getLastMarker();
    isHeld_ = false;
    if (std::abs(marker.altitude - marker.procedure->getLocationAltitude()) <= sameMetres) return false;
    setLegAltitude(marker, marker.altitude);
    return true;
}

void HandleDrag::cancel() {
    if (isActive()) getLastMarker()->altitude = procedure_->getLocationAltitude();
    isHeld_ = false;
}

void HandleDrag::OnProcedureChanged() {
    cancel();
    if (!context_.procedureManager->contains(procedure_)) procedure_ = nullptr;
}

double HandleDrag::snap(double metres) const {
    const int unit = context_.unitConverter->getDefaultUnit(units::ALTITUDE);
    if (unit != units::FT && unit != units::M) return metres;
    const double step = unit == units::FT ? 250 * metresPerFoot : 100;
    return std::round(metres / step) * step;
}

/// Deletes the marker with its profile.
void HandleDrag::setLegAltitude(PointCall::AltitudeMarker& marker, double metres) {
    isHeld_ = false;
    marker.altitude = metres;
    IProcedure* const leg = marker.procedure;
    context_.procedureManager->edit([=](FlightPlan&) { leg->setLocationAltitude(metres); }, true);
}
