#include "packager/packager.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <filesystem>
#include <future>
#include <stdexcept>

#include "charts/IChartElementFactory.h"
#include "charts/elements/elementFactories.h"
#include "charts/packages/ChartPackageWriter.h"
#include "foundation/text/byteOrderMark.h"
#include "foundation/text/strings.h"
#include "packager/InventedIsland.h"
#include "packager/OurAirports.h"
#include "packager/geoJson.h"
#include "packager/mirror.h"
#include "packager/openAir.h"
#include "terrain/terrainFolder.h"

namespace fs = std::filesystem;

namespace {

void require(bool success, const std::string& failure) {
    if (!success) throw std::runtime_error(failure);
}

/// In capitals, without a ".GZ" at its end.
std::string getPlainName(const fs::path& file) {
    const std::string name = convertStringToUpper(file.filename().string());
    return name.ends_with(".GZ") ? stripExt(name) : name;
}

bool isKnownKind(const fs::path& file) {
    const auto kinds = {"CSV", "TXT", "AIR", "OPENAIR", "HGT", "GEOJSON"};
    return std::ranges::count(kinds, getExt(getPlainName(file))) > 0;
}

constexpr char knownKinds[] =
    ". Sources end in .csv, .txt, .air, .openair, .hgt or .geojson, each also with .gz. Unpack a .zip first";

std::vector<fs::path> listFiles(const std::vector<std::string>& sources, std::ostream& report) {
    std::vector<fs::path> files;
    for (const std::string& source : sources) {
        const std::size_t known = files.size();
        if (!fs::is_directory(source)) {
            require(fs::exists(source), "There is no file " + source);
            require(isKnownKind(source), source + " is no source" + knownKinds);
            files.emplace_back(source);
            continue;
        }
        for (const fs::directory_entry& file : fs::directory_iterator(source))
            if (isKnownKind(file))
                files.push_back(file);
            else
                report << "Skipping " << file.path().string() << ": no source, or one to unpack first\n";
        require(files.size() > known, "There is no source in " + source + knownKinds);
        std::sort(files.begin() + known, files.end());
    }
    return files;
}

/// A download may leave something else under the name of the file that was wanted.
void requireContent(const Source& source) {
    require(!source.bytes.empty(), source.path + " is empty. Download it again");
    require(!source.bytes.starts_with("PK\x03\x04"), source.path + " is a .zip file. Unpack it");
    constexpr std::size_t headSize = 256;
    const std::string head = convertStringToUpper(source.bytes.substr(0, headSize));
    for (const char* mark : {"<!DOCTYPE", "<HTML", "<?XML"})
        require(head.find(mark) == head.npos, source.path + " is a web page. Download the file itself");
}

/// Letters, digits and '-', as the ids of packages are.
std::string makeId(std::string name) {
    constexpr std::size_t longest = 30;
    const auto isOther = [](unsigned char letter) { return !std::isalnum(letter); };
    std::ranges::replace_if(name, isOther, '-');
    return name.substr(0, longest);
}

/// From a tile as fine as ours or three times as fine; null for any other. Each height is the highest of
/// those around it, so that no summit gets lost; single heights far above all others are faults. An edge
/// takes only what lies on it, which its neighbour has too.
std::unique_ptr<HeightGrid> readHeights(const std::string& bytes) {
    for (const int fineness : {1, 3}) {
        const int steps = tileSteps * fineness, side = steps + 1;
        if (bytes.size() != sizeof(std::int16_t) * side * side) continue;
        const auto scale = [fineness, steps](int i) {
            const bool isEdge = i == 0 || i == steps;
            return isEdge ? i / fineness : std::clamp((i + fineness / 2) / fineness, 1, tileSteps - 1);
        };
        constexpr int highestSummit = 8850, steepestSummit = 300;  // above the height next to it
        auto heights = std::make_unique<HeightGrid>(), secondHeights = std::make_unique<HeightGrid>();
        heights->fill(voidHeight);
        secondHeights->fill(voidHeight);
        auto byte = bytes.begin();
        for (int row = 0; row < side; ++row)
            for (int column = 0; column < side; ++column) {
                const int high = static_cast<unsigned char>(*byte++),
                          low = static_cast<unsigned char>(*byte++);
                const auto height = static_cast<std::int16_t>(high << 8 | low);
                if (height > highestSummit) continue;
                const int i = scale(row) * tileSide + scale(column);
                (*secondHeights)[i] = std::max((*secondHeights)[i], std::min((*heights)[i], height));
                (*heights)[i] = std::max((*heights)[i], height);
            }
        for (int i = 0; i < std::ssize(*heights); ++i) {
            const std::int16_t second = (*secondHeights)[i];
            if (second != voidHeight && (*heights)[i] > second + steepestSummit) (*heights)[i] = second;
        }
        return heights;
    }
    return nullptr;
}

/// Where dry land lies deeper than any polder.
bool isInBasin(int west, int south) {
    struct Basin {
        int west, south, east, north;
    };
    constexpr Basin basins[] = {
        {46, 36, 59, 49},      // Caspian Sea
        {35, 29, 36, 33},      // Dead Sea
        {25, 28, 31, 31},      // Qattara and Fayum
        {19, 29, 20, 30},      // Hateiba
        {40, 13, 41, 15},      // Danakil
        {42, 11, 43, 12},      // Assal
        {5, 33, 9, 35},        // the salt lakes of the Sahara
        {87, 42, 91, 44},      // Turpan
        {136, -30, 139, -27},  // Lake Eyre
        {-117, 32, -115, 37},  // Death Valley and Salton Sea
        {-72, 18, -71, 19},    // Enriquillo
        {-69, -50, -68, -49},  // San Julian
    };
    return std::ranges::any_of(basins, [west, south](const Basin& basin) {
        return west >= basin.west && west < basin.east && south >= basin.south && south < basin.north;
    });
}

/// No polder lies as deep as this.
constexpr std::int16_t lowestPolder = -8;

/// From deep places it spreads over all that lies below 0, but only where whole squares of 3 x 3 heights fit:
/// the gaps that radar leaves in dikes are narrower.
std::vector<bool> findSea(const HeightGrid& heights) {
    constexpr std::array square{-tileSide - 1, -tileSide, -tileSide + 1, -1, 0, 1,
                                tileSide - 1,  tileSide,  tileSide + 1};
    std::vector<bool> isSea(heights.size()), isReached(heights.size());
    std::vector<int> middles;  // of squares from which it has yet to spread
    const auto reach = [&](int middle, int limit) {
        const auto isBelow = [&](int step) {
            const int height = heights[middle + step];
            return height < limit && height != voidHeight;
        };
        const bool isOnEdge = middle / tileSide % tileSteps == 0 || middle % tileSide % tileSteps == 0;
        if (isReached[middle] || isOnEdge || !std::ranges::all_of(square, isBelow)) return;
        isReached[middle] = true;
        middles.push_back(middle);
    };
    for (int i = 0; i < std::ssize(heights); ++i) reach(i, lowestPolder);
    while (!middles.empty()) {
        const int middle = middles.back();
        middles.pop_back();
        for (const int step : square) {
            isSea[middle + step] = true;
            reach(middle + step, 0);
        }
    }
    return isSea;
}

/// Whether a lake or the sea lies at 0: no field is that even over some hundred metres.
bool hasWaterAtZero(const HeightGrid& heights) {
    constexpr int side = 8;
    const auto isEven = [&heights](int corner) {
        for (int row = 0; row < side; ++row, corner += tileSide)
            if (std::ranges::count(&heights[corner], &heights[corner] + side, 0) < side) return false;
        return true;
    };
    for (int row = 0; row + side <= tileSide; ++row)
        for (int column = 0; column + side <= tileSide; ++column)
            if (isEven(row * tileSide + column)) return true;
    return false;
}

/// The program takes a height of 0 for the sea, also between a polder and its dike. Finer tiles may have the
/// sea's depth instead, up to the shore. All other land is then raised above 0.
void fillSea(HeightGrid& heights) {
    const std::vector<bool> isSea = findSea(heights);
    constexpr int largerThanPits = 5000;  // 30 square kilometres: beside a mine the sea may lie at 0
    const bool isLand = std::ranges::count(isSea, true) > largerThanPits || !hasWaterAtZero(heights);
    for (int i = 0; i < std::ssize(heights); ++i) {
        std::int16_t& height = heights[i];
        if (height == voidHeight) continue;
        if (isSea[i])
            height = 0;
        else if (isLand)
            height = std::max<std::int16_t>(height, 1);
        else if (height < lowestPolder)
            height = 0;
    }
}

/// The program takes a void for the sea, and radar leaves them in the steepest mountains. Each is closed from
/// its rim inwards, with the mean of the neighbours that have a height. On the edges alone, only from what
/// lies on them: the neighbouring tile then gets the same.
void fillVoids(HeightGrid& heights, bool onEdges) {
    const auto countEdges = [](int i) {
        return (i % tileSide % tileSteps == 0) + (i / tileSide % tileSteps == 0);  // 2 in a corner
    };
    std::vector<int> voids;
    for (int i = 0; i < std::ssize(heights); ++i)
        if (heights[i] == voidHeight && (!onEdges || countEdges(i) == 1)) voids.push_back(i);
    std::vector<std::pair<int, int>> rim;
    do {
        rim.clear();
        for (const int i : voids) {
            const int left = i % tileSide > 0 ? i - 1 : i, right = i % tileSide < tileSteps ? i + 1 : i;
            int sum = 0, count = 0;
            for (const int neighbour : {left, right, i - tileSide, i + tileSide}) {
                if (neighbour < 0 || neighbour >= std::ssize(heights) || heights[neighbour] == voidHeight ||
                    (onEdges && countEdges(neighbour) == 0))
                    continue;
                sum += heights[neighbour];
                ++count;
            }
            if (count > 0) rim.emplace_back(i, sum / count);
        }
        for (const auto& [i, height] : rim) heights[i] = static_cast<std::int16_t>(height);
        std::erase_if(voids, [&heights](int i) { return heights[i] != voidHeight; });
    } while (!rim.empty());
}

class Packager {
public:
    Packager(const Packaging& packaging, std::ostream& report)
        : packaging_(packaging),
          report_(report),
          id_(makeId(packaging.name)),
          terrainFolder_(packaging.folder + (packaging.asMirror ? "/" + id_ + "-terrain/" : "/Terrain/")) {
        if (packaging.seed) island_.emplace(*packaging.seed);
    }

