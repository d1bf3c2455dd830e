#pragma once

#include "Tile.h"

constexpr float TileMetres = 40960;

/// Heights in metres of land that has risen while rain carved its valleys. Water lies at 0.
/// waterShare: the part of the ground that lakes and sea cover, above 0, as the rivers must end somewhere
Tile carveRelief(std::uint32_t seed, float waterShare, float peakMetres);
