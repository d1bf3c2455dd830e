#pragma once

#include <string>
#include <string_view>

#include "foundation/geo/ChartPosition.h"

/// What an autopilot needs to know of the current leg.
struct ProcedureData {
    static constexpr std::string_view idleSentence = "$GPRMB,V,,,---,,,,,,,,,V*4b\n";

    /// What the autopilot gets: route and altitude, or the idle sentence while the route is inactive or has a
    /// value that is no number.
    std::string createSentences() const;

    std::string createGPRMB() const;

    bool active = false;
    double crossTrackErrorNM = 0;    // not negative
    double altitudeDeviationFt = 0;  // above the target altitude
    double targetAltitudeFt = 0;
    bool steerRight = false;  // to get back on course
    std::string targetName;
    ChartPosition destination;
    double rangeNM = 0;
    double bearingDeg = 0;
    double closingVelocityKt = 0;
};
