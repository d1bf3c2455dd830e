#pragma once

#include <array>
#include <string>
#include <vector>

#include "foundation/text/IniFile.h"
#include "shell/system/MountPoint.h"

/// Where the files are: the program's own folder, and four folders of large data that may lie on other disks.
/// Each of the four is a hidden ".Aurilon/" in a place that the user chose. All of them end in '/'.
class DataLocations {
public:
    explicit DataLocations(std::string appHome) : appHome_(std::move(appHome)) {}

    /// What the user calls data such as "Terrain/".
    static std::string getName(const std::string& kind);
    /// The data folder of a place.
    static std::string getDataFolder(const std::string& place);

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

    /// Stores the places of the four folders in data/data.ini, for the next start. A place gets the folder of
    /// a kind when it is chosen for it, and at no other time: where there is none later, the data are
    /// missing.
    [[nodiscard]] bool savePaths() const;

    /// Whether data/data.ini names all four places.
    bool arePlacesStored() const;
    /// Takes the folders whose places data/data.ini has.
    void loadPaths();

    /// All else in data/data.ini stays.
    IniFile readSettings() const;
    [[nodiscard]] bool saveSettings(const IniFile& settings) const;

    /// Has data such as "Terrain/" lie in another data folder from now on, which gets a folder for them.
    /// Stores it together with all that the settings hold, or leaves all as it was.
    [[nodiscard]] bool move(const std::string& kind, const std::string& folder, IniFile settings);
    /// Whether such data, or any for "", have moved since the start. Until the next one the files at their
    /// former place are in use.
    bool hasMoved(const std::string& kind) const;

    /// Where a folder such as "Logs/" is: the stored place, else the one of these that has it, with the most
    /// in it. Without '/' at its end; empty when nothing tells it.
    std::string findPlaceOf(const std::string& folder, const std::vector<MountPoint>& places) const;

    struct MissingData {
        std::string name;  // for the user
        std::string place, folder;
    };
    /// The kinds without their folder at the moment: their disk isn't plugged in, or another one is in its
    /// place.
    std::vector<MissingData> getMissingData() const;

    /// All places that could take data, the one with the most free space first.
    std::vector<MountPoint> getUsableDirs() const;

private:
    enum Folder { Images, Terrain, Charts, Logs, FolderCount };

    std::string appHome_;
    std::array<std::string, FolderCount> folders_;
    std::array<bool, FolderCount> hasMoved_{};
};
