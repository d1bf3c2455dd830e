#pragma once

#include <cstddef>
#include <memory>
#include <mutex>
#include <vector>

#include "shell/system/DataLocations.h"

class Context;

/// Warns of a data disk that drops out in flight, since its mountains would become sea, and brings them back
/// with it. A thread asks the disks every second: one with a bad contact takes seconds to answer.
class DiskWatch {
public:
    explicit DiskWatch(Context& context) : context_(context) { begin(); }
    /// Anew after data have moved to another disk.
    void begin();

    /// Once a frame. Never waits for a disk.
    void update();

private:
    struct Answer {
        std::mutex mutex;
        std::vector<DataLocations::MissingData> missing;
    };
    static void watch(const DataLocations& locations, const std::weak_ptr<Answer>& taker);

    void warn() const;
    void renewLand();

    Context& context_;
    std::shared_ptr<Answer> answer_;  // the thread ends when it is gone, or later if a disk is silent
    std::size_t missingCount_ = 0;    // in the last frame
    bool isLandOutdated_ = false;
};
