/*
 * Runs tile reading, mesh building, height lookups and image filling on a thread of its own. The
 * owner's calls queue work or set flags under the mutex and then notify; terrMain wakes, runs one
 * cycle and sleeps again. Within a cycle the lock is dropped around slow work and retaken to store
 * the results, which the owner collects at its next exchange. To use the terrain itself, the owner
 * must call setPauseRequest(true) and then waitUntilPaused.
 */
#include "terrain/TerrainThread.h"

#include <cmath>
#include <utility>

#include "terrain/tiles/ITerrainNode.h"
#include "terrain/tiles/TileCache.h"

template <class Work>
static auto runUnlocked(std::unique_lock<std::mutex>& lock, Work work) {
    // The destructor takes the lock back even when the work throws, and after the return value has
    // been built, so callers can store that value in shared members right away.
    struct Relock {
        std::unique_lock<std::mutex>& lock;
        ~Relock() { lock.lock(); }
    };
    lock.unlock();
    const Relock relock{lock};
    return work();
}

// thread_ is declared last in the class, so the other members exist before terrMain can touch
// them.
TerrainThread::TerrainThread(ITerrainNode& terrain, TileCache& cache,
                             const irr::scene::IMeshManipulator& manipulator, int sampleAmount)
    : terrain_(terrain),
      cache_(cache),
      builder_(terrain, manipulator, sampleAmount),
      thread_([this] { terrMain(); }) {}

// The owner's side

std::pair<TerrainMesh, TerrainMesh> TerrainThread::stop() {
    Lock lock(mutexMessageAndPos_);
    exitRequest_ = true;
    abandonImage_ = true;
    changed_.notify_all();
    lock.unlock();
    // The mutex must be free here, as the thread needs it to see the flag and leave. A second
    // call, such as the destructor's after an explicit stop, finds nothing to join. After the join
    // the meshes can be moved without the lock.
    if (thread_.joinable()) thread_.join();
    return {std::move(loading_.mesh), std::move(loadingWide_.mesh)};
}

bool TerrainThread::Loading::handOver(TerrainMesh& buffer) {
    // The swap gives the thread the owner's old buffer to refill, and clearing the flag allows the
    // next build. With nothing finished, the buffer stays as it is.
    if (available) std::swap(mesh, buffer);
    return std::exchange(available, false);
}

TerrainThread::Results TerrainThread::exchange(Requests requests, TerrainMesh& buffer,
                                               TerrainMesh& bufferWide) {
    const Lock lock(mutexMessageAndPos_);
    aircraft_ = requests.aircraft;
    calls_.splice(calls_.end(), requests.images);
    pCalls_.splice(pCalls_.end(), requests.pointCalls);
    cycleWanted_ = true;
    changed_.notify_all();
    return {.images = std::exchange(finishedCalls_, {}),
            .pointCalls = std::exchange(finishedpCalls_, {}),
            .newMesh = loading_.handOver(buffer),
            .newWideMesh = loadingWide_.handOver(bufferWide),
            .currentElevation = aircraft_ ? currentElevation_ : std::nullopt};
}

std::future<std::optional<float>> TerrainThread::requestElevation(const ChartPosition& position) {
    // The position is copied into the task, since the caller's may be gone when the thread gets to
    // it.
    std::packaged_task<std::optional<float>()> question([=, this] { return findElevation(position); });
    std::future<std::optional<float>> answer = question.get_future();
    const Lock lock(mutexMessageAndPos_);
    questions_.push_back(std::move(question));
    cycleWanted_ = true;
    changed_.notify_all();
    return answer;
}

void TerrainThread::deleteImageRequests(const ITerrainImageReceiver* caller) {
    const auto isCallers = [caller](const ImageCall& call) { return call.caller == caller; };
    Lock lock(mutexMessageAndPos_);
    calls_.remove_if(isCallers);
    if (servedCaller_ == caller) abandonImage_ = true;
    // Dropping the waiting calls first keeps the thread from starting another for this caller. An
    // abandoned image still lands in finishedCalls_, so that list is cleaned only after the wait.
    changed_.wait(lock, [&] { return servedCaller_ != caller; });
    finishedCalls_.remove_if(isCallers);
}

void TerrainThread::setGridSize(double metres) {
    const Lock lock(mutexMessageAndPos_);
    gridSize_ = metres;
}

void TerrainThread::requestMemoryRelease() {
    const Lock lock(mutexMessageAndPos_);
    mustFreeMemory_ = cycleWanted_ = true;
    changed_.notify_all();
}

