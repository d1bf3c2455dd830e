#pragma once

#include <functional>

class MMTerrainNode;
class TileStore;
class Workers;

// Both steps leave the leaves as they were installed, and write only tiles that change.

/// Copies into the last column, row and sample of each level tile the first ones of its neighbours. For the
/// first of the workers; the others may still be busy when it returns.
void synchronizeBorders(MMTerrainNode& root, TileStore& store, Workers& workers);

/// Makes the level tiles that reach 360° east repeat there what those at 0° begin with. `showProgress` gets
/// the fraction done and answers true to cancel.
void synchronize0Longitude(MMTerrainNode& root, TileStore& store,
                           const std::function<bool(double)>& showProgress);
