#pragma once

#include <atomic>
#include <string>
#include <thread>
#include <vector>

#include "foundation/geo/OSMTileIndex.h"

/// Fetches map tiles from a tile store on a thread of its own. All operations are for the main thread.
class OSMTileUpdater {
public:
    /// Those of all zoom levels that the map shows, for one degree to each side.
    static std::vector<OSMTileIndex> findTilesAround(ChartPosition position);

    ~OSMTileUpdater() { stop(); }

    /// `store` is the address of the server, `folder` is "Images/tiles/".
    void start(std::vector<OSMTileIndex> tiles, std::string store, std::string folder);
    /// Within a second.
    void stop();
    bool isRunning() const { return isRunning_; }

    struct Progress {
        std::size_t tried, saved, total;  // it ends early when the store or the disk fails
    };
    Progress getProgress() const { return {tried_, saved_, total_}; }

private:
    /// False when it is no use to go on.
    bool fetch(const std::string& url, const std::string& path);

    std::atomic<bool> abort_ = false, isRunning_ = false;
    std::atomic<std::size_t> tried_ = 0, saved_ = 0;
    std::size_t total_ = 0;
    std::jthread thread_;
};
