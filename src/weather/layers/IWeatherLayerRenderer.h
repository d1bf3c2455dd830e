#pragma once

#include "foundation/geo/ChartPosition.h"

class IWeatherLayer;
class Map2D;

/// Draws the weather layers of one type.
class IWeatherLayerRenderer {
public:
    virtual ~IWeatherLayerRenderer() = default;

    virtual void render(Map2D* map, IWeatherLayer& layer, const ChartPosition& northWest,
                        const ChartPosition& southEast, double scale) = 0;
};
