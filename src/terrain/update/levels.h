#pragma once

#include <vector>

class MMTerrainNode;
class TileStore;
class Workers;

/// Computes and saves the tile of each inner node as the mean of its children, from the leaves up. The last
/// row and column stay 0. Answers the ids of the tiles written, children before their parents and in the
/// same order for any number of threads. For the first of the workers.
std::vector<int> calculateLevels(MMTerrainNode& root, TileStore& store, Workers& workers);