    void run() {
        for (const fs::path& file : listFiles(packaging_.sources, report_)) read(file);
        airports_.finish(sink_);
        if (island_) writeIsland();
        require(chart_.getElementCount() + tileCount_ > 0, "The sources hold nothing for a map");
        report_ << "Writing " << chart_.getElementCount() << " elements and " << tileCount_ << " tiles"
                << std::endl;
        packaging_.asMirror ? finishMirror() : finishDataFolder();
    }

private:
    void read(const fs::path& file) {
        report_ << "Reading " << file.string() << std::endl;
        auto source = Source::read(file, report_);
        require(source.has_value(), "Can't read the whole of " + file.string() + ". Download it again");
        requireContent(*source);
        const std::string name = getPlainName(file), kind = getExt(name);
        if (kind == "HGT") return writeHeightTile(*source, name);
        source->bytes = std::string(skipByteOrderMark(source->bytes));
        if (kind == "CSV")
            require(airports_.read(*source),
                    source->path + " is no table of airports, runways, frequencies or radio aids");
        else if (kind == "GEOJSON")
            require(readGeoJson(*source, sink_), "There are no features in " + source->path);
        else
            readAirspace(*source);
    }

    /// Any text may end in ".txt".
    void readAirspace(const Source& source) {
        const int before = chart_.getElementCount();
        readOpenAir(source, sink_);
        if (chart_.getElementCount() == before) report_ << "There is no airspace in " << source.path << '\n';
    }

