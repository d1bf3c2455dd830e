#pragma once

#include "foundation/geo/ChartPosition.h"
#include "foundation/irrlicht.h"

/// The grid that the 3D view draws on the ground. Its origin follows the aircraft by whole cells, so that
/// the lines stay where they are and the coordinates small.
class TextureGrid {
public:
    void setGridSize(double metres) { gridSize_ = metres; }
    void relocateGridOriginIfRequired(const ChartPosition& position);

    /// Between -1 and 1; 1 is 100 cells.
    irr::core::vector2df getTextureCoordinates(const ChartPosition& position) const;

private:
    double gridSize_ = 1000;
    ChartPosition currentGridOrigin_;
};
