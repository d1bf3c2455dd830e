#pragma once

#include "map2d/MapScene.h"

class ChartPass;

/// Obstacles ahead are a part of the chart, over which route, nose line and airfields lie. Those close to the
/// aircraft that reach up to it are drawn once more above all that. Messages keep off the next one ahead.
class NearObstacles {
public:
    NearObstacles(const MapScene& scene, const ChartPass& chart) : scene_(scene), chart_(chart) {}

    void render() const;

private:
    template <class Draw>
    void forEach(Draw draw) const;
    bool isAhead(const ChartPosition& place) const;
    void keepInSight(const ChartPosition& place) const;

    const MapScene& scene_;
    const ChartPass& chart_;
};
