#pragma once

#include "foundation/geo/ChartPosition.h"
#include "foundation/irrlicht.h"

/// Whoever asks for a terrain image, see TerrainManager::requestTerrainImage().
class ITerrainImageReceiver {
public:
    virtual ~ITerrainImageReceiver() = default;

    /// The image is filled. Heights are in metres; `undefined` means that there is no terrain to show.
    /// Called on the main thread.
    virtual void OnTerrainImageResult(const ChartPosition& northWest, const ChartPosition& southEast,
                                      irr::video::IImage* image, bool undefined, float lowest, float average,
                                      float highest) = 0;
};
