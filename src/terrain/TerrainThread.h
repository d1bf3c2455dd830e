#pragma once

#include <condition_variable>
#include <future>
#include <list>
#include <memory>
#include <mutex>
#include <optional>
#include <thread>
#include <utility>
#include <vector>

#include "terrain/ImageCall.h"
#include "terrain/PointCall.h"
#include "terrain/meshes/TerrainMeshBuilder.h"

class TileCache;

/// The thread that reads the tiles. It works through one cycle after each exchange and sleeps in between.
/// Its lock is never held during that work. All operations are for one other thread, the owner's.
class TerrainThread {
public:
    using PointCalls = std::list<std::unique_ptr<PointCall>>;
    struct Aircraft {
        ChartPosition position;
        double altitude = 0;
    };
    struct Requests {
        std::optional<Aircraft> aircraft = {};
        std::list<ImageCall> images = {};
        PointCalls pointCalls = {};
    };
    struct Results {
        std::list<ImageCall> images;
        PointCalls pointCalls;
        bool newMesh = false, newWideMesh = false;
        std::optional<float> currentElevation = {};  // none when the ground is unknown
    };

    /// Terrain and cache are the thread's unless it is paused.
    TerrainThread(ITerrainNode& terrain, TileCache& cache, const irr::scene::IMeshManipulator& manipulator,
                  int sampleAmount);
    ~TerrainThread() { stop(); }

    /// Ends the thread and gives up its near and its wide mesh.
    std::pair<TerrainMesh, TerrainMesh> stop();

    /// A finished mesh changes places with the buffer of its kind, which the thread fills next.
    Results exchange(Requests requests, TerrainMesh& buffer, TerrainMesh& bufferWide);

    /// See TerrainManager.
    std::future<std::optional<float>> requestElevation(const ChartPosition& position);

    /// When the caller's image is being filled, waits for the end of the current row.
    void deleteImageRequests(const ITerrainImageReceiver* caller);

    void setGridSize(double metres);
    void requestMemoryRelease();

    void setPauseRequest(bool pause);
    bool isPaused() const;
    /// After a pause was requested.
    void waitUntilPaused();

private:
    /// The mesh is the thread's until it is available, and the owner's to take from then on.
    struct Loading {
        TerrainMesh mesh;
        bool available = false;
        bool handOver(TerrainMesh& buffer);
    };
    using Lock = std::unique_lock<std::mutex>;

    // Each is entered and left with the lock, and releases it while it works.
    void terrMain();
    void runCycle(Lock& lock);
    void answerQuestions(Lock& lock);
    void fillPointCalls(Lock& lock);
    void fillImages(Lock& lock);
    void followAircraft(Lock& lock, Aircraft aircraft);
    void forgetAircraft();

    // Without the lock.
    bool pauseForQuestions();
    std::optional<float> findElevation(const ChartPosition& position);

    ITerrainNode& terrain_;
    TileCache& cache_;
    TerrainMeshBuilder builder_;  // the thread's alone

    mutable std::mutex mutexMessageAndPos_;
    std::condition_variable changed_;
    bool cycleWanted_ = false;
    bool working_ = false;
    bool pauseRequest_ = false;
    bool wasPaused_ = false;  // since the last cycle; the tiles may be others now
    bool exitRequest_ = false;
    bool mustFreeMemory_ = false;
    double gridSize_ = 1000;
    std::optional<Aircraft> aircraft_;
    std::list<ImageCall> calls_, finishedCalls_;
    const ITerrainImageReceiver* servedCaller_ = nullptr;  // whose image is being filled
    bool abandonImage_ = false;
    std::vector<std::packaged_task<std::optional<float>()>> questions_;
    PointCalls pCalls_, finishedpCalls_;
    std::optional<float> currentElevation_;
    Loading loading_, loadingWide_;

    std::jthread thread_;
};
