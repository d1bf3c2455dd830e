/*
 * Runs an update as a chain of steps over one tree and folder: levels, index, borders, the seam at
 * 360°, summits. Each threaded step has its own Workers on a shared pool, while the calling thread
 * shows progress and asks for a cancel. A step starts only when the threads of the one before have
 * ended, because it reads the tiles they wrote. A cancel is kept in updateCancelled_, which makes
 * the later steps drop out.
 */
#include "terrain/update/TerrainUpdate.h"

#include <algorithm>
#include <filesystem>
#include <iostream>

#include "foundation/files/Logger.h"
#include "foundation/text/LanguageManager.h"
#include "foundation/threads/ThreadPool.h"
#include "terrain/tiles/MMTerrainNode.h"
#include "terrain/tiles/tileFiles.h"
#include "terrain/update/Workers.h"
#include "terrain/update/borders.h"
#include "terrain/update/levels.h"
#include "terrain/update/summits.h"

using std::to_string;

/// A level thread holds the finished siblings of each node on its way down, and the grid that it works on.
static int countGridsOfLevelThread(MMTerrainNode& node) {
    // With four children per node and two levels of inner nodes this gives 3 + 3 + 1 = 7. Only
    // first children are followed, so they stand for the depth of the whole tree.
    return node.isLeaf() ? 1 : node.getChildrenCount() - 1 + countGridsOfLevelThread(node.getChild(0));
}

// Below 8 cores the threads are doubled, but to no more than 8: 2 cores give 4 threads, 6 give 8,
// and 16 give 16.
ThreadBudget::ThreadBudget(MMTerrainNode& root, std::uint64_t memoryBytes, int coreCount)
    : cpuMaxThreads(coreCount >= 8 ? coreCount : std::min(2 * coreCount, 8)) {
    constexpr std::uint64_t bytesOfOthers = 325'000'000;
    // The maximum keeps the unsigned difference from wrapping: with 400,000,000 bytes, seven
    // tenths are 280,000,000, less than the others need, and the budget becomes 0.
    const std::uint64_t budget = std::max(memoryBytes / 10 * 7, bytesOfOthers) - bytesOfOthers;
    const auto countThreads = [&](int gridsOfEach) {
        return static_cast<int>(
            std::min<std::uint64_t>(cpuMaxThreads, budget / (gridsOfEach * sizeof(HeightGrid))));
    };
    maxThreadCount = countThreads(countGridsOfLevelThread(root));
    // A border thread holds the tile that it patches and one source at a time.
    maxSyncThreadCount = countThreads(2);
}

static const ConstantLanguagePhrases terrainUpdatePhrases{
    {L"TerrainUpdate::START", L"Calculating terrain levels..."},
    {L"TerrainUpdate::LEVELS",
     L"Calculating terrain levels. This will take some time.\nYour CPU is occupied by the calculation "
     L"(Threads: %s) and may become hot.\nThis is normal and modern CPUs also have the ability to regulate "
     L"their frequency depending on the temperature."},
    {L"TerrainUpdate::BORDERS",
     L"Synchronizing terrain data. This will take some time.\nYour CPU is occupied by the calculation "
     L"(Threads: %s) and may become hot.\nThis is normal and modern CPUs can regulate their frequency "
     L"depending on the temperature."},
    {L"TerrainUpdate::END", L"Finalizing terrain data..."},
};

struct TerrainUpdate::Wording {
    const char *nodeLabel, *threadLabel;
    const wchar_t* phrase;
};

TerrainUpdate::TerrainUpdate(MMTerrainNode& root, const std::string& terrainFolder, UpdateDisplay display)
    : root_(root), terrainFolder_(terrainFolder), display_(std::move(display)), store_(terrainFolder) {}

