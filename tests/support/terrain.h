#pragma once

#include <functional>
#include <string>

#include "foundation/geo/ChartPosition.h"
#include "terrain/tiles/MMData.h"

class ProgramHome;
class TerrainManager;

/// Metres above mean sea level. Longitudes are counted as the tile's were given.
using HeightFunction = std::function<double(ChartPosition)>;

/// Installs the tile of one degree with that south-west corner, and all coarser levels above it, in a few
/// tenths of a second. The function is asked every 0.005° (550 m) and interpolated between. Tiles that are
/// there already stay. A program that runs needs the second form.
void addTerrain(const std::string& terrainFolder, int westDeg, int southDeg, const HeightFunction& getHeight);
void addTerrain(TerrainManager& terrain, int westDeg, int southDeg, const HeightFunction& getHeight);

/// Makes the folder.
std::string getTerrainFolder(const ProgramHome& home);

/// Hands over between manager and thread, with no wait of 500 ms, until the condition holds. False when it
/// never does.
bool updateTerrainUntil(TerrainManager& terrain, const std::function<bool()>& condition);

/// Pauses the thread and delivers what it has finished, so that nothing arrives in later frames.
void stopTerrain(TerrainManager& terrain);

/// A tile file as the program's, but packed in a hurry.
void writeTileFast(const std::string& terrainFolder, int id, const HeightGrid& heights);
