#pragma once

#include <string>

#include "foundation/geo/ChartPosition.h"
#include "foundation/irrlicht.h"

class AirportElement;
struct Runway;

// Most runways lack surveyed thresholds and many a length. Map, 3D view and approaches all estimate them
// here. The select functions always give an answer, and return whether it comes from surveyed data.

/// The direction of a landing on that end.
bool selectRunwayDirection(const Runway& runway, bool end0, double& bearingDeg);

/// Falls back on the airport's elevation, which may be unknown.
bool selectThreshholdElevation(const AirportElement& airport, const Runway& runway, bool end0, int& feet);

/// Measures from the other threshold, else centres the runway on the airport. Estimated longitudes are those
/// of Vector3df642ChartPosition().
bool selectThreshholdPosition(const AirportElement& airport, const Runway& runway, bool end0,
                              ChartPosition& position);

/// Both thresholds, after correctThreshholdPosition().
void selectAndCorrectThresholdPositions(const AirportElement& airport, const Runway& runway,
                                        ChartPosition& position0, ChartPosition& position1);

/// Moves an "L" or "R" runway without any surveyed threshold to its side, so that parallel ones don't lie on
/// each other. The points are in a local metre frame.
void correctThreshholdPosition(const Runway& runway, irr::core::vector3d<double>& point0,
                               irr::core::vector3d<double>& point1);

/// Sets the accuracy to low when the thresholds contradict the length.
void checkPosLengthAccuracy(Runway& runway);

/// "01" to "36".
std::string dir2Label(double degrees);
/// Without folding: 0 gives "00".
std::string RunwayDir(int degrees);
/// The end's name, else the label of its direction.
std::string getRunwayEndLabel(const Runway& runway, bool end0);
