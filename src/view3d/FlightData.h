#pragma once

#include <optional>
#include <string>

#include "foundation/geo/ChartPosition.h"
#include "foundation/math/Matrix3x3.h"

/// What one frame shows of the flight. Altitudes are metres above mean sea level, speeds knots, angles
/// degrees. All numbers are finite; what no source measures is missing.
struct FlightData {
    // The last known ones, by which the scene is placed
    ChartPosition position{9.1, 48.52};
    double altitude = 0;
    double heading = 0;
    std::optional<Matrix3x3> orientation;

    // Whether they are still good for an indication
    bool hasPosition = true;
    bool hasAltitude = false;
    bool hasHeading = true;
    bool hasAttitude = false;
    bool isFrozen = false;  // the scene no longer follows position, altitude, heading or attitude

    /// The worst of position, heading, altitude and attitude.
    enum Status { Good, Doubtful, Wrong };
    Status status = Good;

    std::optional<double> airSpeed;
    std::optional<double> groundSpeed;
    std::optional<double> trueAirspeed;
    std::optional<double> angleOfAttack;  // 1 is the greatest

    std::optional<double> indicatedAltitude;
    std::wstring altimeterSetting;
    std::optional<double> verticalSpeed;  // m/s
    std::optional<double> terrainElevation;
    std::optional<double> safeAltitude;  // clear of terrain and obstacles nearby

    std::optional<double> slip;      // the acceleration's share to the right, -1 to 1
    std::optional<double> turnRate;  // per second
    std::optional<double> trueHeading;
    std::optional<double> magneticHeading;

    // Where the beam of an instrument landing system is: -1 to 1, to the right and down
    std::optional<double> localizer;
    std::optional<double> glideslope;

    /// Of the aircraft's profile. Vsse is negative when there is none.
    struct VSpeeds {
        int Vso = 55, Vs = 48, Vfe = 105, Vno = 140, Vne = 200, Vsse = -1;
    };
    VSpeeds vSpeeds;

    struct Guidance {
        bool isActive = false;
        std::wstring target;  // empty unless it is a chart element
        std::optional<double> bearing;
        std::optional<double> lengthNm;
        std::optional<int> secondsToGo;
    };
    Guidance guidance;
};
