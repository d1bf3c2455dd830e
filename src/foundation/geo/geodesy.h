#pragma once

#include <vector>

#include "foundation/geo/ChartPosition.h"
#include "foundation/irrlicht.h"

// Distances in metres on a sphere, bearings in degrees clockwise from true north, 0 up to, but never, 360.

/// One degree of latitude anywhere, one of longitude at the equator.
inline constexpr double metresPerDegree = 111194.940345393;

/// Points closer than this count as one place, so there is no bearing between them.
inline constexpr double samePlaceMetres = 1;

double calcDistance2(const ChartPosition& from, const ChartPosition& to);

/// The bearing at `from` of the shortest way to `to`. 90 when both are the same place.
double calcBearing2(const ChartPosition& from, const ChartPosition& to);

// The local metre frame: a flat map around a reference position, x east, y up, z north. East-west distances
// are right at the latitude of the reference only. The frame has no edge: x counts the shorter way round.

irr::core::vector3d<double> ChartPosition2Vector3df64(const ChartPosition& reference,
                                                      const ChartPosition& position, double height = 0);
irr::core::vector3df ChartPosition2Vector3df(const ChartPosition& reference, const ChartPosition& position,
                                             float height = 0);

/// The longitude comes out above 0 and may exceed 360: a reference at 0 gives 360, one at -10 gives 350.
ChartPosition Vector3df642ChartPosition(const ChartPosition& reference,
                                        const irr::core::vector3d<double>& vector);
ChartPosition Vector3df2ChartPosition(const ChartPosition& reference, const irr::core::vector3df& vector);

// Directions from the centre of the earth: x to 0° east on the equator, z to 90° east, y to the north pole.

irr::core::vector3d<double> calcVectorFromChartPositionf64(double longitude, double latitude);

/// The vector may have any length. Longitude 0 up to, but never, 360. What the vector leaves open is 0.
void calcChartPositionFromVector(const irr::core::vector3d<double>& vector, double& longitude,
                                 double& latitude);

// Between two such directions of any length.
double calcDistance(irr::core::vector3d<double> from, irr::core::vector3d<double> to);
double calcBearing(irr::core::vector3d<double> from, irr::core::vector3d<double> to);

// Areas. Those in m² are measured in the metre frame of the first position.

/// In m², of the polygon through the positions.
double calcPolyLineArea(const std::vector<ChartPosition>& positions);

/// The box around the positions and its area in m². Without a position the corners stay as they are.
/// False for fewer than two positions.
bool calculateBoundingBox(ChartPosition& northWest, ChartPosition& southEast, double& area,
                          const std::vector<ChartPosition>& positions);

/// The corners of a square with sides of `side` metres. Longitudes as from Vector3df642ChartPosition().
void calcRectangleAround(ChartPosition& northWest, ChartPosition& southEast, const ChartPosition& center,
                         double side);

/// In km², of the box between a western and an eastern meridian. From 0 to 360 it is empty.
double calcConstrainedArea(const ChartPosition& west, const ChartPosition& east);
