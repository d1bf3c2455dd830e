#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "terrain/update/TileStore.h"

class ThreadPool;
class Workers;

/// What the user sees of an update. Called on the thread that runs it.
struct UpdateDisplay {
    std::function<void(const std::wstring& text)> showState = [](const std::wstring&) {};
    /// Answers true to cancel.
    std::function<bool(const std::wstring& text, double fraction)> showProgress =
        [](const std::wstring&, double) { return false; };
};

/// How many threads an update may run at once: as many as the processor takes and the memory has grids for.
struct ThreadBudget {
    ThreadBudget(MMTerrainNode& root, std::uint64_t memoryBytes, int coreCount);

    int cpuMaxThreads;
    int maxThreadCount;      // that compute levels
    int maxSyncThreadCount;  // that copy borders
};

/// Brings all inner tiles of a folder in line with its leaves. Nobody else may use tree or folder meanwhile.
class TerrainUpdate {
public:
    TerrainUpdate(MMTerrainNode& root, const std::string& terrainFolder, UpdateDisplay display = {});

    /// False when it was cancelled or a file couldn't be written. The tiles written so far stay.
    [[nodiscard]] bool OnUpdate(std::uint64_t memoryBytes, int coreCount);
    /// Only computes the highest points, for a folder whose inner tiles are good.
    [[nodiscard]] bool addSummits(std::uint64_t memoryBytes, int coreCount);

private:
    /// What stands before and behind the two numbers that a step reports.
    struct Wording;

    std::vector<int> recalculateMipMapLevels(ThreadPool& pool, int maxThreadCount);
    void synchronizeWithNeighborsAndSave(ThreadPool& pool, int maxThreadCount);
    void recalculateSummits(ThreadPool& pool, int maxThreadCount);
    void showProgressUntilEnd(Workers& workers, const Wording& wording);
    bool showProgress(const std::wstring& text, double fraction);

    MMTerrainNode& root_;
    const std::string terrainFolder_;
    const UpdateDisplay display_;
    TileStore store_;
    bool updateCancelled_ = false;
};
