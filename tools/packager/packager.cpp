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

/// Without a ".gz" at its end.
std::string getPlainName(const fs::path& file) {
    return (file.extension() == ".gz" ? file.stem() : file.filename()).string();
}

bool isKnownKind(const fs::path& file) {
    const auto kinds = {"csv", "txt", "air", "hgt", "geojson"};
    return std::ranges::count(kinds, getExt(getPlainName(file))) > 0;
}

std::vector<fs::path> listFiles(const std::vector<std::string>& sources) {
    std::vector<fs::path> files;
    for (const std::string& source : sources) {
        const std::size_t known = files.size();
        if (!fs::is_directory(source)) {
            require(fs::exists(source), "There is no file " + source);
            require(isKnownKind(source), "No kind of source is named like " + source);
            files.emplace_back(source);
            continue;
        }
        for (const fs::directory_entry& file : fs::directory_iterator(source))
            if (isKnownKind(file)) files.push_back(file);
        std::sort(files.begin() + known, files.end());
    }
    return files;
}

/// Letters, digits and '-', as the ids of packages are.
std::string makeId(std::string name) {
    constexpr std::size_t longest = 30;
    const auto isOther = [](unsigned char letter) { return !std::isalnum(letter); };
    std::ranges::replace_if(name, isOther, '-');
    return name.substr(0, longest);
}

/// The program takes a void for the sea, and radar leaves them in the steepest mountains. Each is closed from
/// its rim inwards, with the mean of the neighbours that have a height.
void fillVoids(HeightGrid& heights) {
    std::vector<int> voids;
    for (int i = 0; i < std::ssize(heights); ++i)
        if (heights[i] == voidHeight) voids.push_back(i);
    std::vector<std::pair<int, int>> rim;
    do {
        rim.clear();
        for (const int i : voids) {
            const int left = i % tileSide > 0 ? i - 1 : i, right = i % tileSide < tileSteps ? i + 1 : i;
            int sum = 0, count = 0;
            for (const int neighbour : {left, right, i - tileSide, i + tileSide}) {
                if (neighbour < 0 || neighbour >= std::ssize(heights) || heights[neighbour] == voidHeight)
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
        for (const fs::path& file : listFiles(packaging_.sources)) read(file);
        airports_.finish(sink_);
        if (island_) writeIsland();
        report_ << "Writing " << chart_.getElementCount() << " elements and " << tileCount_ << " tiles"
                << std::endl;
        packaging_.asMirror ? finishMirror() : finishDataFolder();
    }

private:
    void read(const fs::path& file) {
        report_ << "Reading " << file.string() << std::endl;
        const auto source = Source::read(file, report_);
        require(source.has_value(), "Can't read " + file.string());
        const std::string name = getPlainName(file), kind = getExt(name);
        if (kind == "hgt") writeHeightTile(*source, name);
        if (kind == "csv") require(airports_.read(*source), "No table has the headings of " + source->path);
        if (kind == "geojson")
            require(readGeoJson(*source, sink_), "There are no features in " + source->path);
        if (kind == "txt" || kind == "air") readOpenAir(*source, sink_);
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
        int latitude = 0, longitude = 0;
        const bool isNamed =
            std::sscanf(name.c_str(), "%c%2d%c%3d", &northOrSouth, &latitude, &eastOrWest, &longitude) == 4;
        const auto heights = std::make_unique<HeightGrid>();
        require(isNamed && source.bytes.size() == sizeof *heights, source.path + " is no SRTM3 tile");
        const auto getByte = [&source](std::size_t i) { return static_cast<unsigned char>(source.bytes[i]); };
        for (std::size_t i = 0; i < heights->size(); ++i)
            (*heights)[i] = static_cast<std::int16_t>(getByte(2 * i) << 8 | getByte(2 * i + 1));
        fillVoids(*heights);
        fs::create_directories(terrainFolder_);
        writeTile(eastOrWest == 'W' ? -longitude : longitude, northOrSouth == 'S' ? -latitude : latitude,
                  *heights);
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