bool TerrainUpdate::OnUpdate(std::uint64_t memoryBytes, int coreCount) {
    const ThreadBudget budget(root_, memoryBytes, coreCount);
    // The steps never overlap, so one pool of the larger size serves them all.
    ThreadPool pool(std::max(budget.maxThreadCount, budget.maxSyncThreadCount));
    writeLog("cpuMaxThreads: " + to_string(budget.cpuMaxThreads) +
             " maxSyncThreadCount: " + to_string(budget.maxSyncThreadCount) +
             " maxThreadCount: " + to_string(budget.maxThreadCount) + '\n');
    writeLog("systemMemory: " + to_string(memoryBytes) + " cpuCoreCount: " + to_string(coreCount) + '\n');

    display_.showState(translate(L"TerrainUpdate::START", terrainUpdatePhrases));
    root_.resetLoadable();
    const std::vector<int> ids = recalculateMipMapLevels(pool, budget.maxThreadCount);
    // Written after a cancel too, with the ids of the tiles saved up to then.
    const bool indexWritten = writeTIFile(std::filesystem::path(terrainFolder_) / "common.ti", ids);
    if (!updateCancelled_) synchronizeWithNeighborsAndSave(pool, budget.maxSyncThreadCount);

    const std::wstring finalizing = translate(L"TerrainUpdate::END", terrainUpdatePhrases);
    display_.showState(finalizing);
    // Needs the borders done: it copies whole columns, whose last sample comes from the southern
    // neighbour. It runs on this thread, so it can call the display directly.
    if (!updateCancelled_)
        synchronize0Longitude(root_, store_, [&](double done) { return showProgress(finalizing, done); });
    if (!updateCancelled_) recalculateSummits(pool, budget.maxSyncThreadCount);
    // Neither the cancel nor the store's failure is ever reset, so after one of them this object
    // keeps answering false.
    return !updateCancelled_ && indexWritten && !store_.hasFailed();
}

bool TerrainUpdate::addSummits(std::uint64_t memoryBytes, int coreCount) {
    const int maxThreadCount = ThreadBudget(root_, memoryBytes, coreCount).maxSyncThreadCount;
    ThreadPool pool(maxThreadCount);
    recalculateSummits(pool, maxThreadCount);
    return !updateCancelled_ && !store_.hasFailed();
}

std::vector<int> TerrainUpdate::recalculateMipMapLevels(ThreadPool& pool, int maxThreadCount) {
    store_.list();
    std::vector<int> ids;
    Workers workers(pool, maxThreadCount);
    // The task writes ids from another thread. They may be read only after showProgressUntilEnd,
    // which returns once no thread is left.
    workers.run([&] { ids = calculateLevels(root_, store_, workers); });
    showProgressUntilEnd(workers, {"nodeCounter: ", ", threadCounter: ", L"TerrainUpdate::LEVELS"});
    return ids;
}

void TerrainUpdate::synchronizeWithNeighborsAndSave(ThreadPool& pool, int maxThreadCount) {
    // The levels step has added and removed tiles, so the list from before it no longer holds.
    store_.list();
    Workers workers(pool, maxThreadCount);
    workers.run([&] { synchronizeBorders(root_, store_, workers); });
    showProgressUntilEnd(workers, {"syncNodesProcessed: ", " syncThreadCount: ", L"TerrainUpdate::BORDERS"});
}

void TerrainUpdate::recalculateSummits(ThreadPool& pool, int maxThreadCount) {
    store_.list();
    // The old files go first, so that a cancel doesn't leave highest points of earlier heights
    // behind.
    store_.removeSummits();
    Workers workers(pool, maxThreadCount);
    workers.run([&] { calculateSummits(root_, store_, workers); });
    showProgressUntilEnd(workers, {"nodeCounter: ", ", threadCounter: ", L"TerrainUpdate::LEVELS"});
}

/// After a cancel it still waits: the workers finish the tiles that they are saving.
void TerrainUpdate::showProgressUntilEnd(Workers& workers, const Wording& wording) {
    constexpr std::chrono::milliseconds tick(50);
    constexpr int ticksPerReading = 10;
    constexpr int console = 2;
    std::wstring text;
    double fraction = 0;
    int ticks = 0;
    do {
        // The numbers are read every 10 ticks, which is about 500 ms, but the display can cancel
        // at each tick of 50 ms.
        if (ticks++ % ticksPerReading == 0) {
            const int nodes = workers.getNodeCount(), threads = workers.getThreadCount();
            writeLog(wording.nodeLabel + to_string(nodes) + wording.threadLabel + to_string(threads),
                     console);
            text = translate(wording.phrase, terrainUpdatePhrases, {std::to_wstring(threads)});
            // The root counts as well: with 199 nodes below it, 50 finished ones give 50 / 200 =
            // 0.25.
            fraction = nodes / (root_.countChildren() + 1.0);
        }
        if (showProgress(text, fraction)) workers.cancel();
    } while (!workers.waitForEnd(tick));
}

/// Whether the user has cancelled, now or before.
bool TerrainUpdate::showProgress(const std::wstring& text, double fraction) {
    // Once cancelled, the display isn't asked again, and the message appears once.
    if (!updateCancelled_ && display_.showProgress(text, fraction)) {
        updateCancelled_ = true;
        std::cout << "Cancelled\n";
    }
    return updateCancelled_;
}