void TerrainThread::setPauseRequest(bool pause) {
    const Lock lock(mutexMessageAndPos_);
    pauseRequest_ = pause;
    if (pause) wasPaused_ = true;
    changed_.notify_all();
}

bool TerrainThread::isPaused() const {
    const Lock lock(mutexMessageAndPos_);
    return pauseRequest_ && !working_;
}

void TerrainThread::waitUntilPaused() {
    Lock lock(mutexMessageAndPos_);
    changed_.wait(lock, [this] { return !working_; });
}

// The thread's side

void TerrainThread::terrMain() {
    Lock lock(mutexMessageAndPos_);
    while (true) {
        changed_.wait(lock, [this] { return exitRequest_ || (cycleWanted_ && !pauseRequest_); });
        if (exitRequest_) return;
        // Cleared before the cycle, so that a request arriving while the lock is dropped starts
        // another one.
        cycleWanted_ = false;
        working_ = true;
        runCycle(lock);
        working_ = false;
        changed_.notify_all();
    }
}

void TerrainThread::runCycle(Lock& lock) {
    builder_.setGridSize(gridSize_);
    if (std::exchange(wasPaused_, false)) builder_.forgetBuilds();
    if (std::exchange(mustFreeMemory_, false)) runUnlocked(lock, [this] { cache_.OnMustFreeMemory(); });
    answerQuestions(lock);
    fillPointCalls(lock);
    fillImages(lock);
    if (aircraft_)
        followAircraft(lock, *aircraft_);
    else
        forgetAircraft();
}

void TerrainThread::answerQuestions(Lock& lock) {
    if (questions_.empty()) return;
    // Taken out under the lock, so questions asked meanwhile go to a fresh vector and not the one
    // being walked.
    auto taken = std::exchange(questions_, {});
    runUnlocked(lock, [&] {
        for (auto& question : taken) question();
    });
}

void TerrainThread::fillPointCalls(Lock& lock) {
    PointCalls taken = std::exchange(pCalls_, {});
    runUnlocked(lock, [&] {
        for (const auto& call : taken) call->fillHeights(terrain_);
    });
    finishedpCalls_.splice(finishedpCalls_.end(), taken);
}

/// Between two rows of an image: who asks waits for the answer, and an image takes up to seconds. False when
/// nobody wants the image any more.
bool TerrainThread::pauseForQuestions() {
    Lock lock(mutexMessageAndPos_);
    answerQuestions(lock);
    return !abandonImage_;
}

/// Only as many as wait now, so that busy maps can't starve the meshes.
void TerrainThread::fillImages(Lock& lock) {
    for (auto left = calls_.size(); left > 0 && !calls_.empty() && !exitRequest_; --left) {
        ImageCall call = calls_.front();
        calls_.pop_front();
        servedCaller_ = call.caller;
        // Reset under the same hold of the lock that checked exitRequest_, so the flag set by stop
        // can't be overwritten here.
        abandonImage_ = false;
        runUnlocked(lock, [&] { call.fill(terrain_, [this] { return pauseForQuestions(); }); });
        finishedCalls_.push_back(call);
        servedCaller_ = nullptr;
        changed_.notify_all();
    }
}

std::optional<float> TerrainThread::findElevation(const ChartPosition& position) {
    constexpr double finestDensity = 1000;  // parents take the ground of missing leaves for sea
    const float ground = terrain_.getHeight(position, finestDensity, true, false);
    return std::isfinite(ground) ? std::optional(ground) : std::nullopt;
}

void TerrainThread::followAircraft(Lock& lock, Aircraft aircraft) {
    currentElevation_ = runUnlocked(lock, [&] { return findElevation(aircraft.position); });
    // While available is false the owner leaves the mesh alone, so it can be filled without the
    // lock. A mesh not yet taken isn't rebuilt.
    if (!loading_.available && !exitRequest_)
        loading_.available = runUnlocked(lock, [&] {
            return builder_.buildNearMesh(loading_.mesh, aircraft.position, aircraft.altitude);
        });
    if (!loadingWide_.available && !exitRequest_)
        loadingWide_.available =
            runUnlocked(lock, [&] { return builder_.buildWideMesh(loadingWide_.mesh, aircraft.position); });
}

/// Meshes that haven't been taken yet belong to a place that isn't sure any more.
void TerrainThread::forgetAircraft() {
    currentElevation_.reset();
    loading_.mesh.maxHeight = voidHeight;
    loading_.mesh.undefined = loadingWide_.mesh.undefined = true;
    builder_.forgetBuilds();
}
