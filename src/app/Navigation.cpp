#include "app/Navigation.h"

#include <cmath>

#include "shell/Context.h"
#include "terrain/TerrainManager.h"

std::optional<double> Navigation::getTerrainElevation() const {
    if (!context_.terrainManager) return {};
    const double elevation = context_.terrainManager->getCurrentElevation();
    if (std::abs(elevation) <= 0.0001) return {};  // also what missing data give
    return elevation;
}
