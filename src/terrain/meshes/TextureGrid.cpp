/*
 * Keeps a grid origin near a moving place and turns positions into texture coordinates relative to
 * it.
 */
#include "terrain/meshes/TextureGrid.h"

#include <cmath>

#include "foundation/geo/geodesy.h"

void TextureGrid::relocateGridOriginIfRequired(const ChartPosition& position) {
    if (!(calcDistance2(currentGridOrigin_, position) > 2 * gridSize_)) return;
    const auto way = ChartPosition2Vector3df64(currentGridOrigin_, position);
    // With 1000 m cells, a place 2600 m east moves the origin by 3000 m, which shifts the
    // coordinates by 0.03, exactly three cells.
    const auto toWholeCells = [this](double metres) { return std::round(metres / gridSize_) * gridSize_; };
    currentGridOrigin_ =
        Vector3df642ChartPosition(currentGridOrigin_, {toWholeCells(way.X), 0, toWholeCells(way.Z)});
}

irr::core::vector2df TextureGrid::getTextureCoordinates(const ChartPosition& position) const {
    const double period = 100 * gridSize_;
    const auto place = ChartPosition2Vector3df64(currentGridOrigin_, position);
    return {static_cast<float>(std::fmod(place.X, period) / period),
            static_cast<float>(std::fmod(place.Z, period) / period)};
}
