#pragma once

#include <set>
#include <string>
#include <vector>

#include "updates/packages/PackageFetch.h"
#include "updates/packages/PackageRecords.h"

class DataLocations;

/// Installs and removes packages in the data folders, whatever disks are there at the moment. It only moves
/// files and sets the markers, and leaves alone what the running program reads. Whenever that is killed, the
/// next start leaves one whole version of each package.
class PackageStore {
public:
    explicit PackageStore(const DataLocations& locations) : locations_(locations) {}

    /// Before anything reads the data: completes what was being installed when the program ended, deletes
    /// what was removed, and has one version count of each chart, whatever has been copied there.
    void recover() const;

    struct Installed : Package {
        bool isWhole;    // false when files of it are gone
        bool isWaiting;  // for the next start, or since the last one, which couldn't complete it
    };
    /// One for each id, as the next start will have them.
    std::vector<Installed> getInstalled() const;

    /// Where the files of such a package are loaded, on the disk on which they will stay: beside those of a
    /// version that still waits for the next start, which stays until this one is whole. Empty when no
    /// folder is free, as after errors of the disk.
    std::string getIncomingFolder(const Package& package) const;
    /// Whether something of it has been loaded that isn't installed.
    bool hasIncoming(const Package& package) const;
    /// False when that may still be there, as while its disk is away.
    bool removeIncoming(const Package& package) const;

    enum class Result { Done, WriteError, TooManyCharts, SecondChartKind };
    /// Takes the files of a complete download, in place of an earlier version. See
    /// Package::countsFromNextStart().
    [[nodiscard]] Result install(const Download& download) const;
    [[nodiscard]] Result remove(const Package& package) const;

private:
    PackageRecords readRecords(Package::Kind kind) const;
    std::string getIncomingFolder(const PackageRecord& record) const;

    Result checkRoomFor(const PackageRecord& record, PackageRecords& records) const;
    bool replaceWaiting(const PackageRecord& record, PackageRecords& records) const;
    bool complete(PackageRecord& record, PackageRecords& records) const;

    bool retire(PackageRecord& record, PackageRecords& records) const;
    void retireDoubles(PackageRecords& records) const;
    void chooseVersions(PackageRecords& records) const;
    void removeRetired(PackageRecords& records, bool isStart) const;

    const DataLocations& locations_;
};
