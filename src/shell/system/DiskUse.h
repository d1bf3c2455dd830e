#pragma once

#include <set>
#include <string>

class DataLocations;

/// Sticks go from device to device, so several programs may share a data folder. Each keeps a list there of
/// the kinds of data that it uses, such as "Logs/", and of the files that its packages have brought, such as
/// "Terrain/1.terr". So none deletes what another one needs, or takes another disk for its own. A list that
/// was copied with its disk counts no longer: the copy may be another device's.
class DiskUse {
public:
    /// Of the data folder that the path lies in.
    DiskUse(const DataLocations& locations, const std::string& path);

    /// Stores what is ours.
    [[nodiscard]] bool save() const;

    std::set<std::string> ours, others;

private:
    std::string ownList_;
};
