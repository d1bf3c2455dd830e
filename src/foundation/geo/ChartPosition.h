#pragma once

/// A geographic position in degrees, east and north positive.
struct ChartPosition {
    double longitude = 0;
    double latitude = 0;

    friend bool operator==(const ChartPosition&, const ChartPosition&) = default;
};
