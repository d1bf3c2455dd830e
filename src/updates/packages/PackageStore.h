#pragma once

#include <optional>
#include <string>
#include <vector>

#include "charts/areas/IArea.h"
#include "updates/packages/PackageFetch.h"

class DataLocations;

/// The packages in the data folders, with a record of each in data/Packages. It only moves files and sets the
/// markers: whoever reads them has to be stopped and told by the caller. Whenever the program is killed, what
/// was installed before stays usable.
class PackageStore {
public:
    explicit PackageStore(const DataLocations& locations);

    /// Before chart and terrain open their files: finishes a removal that was cut off, and takes back such an
    /// installation.
    void recover();

    /// One for each id.
    std::vector<Package> getInstalled() const;
    /// Whether files of an installed package are gone, such as with a lost disk.
    bool isMissing(const std::string& id) const;
    /// Where the files of such a package wait, on the disk on which they will stay.
    std::string getIncomingFolder(const Package& package) const;
    void removeIncoming(const Package& package) const;

    enum class Result { Done, WriteError, TooManyCharts, SecondChartKind };
    /// Takes the files of a complete download, in place of an earlier version. A chart counts from the next
    /// start.
    [[nodiscard]] Result install(const Download& download);
    [[nodiscard]] Result remove(const std::string& id);

private:
    struct Record {
        int number;
        Package package;
        std::vector<std::string> files;
        std::string vendor;
        bool isComplete;  // false while its files come or go
        bool isListed;    // in the data folder, see DiskUse.h; false in records of an earlier version

        std::string getName() const;  // "p007"
    };

    std::string getRecordPath(const Record& record) const;
    std::optional<Record> readRecord(const std::string& path) const;
    bool save(const Record& record) const;
    bool update(const Record& record);
    bool isAtHand(const Record& record) const;
    bool areFilesThere(const Record& record) const;
    std::string getListedName(const Record& record, const std::string& file) const;
    bool list(Record& record) const;
    std::optional<int> findFreeNumber() const;
    Result checkRoomFor(const Record& record) const;

    std::string getFolder(const Record& record) const;
    std::string getPath(const Record& record, const std::string& file) const;
    bool markDirty(const Record& record) const;
    bool moveFiles(const Record& record, const std::string& from) const;
    bool announce(const Record& record) const;
    std::string getRecentListPath() const;

    bool removeAllBut(const std::string& id, int keptNumber);
    bool removeRecord(Record record, bool isStart);
    bool removeChart(const Record& record) const;
    bool removeFiles(const Record& record) const;
    bool forgetRasterCharts(const Record& record) const;
    std::string getDescriptorPath(const Record& record) const;
    std::string getRasterIndexPath(const Record& record, IArea::BgType type) const;

    const DataLocations& locations_;
    std::vector<Record> records_;
};
