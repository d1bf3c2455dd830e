#pragma once

#include "sideview/ProfileFrame.h"

class AirspaceElement;

// What the side view draws, in the pixels of a ProfileFrame.

/// Limits above ground take in all that they mean anywhere on that stretch. Flight levels lie lower when the
/// pressure at sea level, in hPa, is low.
irr::core::recti getAirspaceBox(const ProfileFrame& frame, const PointCall& call,
                                const PointCall::CrossedAirspace& crossing, const AirspaceElement& airspace,
                                double seaLevelPressure);

/// Whether the planned altitude has a corner there: at an end, where its slope changes, or beside another
/// kind of course.
bool isRouteVertex(const PointCall& call, std::uint32_t sample);
