#pragma once

#include "foundation/geo/ChartPosition.h"

/// What lies between two meridians and two parallels, in degrees. It may reach across 0° and 180°.
struct GeoBox {
    /// Maps end here, north and south.
    static constexpr double highestLatitude = 89;

    double west = 0;
    double north = 0;
    double width = 1;  // eastwards
    double height = 1;

    /// From corners whose longitudes count in either way. From 0 to 360 is all the way round.
    static GeoBox between(ChartPosition northWest, ChartPosition southEast);
    static GeoBox around(ChartPosition centre, double halfSide);

    double getSouth() const { return north - height; }
    ChartPosition getCentre() const;

    // Corners as the chart and the terrain take them: longitudes from 0 to 360, nothing beyond a pole.
    ChartPosition getNorthWest() const;
    ChartPosition getSouthEast() const;

    /// Larger on each side, up to the highest latitude and to just under once around the world.
    GeoBox grown(double marginLon, double marginLat) const;

    // Edges count.
    bool contains(ChartPosition position, double marginLon = 0, double marginLat = 0) const;
    bool overlaps(const GeoBox& other) const;

    /// With room to spare on every side.
    bool encloses(const GeoBox& other) const;
};
