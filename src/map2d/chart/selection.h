#pragma once

#include <vector>

#include "map2d/MapScene.h"

/// Ids of the elements that the map shows at a position in its view, each once, those of the highest
/// selection priority first.
std::vector<int> findElementsAt(const MapScene& scene, ChartPosition position);
