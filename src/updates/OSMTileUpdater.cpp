/*
 * Lists the map tiles around a position and fetches them one after another on a thread. The main
 * thread sees only atomic counters and the total, which is fixed before the thread starts.
 */
#include "updates/OSMTileUpdater.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "foundation/files/disk.h"
#include "foundation/files/replaceFile.h"
#include "foundation/math/angles.h"
#include "foundation/text/strings.h"
#include "net/web/http.h"
#include "shell/system/fileTree.h"
#include "updates/packages/fileNames.h"

std::vector<OSMTileIndex> OSMTileUpdater::findTilesAround(ChartPosition position) {
    constexpr int lowestZoom = 2;
    constexpr double edgeOfMapDeg = 85.05;
    std::vector<OSMTileIndex> tiles;
    for (int zoom = lowestZoom; zoom <= highestTileZoom; ++zoom) {
        const int count = 1 << zoom;
        // Floor takes a value just west of the map's edge to -1, where a plain cast would give 0.
        // The loop below wraps such columns: with 4 of them, -1 becomes 3 and 4 becomes 0.
        const auto getColumn = [&](double offsetDeg) {
            return static_cast<int>(
                std::floor((Angle180(position.longitude) + offsetDeg + 180) / 360 * count));
        };
        // Rows count from north to south, so the loop starts at the northern offset. The equator
        // at zoom 2 gives 0.5 * 4 = row 2. The clamp keeps the poles, where the projection has no
        // end, within the rows of the map.
        const auto getRow = [&](double offsetDeg) {
            const double latitude = std::clamp(position.latitude + offsetDeg, -edgeOfMapDeg, edgeOfMapDeg);
            return static_cast<std::uint32_t>(
                (1 - std::asinh(std::tan(latitude / degreesPerRadian)) / std::numbers::pi) / 2 * count);
        };
        for (int column = getColumn(-1); column <= getColumn(1); ++column)
            for (std::uint32_t row = getRow(1); row <= getRow(-1); ++row)
                tiles.push_back({static_cast<std::uint32_t>((column + count) % count), row,
                                 static_cast<std::uint8_t>(zoom)});
    }
    return tiles;
}

void OSMTileUpdater::start(std::vector<OSMTileIndex> tiles, std::string store, std::string folder) {
    // The old thread must have ended before the counters and the total are set anew. It leaves
    // abort_ true, so that is cleared afterwards.
    stop();
    abort_ = false;
    isRunning_ = true;
    tried_ = saved_ = 0;
    total_ = tiles.size();
    thread_ = std::jthread([this, tiles = std::move(tiles), store = appendMissingPathDelimeter(store),
                            folder = std::move(folder)] {
        for (const OSMTileIndex& tile : tiles) {
            if (abort_ || !fetch(store + getTileSubpath(tile), folder + getTileSubpath(tile))) break;
            ++tried_;
        }
        isRunning_ = false;
    });
}

void OSMTileUpdater::stop() {
    // The flag comes first, or the join would wait for the whole list.
    abort_ = true;
    if (thread_.joinable()) thread_.join();
}

bool OSMTileUpdater::fetch(const std::string& url, const std::string& path) {
    const HTTPReply reply =
        transferHTTP({.url = url, .json = {}, .maxRedirects = 3, .maxBytes = 1 << 20}, abort_);
    if (reply.status == 0) return false;
    // A tile that the store lacks, or a reply that doesn't begin with the PNG signature, is
    // skipped: it counts as tried but not as saved, and an existing file stays as it was. No reply
    // at all or a failing disk ends the run.
    if (reply.status != 200 || !reply.body.starts_with("\x89PNG\r\n\x1A\n")) return true;
    const std::string folder = stripFile(path);
    if (!makePath(folder) || !hasRoomFor(reply.body.size(), folder) || !replaceFile(path, reply.body))
        return false;
    ++saved_;
    return true;
}
