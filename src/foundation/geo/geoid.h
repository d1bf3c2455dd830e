#pragma once

/// Height of the EGM84 geoid, which stands for mean sea level, above the WGS84 ellipsoid, in metres.
/// 0 for a position that is no number.
double getInterpolatedUndulation(double longitude, double latitude);

/// Metres above mean sea level from the height above the ellipsoid that satellite receivers measure.
double calcMSLFromWGS84Ellipsoid(double height, double longitude, double latitude);
