#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "shell/system/MountPoint.h"

/// Where the files are: the program's own folder, and four folders of large data that may lie on other disks.
/// Each of the four is a hidden ".Aurilon/" in a place that the user chose. All of them end in '/'.
class DataLocations {
public:
    explicit DataLocations(std::string appHome) : appHome_(std::move(appHome)) {}

    /// A path that begins with "Images/", "Terrain/", "ChartData/" or "Logs/" lies in the folder for such
    /// data, any other relative one in the program's folder.
    std::string getAbsolutePath(const std::string& path) const;

    /// Whether the file lies in the program's data/, where no file that the user names may be written.
    bool isOwnSetting(const std::string& path) const;

    const std::string& getAppHome() const { return appHome_; }
    const std::string& getImagePath() const { return folders_[Images]; }
    const std::string& getTerrainPath() const { return folders_[Terrain]; }
    const std::string& getDataPath() const { return folders_[Charts]; }
    const std::string& getLogPath() const { return folders_[Logs]; }

    void setImagePath(const std::string& folder) { folders_[Images] = folder; }
    void setTerrainPath(const std::string& folder) { folders_[Terrain] = folder; }
    void setDataPath(const std::string& folder) { folders_[Charts] = folder; }
    void setLogPath(const std::string& folder) { folders_[Logs] = folder; }

    /// Stores the places of the four folders in data/data.ini, for the next start. A new place gets its
    /// folder now, and at no other time: where there is none later, the disk isn't plugged in.
    [[nodiscard]] bool savePaths() const;

    /// Whether data/data.ini names all four places.
    bool arePlacesStored() const;
    /// Takes the folders whose places data/data.ini has.
    void loadPaths();

    /// Where a folder such as "Logs/" is: the stored place, else the one of these that has it, with the most
    /// in it. Without '/' at its end; empty when nothing tells it.
    std::string findPlaceOf(const std::string& folder, const std::vector<MountPoint>& places) const;

    /// Whether one of the four folders was there at the start, such as "/media/stick/.Aurilon/Terrain/".
    /// Until the next one its files may be open.
    bool isOpenSinceStart(const std::string& folder) const;

    /// The places without their folder at the moment, or with the one of another disk than at the start.
    /// Nothing may be stored or deleted there.
    std::vector<std::string> getMissingPlaces() const;
    /// Whether the path lies in such a place.
    bool isMissing(const std::string& path) const;

    /// All places that could take data, the one with the most free space first.
    std::vector<MountPoint> getUsableDirs() const;

private:
    enum Folder { Images, Terrain, Charts, Logs, FolderCount };

    /// In the lists of the data folders, for a folder such as "Logs/".
    void moveUse(const std::string& kind, const std::string& from, const std::string& to) const;

    std::string appHome_;
    std::array<std::string, FolderCount> folders_, foldersAtStart_;
    std::array<std::int64_t, FolderCount> birthsAtStart_{};  // of these folders, 0 when not known
};
