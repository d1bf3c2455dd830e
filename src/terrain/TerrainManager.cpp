/*
 * Passes work between the main thread and a TerrainThread. Requests wait in lists until Update()
 * trades them, along with the aircraft's place and the buffer meshes, for what the thread has
 * finished; it then delivers images, swaps in new meshes and returns point calls. A caller has at
 * most one image request at the thread, and a later one waits its turn. Cache and tile tree belong
 * to the thread, so the dirty check pauses it before the files are updated.
 */
#include "terrain/TerrainManager.h"

#include <algorithm>
#include <cmath>
#include <iostream>
#include <utility>

#include "foundation/clock.h"
#include "foundation/files/Logger.h"
#include "foundation/files/disk.h"
#include "foundation/geo/geodesy.h"
#include "foundation/math/angles.h"
#include "foundation/text/UnitConverter.h"
#include "foundation/text/numberFormats.h"
#include "foundation/text/utf8.h"
#include "graphics/meshes.h"
#include "gui/guiUtilities.h"
#include "sensors/core/SensorManager.h"
#include "sensors/records/Altitude_Data.h"
#include "sensors/records/Position_Data.h"
#include "shell/Context.h"
#include "shell/ProgressDialog.h"
#include "shell/prompts.h"
#include "shell/system/SystemManager.h"
#include "terrain/TerrainThread.h"
#include "terrain/terrainFolder.h"
#include "terrain/tiles/MMTerrainNode.h"
#include "terrain/tiles/TileCache.h"
#include "terrain/update/TerrainUpdate.h"
#include "terrain/update/TileStore.h"

using namespace irr;

// Needs both records: if either is missing, the thread is given no aircraft at all.
static std::optional<TerrainThread::Aircraft> findAircraft(const SensorManager& sensors) {
    const auto* position = sensors.getDefaultData<Position_Data>(ISensorData::POSITION);
    const auto* altitude = sensors.getDefaultData<Altitude_Data>(ISensorData::ALTITUDE);
    if (!position || !altitude) return {};
    return TerrainThread::Aircraft{{position->longitude, position->latitude}, altitude->altitude};
}

TerrainManager::TerrainManager(Context& context, const std::string& terrainPath, bool checkNow,
                               int detailLevel, int tileCacheCapacity)
    : context_(context),
      terrainFolder_(terrainPath.ends_with('/') ? terrainPath : terrainPath + '/'),
      withoutProgress_(!checkNow),
      tileCache_(std::make_unique<TileCache>(terrainFolder_, tileCacheCapacity)),
      terrainTree_(std::make_unique<MMTerrainNode>(*tileCache_)) {
    const bool shaderSupported = context.device->getVideoDriver()->getDriverType() == video::EDT_OPENGL;
    writeLog("shaderSupported: " + std::to_string(shaderSupported) + '\n');

    const int sampleAmount = detailLevel > 0 ? 181 : 128;
    thread_ = std::make_unique<TerrainThread>(
        *terrainTree_, *tileCache_, *context.device->getSceneManager()->getMeshManipulator(), sampleAmount);
    // This goes through thread_, so it must come after the thread's creation, as must the check
    // below, which may pause it.
    calculateSuitableGridSizeForUnit();
    // Returns at once unless checkNow was set, because withoutProgress_ starts as its opposite.
    dirtyCheck(false);
}

TerrainManager::~TerrainManager() {
    // Stopping comes first, so that the thread no longer works on a mesh. It also yields the two
    // meshes that the thread held, and the hardware buffers of all six are then removed.
    const auto [loading, loadingWide] = thread_->stop();
    const TerrainMesh* const meshes[] = {&active_,     &buffer_,     &loading,
                                         &activeWide_, &bufferWide_, &loadingWide};
    for (const TerrainMesh* terrain : meshes)
        if (terrain->mesh) removeMeshHardwareBuffers(*context_.device->getVideoDriver(), *terrain->mesh);
}

// The hand-over

void TerrainManager::Update() { Update(static_cast<std::uint32_t>(getMilliSecs())); }

