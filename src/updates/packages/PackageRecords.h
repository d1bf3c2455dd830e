#pragma once

#include <list>
#include <string>
#include <vector>

#include "updates/packages/Package.h"

/// What a package has brought to a disk.
struct PackageRecord {
    /// Waiting for the next start, all its files are in their incoming folder. Coming, they are moved from
    /// there to their places. Aside, another version of the chart counts.
    enum class State { Waiting, Coming, There, Aside, Going };

    Package package{};
    std::string vendor{};
    std::vector<std::string> files{};  // as mirrors name them
    State state = State::There;
    std::string name{};             // of the record
    std::string chartFolder{};      // "p007/"
    bool isInSecondFolder = false;  // of the two in which files arrive, see getIncomingSubpath()
};

/// All packages in a folder for one kind of data, such as "/media/stick/.Aurilon/Terrain/". Each has a record
/// there, so a disk tells by itself what is on it: "packages/p007.there". The name says how far the package
/// is, since a full disk still takes a rename. That of a chart is the descriptor by which the chart is found,
/// "p007.sci", so it comes and goes with this name.
class PackageRecords {
public:
    /// Reads them.
    PackageRecords(std::string folder, Package::Kind kind);

    const std::string& getFolder() const { return folder_; }
    std::list<PackageRecord>& getAll() { return records_; }
    /// False after a read error: then files may be needed by packages that aren't in the list.
    bool areAllRead() const { return areAllRead_; }
    std::string getPath(const PackageRecord& record) const;

    // Changes are on the disk when these return.

    /// Gives it a free name. Null when there is none, or when the disk can't be written.
    [[nodiscard]] PackageRecord* add(PackageRecord record);
    [[nodiscard]] bool setState(PackageRecord& record, PackageRecord::State state);
    /// Sets it to Going and has it forget all files but these.
    [[nodiscard]] bool retire(PackageRecord& record, std::vector<std::string> files);
    void remove(const PackageRecord& record);

private:
    void read(const std::string& path);
    [[nodiscard]] bool save(const PackageRecord& record) const;
    bool isTaken(const std::string& name) const;

    const std::string folder_;
    const bool areCharts_;
    std::list<PackageRecord> records_;  // in no order
    bool areAllRead_ = true;
};