    void add(const IniFile& keys) {
        const auto factory =
            std::ranges::find(factories_, keys.get("", "Type"), &IChartElementFactory::getStringDescriptor);
        const std::unique_ptr<IChartElement> element = (*factory)->Create();
        element->setFromIni(keys);
        require(chart_.add(*element), "That is too much for one package");
        if (island_) island_->fitTo(keys);
    }

    void writeHeightTile(const Source& source, const std::string& name) {
        char northOrSouth = 0, eastOrWest = 0;
        int south = 0, west = 0;
        const bool isNamed =
            std::sscanf(name.c_str(), "%c%2d%c%3d", &northOrSouth, &south, &eastOrWest, &west) == 4;
        if (northOrSouth == 'S') south = -south;
        if (eastOrWest == 'W') west = -west;
        const auto heights = readHeights(source.bytes);
        require(isNamed, source.path + " isn't named after its south-west corner, like N45E007.hgt");
        require(heights != nullptr, source.path + " doesn't hold 1201 x 1201 or 3601 x 3601 heights");
        if (source.bytes.size() > sizeof *heights && !isInBasin(west, south)) fillSea(*heights);
        fillVoids(*heights, true);
        fillVoids(*heights, false);
        fs::create_directories(terrainFolder_);
        writeTile(west, south, *heights);
        ++tileCount_;
    }

