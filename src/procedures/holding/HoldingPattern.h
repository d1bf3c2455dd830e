#pragma once

/// The shape of a holding's racetrack.
struct HoldingPattern {
    double holdingCourse = 0;  // of the inbound leg, degrees true
    double legLength = 2;      // nautical miles
    bool rightTurns = true;
};