void TerrainManager::Update(std::uint32_t nowMs) {
    constexpr int intervalMs = 500;
    if (TimeDiff(nowMs, lastUpdateTime_) < intervalMs) return;
    lastUpdateTime_ = nowMs;

    // Requests are collected before the finished images are delivered. A caller whose image
    // arrives in this round is therefore still busy, and its waiting request leaves with the next
    // exchange, 500 ms later at the earliest.
    TerrainThread::Results results = thread_->exchange({.aircraft = findAircraft(*context_.sensorManager),
                                                        .images = takeImageRequestsOfIdleCallers(),
                                                        .pointCalls = std::exchange(pendingPointCalls_, {})},
                                                       buffer_, bufferWide_);
    currentElevation_ = results.currentElevation;
    finishedImages_.splice(finishedImages_.end(), results.images);
    deliverImages();

    // The new mesh lies in the buffer by now. The swap puts it on show and keeps the old one in
    // the buffer for a later exchange. Image receivers have already been called and still saw the
    // old mesh.
    if (results.newMesh) std::swap(buffer_, active_);
    if (results.newWideMesh) {
        Logger::logStringConsole("new wide terrain mesh");
        std::swap(bufferWide_, activeWide_);
    }
    // These calls are in a local list, so a callback may request new heights meanwhile: that only
    // adds to pendingPointCalls_ for the next exchange.
    for (std::unique_ptr<PointCall>& call : results.pointCalls) {
        // Fetched before the move, which leaves `call` empty.
        ITerrainPointCallback& callback = *call->callback;
        callback.OnPointCallResult(std::move(call));
    }
}

std::list<ImageCall> TerrainManager::takeImageRequestsOfIdleCallers() {
    std::list<ImageCall> taken;
    for (auto next = pendingImageRequests_.begin(); next != pendingImageRequests_.end();) {
        // Steps ahead before the splice, which carries the node of `request` into the other list;
        // going on from there would walk the wrong list.
        const auto request = next++;
        // The insertion fails while the caller has an image at the thread. Its request then stays
        // in the pending list.
        if (imageRequestBusy_.insert(request->caller).second)
            taken.splice(taken.end(), pendingImageRequests_, request);
    }
    return taken;
}

/// One by one, since a receiver may delete the requests of another.
void TerrainManager::deliverImages() {
    while (!finishedImages_.empty()) {
        // The copy is off the list and its caller idle again before the receiver runs, because the
        // receiver may delete requests, which changes this list, or ask for its next image.
        const ImageCall call = finishedImages_.front();
        finishedImages_.pop_front();
        imageRequestBusy_.erase(call.caller);
        call.caller->OnTerrainImageResult(call.northWest, call.southEast, call.image, call.undefined,
                                          call.minHeight, call.averageHeight, call.maxHeight);
    }
}

// Requests

static void hlp_deleteRequestByCaller(const ITerrainImageReceiver* caller, std::list<ImageCall>& calls) {
    calls.remove_if([caller](const ImageCall& call) { return call.caller == caller; });
}

void TerrainManager::requestTerrainImage(ITerrainImageReceiver* caller, ChartPosition northWest,
                                         ChartPosition southEast, video::IImage* image) {
    // Drops only a request that is still waiting. One that is already at the thread is delivered
    // first, and then the new one follows.
    hlp_deleteRequestByCaller(caller, pendingImageRequests_);
    pendingImageRequests_.push_back({caller, northWest, southEast, image});
}

void TerrainManager::deleteTerrainImageRequestsFromCaller(ITerrainImageReceiver* caller) {
    // A request may be waiting, finished but undelivered, or at the thread, so all three places
    // are cleared. The busy mark covers the last two, and removing it lets the caller's next
    // request go out.
    hlp_deleteRequestByCaller(caller, pendingImageRequests_);
    hlp_deleteRequestByCaller(caller, finishedImages_);
    if (imageRequestBusy_.erase(caller) > 0) thread_->deleteImageRequests(caller);
}

void TerrainManager::requestHeightPoints(std::unique_ptr<PointCall> call) {
    // The callback identifies the requester. A call that has already gone to the thread isn't
    // affected and still comes back.
    pendingPointCalls_.remove_if(
        [&call](const auto& pending) { return pending->callback == call->callback; });
    pendingPointCalls_.push_back(std::move(call));
}