    void writeIsland() {
        fs::create_directories(terrainFolder_);
        std::vector<std::future<void>> tiles;
        for (const ChartPosition corner : island_->getTiles())
            tiles.push_back(std::async(std::launch::async, [this, corner] {
                const auto heights = std::make_unique<HeightGrid>();
                island_->fill(*heights, corner);
                writeTile(static_cast<int>(corner.longitude), static_cast<int>(corner.latitude), *heights);
            }));
        for (std::future<void>& tile : tiles) tile.get();
        tileCount_ += tiles.size();
    }

    void writeTile(int westDeg, int southDeg, const HeightGrid& heights) const {
        require(writeLeafTile(terrainFolder_, westDeg, southDeg, heights),
                "Can't write to " + terrainFolder_);
    }

    void finishDataFolder() const {
        const std::string charts = packaging_.folder + "/ChartData/";
        if (tileCount_ > 0) require(finishTerrainFolder(terrainFolder_), "Can't write to " + terrainFolder_);
        if (chart_.getElementCount() == 0) return;
        fs::create_directories(charts);
        require(chart_.install(charts, id_, {packaging_.vendor, packaging_.name}),
                "Can't write to " + charts);
    }

    void finishMirror() const {
        std::vector<Package> packages;
        if (chart_.getElementCount() > 0) {
            const std::string folder = packaging_.folder + "/" + id_ + "/";
            require(chart_.writeFolder(folder), "Can't write to " + folder);
            packages.push_back({id_, Package::Kind::Chart, packaging_.name, {}});
        }
        if (tileCount_ > 0)
            packages.push_back({id_ + "-terrain", Package::Kind::Terrain, packaging_.name + " terrain", {}});
        require(writeCatalogue(packaging_.folder, packages),
                "Can't write the catalogue of " + packaging_.folder);
    }

    const Packaging& packaging_;
    std::ostream& report_;
    const std::string id_, terrainFolder_;
    const ChartElementFactories& factories_ = getElementFactories();
    const ElementSink sink_ = [this](const IniFile& keys) { add(keys); };

    OurAirports airports_;
    ChartPackageWriter chart_;
    std::optional<InventedIsland> island_;
    std::size_t tileCount_ = 0;
};

}  // namespace

void makePackages(const Packaging& packaging, std::ostream& report) { Packager(packaging, report).run(); }
