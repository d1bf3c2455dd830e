#include "charts/elements/airport/runwayGeometry.h"

#include <algorithm>
#include <cmath>

#include "charts/elements/AirportElement.h"
#include "foundation/geo/geodesy.h"
#include "foundation/geo/units.h"
#include "foundation/math/angles.h"
#include "foundation/text/numberFormats.h"

using Vector = irr::core::vector3d<double>;

static double getOppositeDirection(const Runway& runway) { return Angle0to360(runway.directionDeg + 180.0); }

static double estimateLengthMetres(const Runway& runway) {
    constexpr double shortestMetres = 10, unknownMetres = 600;
    return runway.lengthFt > 0 ? std::max(runway.lengthFt * metresPerFoot, shortestMetres) : unknownMetres;
}

/// How far a parallel runway lies beside the airport's position.
static double estimateSideOffsetMetres(const Runway& runway) {
    constexpr double widths = 4, unknownFt = 120, largestFt = 300;
    return (runway.widthFt < 0 ? unknownFt : std::min(widths * runway.widthFt, largestFt)) * metresPerFoot;
}

bool selectRunwayDirection(const Runway& runway, bool end0, double& bearingDeg) {
    if (!runway.hasBothThresholds()) {
        bearingDeg = end0 ? runway.directionDeg : getOppositeDirection(runway);
        return false;
    }
    bearingDeg = calcBearing2(runway.getEnd(end0).threshold, runway.getEnd(!end0).threshold);
    return true;
}

bool selectThreshholdElevation(const AirportElement& airport, const Runway& runway, bool end0, int& feet) {
    const RunwayEnd& end = runway.getEnd(end0);
    feet = end.hasElevation ? end.elevationFt : airport.elevationFt;
    return end.hasElevation;
}

bool selectThreshholdPosition(const AirportElement& airport, const Runway& runway, bool end0,
                              ChartPosition& position) {
    if (runway.hasThreshold(end0)) {
        position = runway.getEnd(end0).threshold;
        return true;
    }
    const double radians = getOppositeDirection(runway) / degreesPerRadian;
    const Vector along = Vector(std::sin(radians), 0, std::cos(radians)) * estimateLengthMetres(runway);
    const Vector toEnd = end0 ? along : -along;
    position = runway.hasThreshold(!end0) ? Vector3df642ChartPosition(runway.getEnd(!end0).threshold, toEnd)
                                          : Vector3df642ChartPosition(airport.position, toEnd / 2);
    return false;
}

void selectAndCorrectThresholdPositions(const AirportElement& airport, const Runway& runway,
                                        ChartPosition& position0, ChartPosition& position1) {
    selectThreshholdPosition(airport, runway, true, position0);
    selectThreshholdPosition(airport, runway, false, position1);
    if (runway.hasAnyThreshold() || runway.ends[0].name.empty()) return;
    Vector point0 = ChartPosition2Vector3df64(airport.position, position0);
    Vector point1 = ChartPosition2Vector3df64(airport.position, position1);
    correctThreshholdPosition(runway, point0, point1);
    position0 = Vector3df642ChartPosition(airport.position, point0);
    position1 = Vector3df642ChartPosition(airport.position, point1);
}

void correctThreshholdPosition(const Runway& runway, Vector& point0, Vector& point1) {
    const std::string& name = runway.ends[0].name;
    const int side = name.ends_with('R') ? 1 : name.ends_with('L') ? -1 : 0;
    if (side == 0 || runway.hasAnyThreshold()) return;
    const Vector right = Vector(point1.Z - point0.Z, 0, point0.X - point1.X).normalize();  // 0 stays 0
    const Vector shift = right * (side * estimateSideOffsetMetres(runway));
    point0 += shift;
    point1 += shift;
}

void checkPosLengthAccuracy(Runway& runway) {
    constexpr double largestErrorMetres = 1000;
    if (!runway.hasBothThresholds() || runway.lengthFt <= 0) return;
    const double length = runway.lengthFt * metresPerFoot;
    const double error = std::abs(calcDistance2(runway.ends[0].threshold, runway.ends[1].threshold) - length);
    if (!(error < std::min(length / 2, largestErrorMetres))) runway.accuracy = LOW_ACCURACY;
}

std::string dir2Label(double degrees) {
    const auto number = static_cast<int>(std::lround(static_cast<float>(Angle0to360(degrees)) / 10));
    return number == 0 ? "36" : withTwoDigits(number);
}

std::string RunwayDir(int degrees) {
    return withTwoDigits(static_cast<int>(static_cast<float>(degrees) / 10 + 0.5f));
}

std::string getRunwayEndLabel(const Runway& runway, bool end0) {
    const std::string& name = runway.getEnd(end0).name;
    return name.empty() ? dir2Label(end0 ? runway.directionDeg : getOppositeDirection(runway)) : name;
}
