#pragma once

class MMTerrainNode;
class TileStore;
class Workers;

/// Computes and saves the highest points of each inner node from the leaves below it. For the first of the
/// workers.
void calculateSummits(MMTerrainNode& root, TileStore& store, Workers& workers);