std::optional<float> TerrainManager::findElevation(const ChartPosition& position,
                                                   std::chrono::steady_clock::time_point until) {
    std::future<std::optional<float>> answer = thread_->requestElevation(position);
    // Calls get() only when the answer is there, since it would otherwise block beyond the
    // deadline.
    return answer.wait_until(until) == std::future_status::ready ? answer.get() : std::nullopt;
}

void TerrainManager::setTerrain3DGridSize(double metres) { thread_->setGridSize(metres); }

void TerrainManager::calculateSuitableGridSizeForUnit() {
    constexpr double kilometre = 1000, halfNauticalMile = 926, halfStatuteMile = 804.672;
    switch (context_.unitConverter->getDefaultUnit(units::DISTANCE)) {
        case units::FT:
        case units::NM:
            return setTerrain3DGridSize(halfNauticalMile);
        case units::SM:
            return setTerrain3DGridSize(halfStatuteMile);
        default:
            return setTerrain3DGridSize(kilometre);
    }
}

// The files

void TerrainManager::pauseThread(bool pause) {
    thread_->setPauseRequest(pause);
    if (!pause) return;
    // The thread uses cache and tree without regard to this one, so they may be touched only once
    // it is idle. Lifting the pause returns above and leaves both alone.
    thread_->waitUntilPaused();
    tileCache_->clear();
    terrainTree_->resetLoadable();
}

void TerrainManager::setPauseThreadRequest(bool pause) { thread_->setPauseRequest(pause); }
bool TerrainManager::isThreadPaused() const { return thread_->isPaused(); }
void TerrainManager::OnMustFreeMemory() { thread_->requestMemoryRelease(); }

void TerrainManager::dirtyCheck(bool force) {
    // The flag is set even by a forced call, so that one also uses up the single unforced look.
    if (std::exchange(withoutProgress_, true) && !force) return;
    const bool isDirty = isTerrainDirty(terrainFolder_);
    // A folder that isn't marked still goes on if its summits are lacking.
    if (!isDirty && !lacksSummits(terrainFolder_)) return;
    if (isDirty) std::cout << "Terrain dirty flag found...\n";

    pauseThread(true);
    // Without enough room the update isn't started. The thread resumes either way, but the marker
    // below is cleared only after a complete update, so a cancelled one is found dirty again at a
    // later check.
    const bool complete = hasRoomForUpdate(isDirty) && updateBehindProgressScreen(isDirty);
    pauseThread(false);
    if (complete && !setTerrainDirty(terrainFolder_, false))
        writeLog("Error writing the dirty marker in " + terrainFolder_ + '\n');
}

/// Tells the user when it hasn't.
bool TerrainManager::hasRoomForUpdate(bool isDirty) const {
    const std::uint64_t bytes = countMissingBytes(terrainFolder_, isDirty);
    if (hasRoomFor(bytes, terrainFolder_)) return true;
    if (!isDirty) TileStore(terrainFolder_).removeSummits();  // an attempt may have filled the disk with some
    const std::string room = getHumanReadableSpace(static_cast<double>(bytes + roomForSettings));
    const std::string text = "Terrain needs " + room +
                             " free on its disk at a start. Until then mountains may be " +
                             (isDirty ? "missing or " : "") + "too low.";
    writeLog(text + '\n');
    tellNews(context_, this, convertUtf8ToWString(text), true, false);
    return false;
}

bool TerrainManager::updateBehindProgressScreen(bool isDirty) {
    ProgressDialog progressDialog(context_);
    progressDialog.takeOverScreen();

    UpdateDisplay display;
    display.showState = [this](const std::wstring& text) { showState(*context_.device, text); };
    // Holds the dialog by reference, so the dialog must outlive the update; being declared first,
    // it does.
    display.showProgress = [&progressDialog](const std::wstring& text, double fraction) {
        return progressDialog.renderAll(text.c_str(), fraction, true);
    };
    TerrainUpdate update(*terrainTree_, terrainFolder_, std::move(display));
    const std::uint64_t memoryBytes = SystemManager::getSystemMemory();
    const int coreCount = SystemManager::getCPUCoreCount();
    // If the folder isn't dirty, dirtyCheck() came this far only for the summits, so they alone
    // are added.
    return isDirty ? update.OnUpdate(memoryBytes, coreCount) : update.addSummits(memoryBytes, coreCount);
}
