#pragma once

#include <chrono>
#include <cstdint>
#include <list>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "terrain/ITerrainImageReceiver.h"
#include "terrain/ITerrainPointCallback.h"
#include "terrain/ImageCall.h"
#include "terrain/meshes/TerrainMesh.h"

class Context;
class MMTerrainNode;
class TerrainThread;
class TileCache;

/// The front of the terrain database. A thread of its own turns the tiles on disk into meshes around the
/// aircraft, images, height profiles and the height of the ground below; Update() hands them out.
/// Heights are metres above mean sea level. Main thread only.
class TerrainManager {
public:
    /// `checkNow` runs dirtyCheck(). Detail levels above 0 give a finer near mesh.
    TerrainManager(Context& context, const std::string& terrainPath, bool checkNow, int detailLevel,
                   int tileCacheCapacity = 22);
    ~TerrainManager();
    TerrainManager(const TerrainManager&) = delete;
    TerrainManager& operator=(const TerrainManager&) = delete;

    /// Once a frame. Every 500 ms it gives the thread the aircraft's place and the new requests, and delivers
    /// what is finished: images, the near mesh, the wide mesh, point calls. Never waits for the thread.
    void Update();
    /// The same at another time than getMilliSecs().
    void Update(std::uint32_t nowMs);

    // Requests. Each replaces one of the same caller that hasn't gone to the thread yet.

    /// For the pixels see ImageCall. The image stays the caller's, who may touch it only in
    /// OnTerrainImageResult() and after deleteTerrainImageRequestsFromCaller().
    void requestTerrainImage(ITerrainImageReceiver* caller, ChartPosition northWest, ChartPosition southEast,
                             irr::video::IImage* image);
    /// To be called before the caller or its image goes. Nothing is delivered to it afterwards.
    void deleteTerrainImageRequestsFromCaller(ITerrainImageReceiver* caller);

    /// The call's callback must be there for every later Update().
    void requestHeightPoints(std::unique_ptr<PointCall> call);

    /// Of the ground anywhere in the world. None when it is unknown, or hasn't come by then: the disk may be
    /// slow. Holds up the caller.
    std::optional<float> findElevation(const ChartPosition& position,
                                       std::chrono::steady_clock::time_point until);

    /// Of the ground below the aircraft, 0 at sea. None when it is unknown.
    std::optional<float> getCurrentElevation() const { return currentElevation_; }

    // The near mesh, a square of 20 km around the aircraft

    /// Null until it is built. Valid until the next Update().
    irr::scene::IMesh* getActiveMesh() const { return active_.mesh.get(); }
    ChartPosition getActiveMeshPosition() const { return active_.center; }
    bool isWholeMeshUndefined() const { return active_.undefined; }
    double getMinTerrainElevationInVicinity() const { return active_.minHeight; }
    double getAverageTerrainElevationInVicinity() const { return active_.averageHeight; }
    double getMaxTerrainElevationInVicinity() const { return active_.maxHeight; }

    // The wide mesh, a ring from 5 km out to the horizon

    /// Null and valid as the near one.
    irr::scene::IMesh* getActiveWideMesh() const { return activeWide_.mesh.get(); }
    ChartPosition getActiveWideMeshPosition() const { return activeWide_.center; }
    bool isWholeWideMeshUndefined() const { return activeWide_.undefined; }
    double getMinWideTerrainElevation() const { return activeWide_.minHeight; }
    double getMaxWideTerrainElevation() const { return activeWide_.maxHeight; }

    /// The spacing of the grid that the meshes' texture coordinates describe, from the next mesh on.
    void setTerrain3DGridSize(double metres);
    /// Sets a round one for the user's unit of distance.
    void calculateSuitableGridSizeForUnit();

    // The files

    /// Ends with "/".
    const std::string& getTerrainPath() const { return terrainFolder_; }

    /// Pausing returns when the thread is idle and all tiles are forgotten, so that they can be replaced.
    /// After a pause both meshes are built anew.
    void pauseThread(bool pause);
    /// Only asks the thread.
    void setPauseThreadRequest(bool pause);
    bool isThreadPaused() const;

    /// Recomputes what is made of the leaves if the folder is marked dirty or lacks a part of it, behind a
    /// progress screen that the user can cancel. That is for a start, since it covers the instruments. Looks
    /// only once unless it is forced.
    void dirtyCheck(bool force);

    /// Has the thread drop all cached tiles and keep fewer from then on. Needs no pause and doesn't wait.
    void OnMustFreeMemory();

private:
    std::list<ImageCall> takeImageRequestsOfIdleCallers();
    void deliverImages();
    bool hasRoomForUpdate(bool isDirty) const;
    bool updateBehindProgressScreen(bool isDirty);

    Context& context_;
    const std::string terrainFolder_;
    bool withoutProgress_;  // the dirty check is done, or not wanted
    std::uint32_t lastUpdateTime_ = 0;

    std::list<ImageCall> pendingImageRequests_;
    std::set<const ITerrainImageReceiver*> imageRequestBusy_;  // callers with a request at the thread
    std::list<ImageCall> finishedImages_;                      // while they are delivered
    std::list<std::unique_ptr<PointCall>> pendingPointCalls_;

    std::optional<float> currentElevation_;
    // Panels draw the active meshes, the thread fills a third one of each kind, and the buffers lie between.
    TerrainMesh active_, buffer_;
    TerrainMesh activeWide_, bufferWide_;

    // The thread's, unless it is paused.
    const std::unique_ptr<TileCache> tileCache_;
    const std::unique_ptr<MMTerrainNode> terrainTree_;

    std::unique_ptr<TerrainThread> thread_;
};
