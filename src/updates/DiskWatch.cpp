/*
 * Compares the number of missing data disks from frame to frame, warns when it rises and has the
 * terrain loaded anew when it falls. A thread asks the disks and leaves its findings in a shared
 * Answer, which update() reads under a short lock.
 */
#include "updates/DiskWatch.h"

#include <string>
#include <utility>

#include "foundation/clock.h"
#include "foundation/files/Logger.h"
#include "foundation/text/utf8.h"
#include "foundation/threads/threads.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"
#include "shell/IScreen.h"
#include "shell/system/SystemManager.h"
#include "terrain/TerrainManager.h"

void DiskWatch::begin() {
    // Replacing the Answer also tells an earlier thread to end, since its weak pointer expires.
    // The first count is taken here, so disks already missing now cause no warning later.
    answer_ = std::make_shared<Answer>();
    const DataLocations locations = *context_.systemManager;
    answer_->missing = locations.getMissingData();
    missingCount_ = answer_->missing.size();
    const auto work = [locations, taker = std::weak_ptr(answer_)] { watch(locations, taker); };
    pthread_t id;
    if (!createThread(id, work, false)) writeLog("Nobody watches the disks.\n");
}

void DiskWatch::watch(const DataLocations& locations, const std::weak_ptr<Answer>& taker) {
    constexpr int periodMs = 1000;
    while (!taker.expired()) {
        // The disks are asked before the lock is taken, or a slow one would hold up update(). The
        // thread owns the Answer only while it swaps the result in.
        auto missing = locations.getMissingData();
        if (const std::shared_ptr<Answer> answer = taker.lock()) {
            const std::lock_guard lock(answer->mutex);
            answer->missing.swap(missing);
        }
        delay(periodMs);
    }
}

void DiskWatch::update() {
    {
        const std::lock_guard lock(answer_->mutex);
        const std::size_t before = std::exchange(missingCount_, answer_->missing.size());
        if (missingCount_ > before) warn();
        // The flag stays set until renewLand() succeeds, which may take several frames. From 1
        // missing to 0 it is raised, from 0 to 1 there is only the warning.
        isLandOutdated_ |= missingCount_ < before;
    }
    if (isLandOutdated_ && context_.terrainManager) renewLand();
}

/// Under the lock. The message stays when the disk is back: charts may find their files again only at a
/// start.
void DiskWatch::warn() const {
    std::wstring names;
    for (const DataLocations::MissingData& data : answer_->missing)
        names += (names.empty() ? L"" : L", ") + convertUtf8ToWString(data.name);
    constexpr int forever = -1;
    context_.screen->setMessage(this,
                                L"\nDisk missing: " + names + L".\nPlug it in and start Aurilon again.\n",
                                IScreen::RED, forever);
}

/// Without waiting for the terrain thread, which may wait for that disk, too.
void DiskWatch::renewLand() {
    TerrainManager& terrain = *context_.terrainManager;
    terrain.setPauseThreadRequest(true);
    // The request is repeated each frame until the terrain thread has paused. Until then the flag
    // stays up and the rest is left for later.
    if (!terrain.isThreadPaused()) return;
    terrain.pauseThread(true);  // forgets which tiles weren't there
    terrain.pauseThread(false);
    isLandOutdated_ = false;
    context_.screen->OnChartStyleChanged();
    context_.procedureManager->renewProfile();
}
