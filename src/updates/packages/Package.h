#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/text/IniFile.h"

/// A set of data that a mirror offers.
struct Package {
    enum class Kind { Chart, Terrain, Image, Tiles, count };

    /// Nothing unless id and kind are valid.
    static std::optional<Package> fromKeys(const IniFile::Section& keys);
    IniFile::Section toKeys() const;

    /// A chart that somebody has copied to the disk, "Island.sci", is the package of its name.
    bool isByHand() const { return id.ends_with(".sci"); }
    /// Map tiles are looked for whenever one is missing. All else is read at the start, which also computes
    /// what is made of it: in flight that would cover the instruments.
    bool countsFromNextStart() const { return kind != Kind::Tiles; }

    std::string id;  // letters, digits and '-', so it can be part of a path
    Kind kind = Kind::Chart;
    std::string name, version;  // only shown and compared
    std::uint64_t bytes = 0;
};

/// Below 0 when the first one is older. Versions are dates or numbers: "2024-12-01" is newer than
/// "2024-02-01", and "10" than "9".
int compareVersions(const std::string& one, const std::string& other);

/// The folder for data of that kind, such as "Terrain/". Raster charts and map tiles share one.
std::string getKindFolder(Package::Kind kind);

struct PackageFile {
    std::string name;  // one that its kind of package may have
    std::uint64_t bytes = 0;
    std::string sha512;
};

// What mirrors send. Nothing for a text that is no such list.

/// Without the packages whose id or kind isn't valid.
std::optional<std::vector<Package>> parseCatalogue(std::string_view json);
/// Nothing also when a name is none for that kind, or comes twice.
std::optional<std::vector<PackageFile>> parseFileList(std::string_view json, Package::Kind kind);
