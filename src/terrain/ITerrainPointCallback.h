#pragma once

#include <memory>

struct PointCall;

/// Whoever asks for a height profile, see TerrainManager::requestHeightPoints().
class ITerrainPointCallback {
public:
    virtual ~ITerrainPointCallback() = default;

    /// The request comes back with its heights. Called on the main thread.
    virtual void OnPointCallResult(std::unique_ptr<PointCall> call) = 0;
};
