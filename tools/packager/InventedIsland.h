#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "foundation/geo/ChartPosition.h"
#include "terrain/tiles/MMData.h"

class IniFile;

/// Heights from a seed: a plain around the first airport, then hills, mountains in the south-east, and the
/// sea.
class InventedIsland {
public:
    explicit InventedIsland(std::uint32_t seed) : seed_(seed) {}

    /// The land will meet the elevation of an airport, an obstacle, a lake or a peak, and lie low along a
    /// river.
    void fitTo(const IniFile& element);

    /// The south-west corners of the tiles that it needs. None without an airport.
    std::vector<ChartPosition> getTiles() const;
    void fill(HeightGrid& heights, ChartPosition southWest) const;

private:
    /// Metres from the first airport.
    struct Place {
        double east, north;
    };
    struct Spot {
        ChartPosition position;
        std::optional<double> elevation;  // metres; without one, that of the plain
        double flatRadius, slopeWidth;
    };

    void fitToWater(const IniFile& ground);
    Place locate(ChartPosition position) const;
    double getNoise(Place place, double wavelength) const;
    double getNaturalHeight(Place place) const;

    const std::uint32_t seed_;
    std::optional<ChartPosition> centre_;
    double plainElevation_ = 0;
    std::vector<Spot> spots_;
};
