#pragma once

#include "charts/ElementInfo.h"
#include "map2d/MapScene.h"

class ChartPass;
class TileGrid;

/// Some elements, such as obstacles, look different with the aircraft's altitude. This tells when.
class AltitudeWatch {
public:
    AltitudeWatch(const MapScene& scene, ChartPass& pass, const TileGrid& grid)
        : scene_(scene), pass_(pass), grid_(grid) {}

    /// Whether an element on the tiles has changed its look since the picture began, or since the last time
    /// that this was looked into. It looks only after a climb or descent of 250 ft.
    bool checkChange();

private:
    bool changes(int id, const ElementInfo& info, double altitude) const;
    bool isOnTiles(const IChartElement& element) const;

    const MapScene& scene_;
    ChartPass& pass_;
    const TileGrid& grid_;
};
