/*
 * Gathers source files into one chart and a set of terrain tiles, and writes them into a data
 * folder or as the packages of a mirror. Packager::run() sets the order: text sources, height
 * tiles, then the airports and the invented island, which need what was read before, and the chart
 * at the end. Elements from any source pass through add(), which puts them into chart_ and fits
 * the island to them. Tiles go to the disk at once and are only counted. A failed require() ends
 * the run with an exception, and tiles written by then stay.
 */
#include "packager/packager.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <filesystem>
#include <functional>
#include <future>
#include <regex>
#include <set>
#include <span>
#include <stdexcept>

#include "charts/IChartElementFactory.h"
#include "charts/elements/elementFactories.h"
#include "charts/packages/ChartPackageWriter.h"
#include "foundation/files/files.h"
#include "foundation/files/sha2.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/byteOrderMark.h"
#include "foundation/text/strings.h"
#include "packager/HeightTiles.h"
#include "packager/InventedIsland.h"
#include "packager/OurAirports.h"
#include "packager/RepeatedSources.h"
#include "packager/geoJson.h"
#include "packager/mirror.h"
#include "packager/openAir.h"
#include "terrain/terrainFolder.h"

namespace fs = std::filesystem;

namespace {

void require(bool success, const std::string& failure) {
    if (!success) throw std::runtime_error(failure);
}

/// In capitals, without a ".GZ" at its end, nor the ".1" that wget gives to a second download.
std::string getPlainName(const fs::path& file) {
    // "airports.csv.gz.1" becomes "AIRPORTS.CSV". Both parts are optional, so a plain name matches
    // just its empty end and stays as it is.
    static const std::regex endings("(\\.GZ)?(\\.[0-9]{1,2})?$");
    return std::regex_replace(convertStringToUpper(file.filename().string()), endings, "");
}

bool isKnownKind(const fs::path& file) {
    const auto kinds = {"CSV", "TXT", "AIR", "OPENAIR", "HGT", "GEOJSON"};
    return std::ranges::count(kinds, getExt(getPlainName(file))) > 0;
}

constexpr char knownKinds[] =
    ". Sources end in .csv, .txt, .air, .openair, .hgt or .geojson, each also with .gz. Unpack a .zip first";

// A file given by name must be a source, while a folder may hold other things, which are passed
// over. Subfolders aren't entered.
std::vector<fs::path> listFiles(const std::vector<std::string>& sources, std::ostream& report) {
    std::vector<fs::path> files;
    for (const std::string& source : sources) {
        // Where the files of this source begin. The check and the sort below look only at those,
        // so the sources keep the order in which they were given.
        const std::size_t known = files.size();
        if (!fs::is_directory(source)) {
            require(fs::exists(source), "There is no file " + source);
            require(isKnownKind(source), source + " is no source" + knownKinds);
            files.emplace_back(source);
            continue;
        }
        for (const fs::directory_entry& file : fs::directory_iterator(source)) {
            if (isHidden(file.path())) continue;
            if (file.is_directory())
                report << "Skipping " << file.path().string() << ": a folder. To read it, name it as well\n";
            else if (isKnownKind(file))
                files.push_back(file);
            else
                report << "Skipping " << file.path().string() << ": no source, or one to unpack first\n";
        }
        require(files.size() > known, "There is no source in " + source + knownKinds);
        // A directory is listed in no certain order; sorted, the same sources are read in the same
        // order each time.
        std::sort(files.begin() + known, files.end());
    }
    std::set<fs::path> seen;  // a file may be given beside its folder
    // The first mention stays. Canonical paths make "maps/../a.csv" and "a.csv" the same file. The
    // set is captured by reference, so that copies of the predicate share it.
    std::erase_if(files,
                  [&](const fs::path& file) { return !seen.insert(fs::weakly_canonical(file)).second; });
    return files;
}

/// A download may leave something else under the name of the file that was wanted.
void requireContent(const Source& source) {
    require(!source.bytes.empty(), source.path + " is empty. Download it again");
    require(!source.bytes.starts_with("PK\x03\x04"), source.path + " is a .zip file. Unpack it");
    constexpr std::size_t headSize = 256;
    // In capitals, to find the marks in either case. Only the head counts, so the same words
    // further down in real data do no harm.
    const std::string head = convertStringToUpper(source.bytes.substr(0, headSize));
    for (const char* mark : {"<!DOCTYPE", "<HTML", "<?XML"})
        require(head.find(mark) == head.npos, source.path + " is a web page. Download the file itself");
}

bool isHeightTile(const fs::path& file) { return getExt(getPlainName(file)) == "HGT"; }

/// What stays from one edition to the next. Names don't: some have a frequency in them.
std::string describeWithoutName(IniFile element) {
    // The element is a copy, so the caller's keeps its name.
    for (const char* key : {"name", "Name"}) element.set("", key, "");
    return element.toString();
}

/// Whether an earlier run has made the package of that name with this id.
bool isIdOf(const std::string& id, const Packaging& packaging) {
    // A data folder shows it by the chart file of that id, a mirror by its catalogue.
    if (!packaging.asMirror)
        return IniFile(packaging.folder + "/ChartData/" + id + ".sci").get("", "AreaName") == packaging.name;
    return std::ranges::any_of(readCatalogue(packaging.folder), [&](const Package& package) {
        return package.id == id && package.name == packaging.name;
    });
}

/// Letters, digits and '-', as the ids of packages are. A digest tells names apart that would otherwise have
/// the same, but not for a package that is older than this rule: it is to be updated.
std::string chooseId(const Packaging& packaging) {
    constexpr std::size_t longest = 30, digestLength = 8;
    const std::string& name = packaging.name;
    std::string id = name.substr(0, longest);
    // Goes byte by byte, as unsigned because isalnum() is undefined for negative values. A
    // character of several bytes is therefore judged in parts.
    std::ranges::replace_if(
        id, [](unsigned char letter) { return !std::isalnum(letter); }, '-');
    const bool isAscii = std::ranges::all_of(name, [](unsigned char letter) { return letter < 0x80; });
    // Short ASCII names such as "Land" need no digest. For the others, isIdOf() looks whether a
    // package already goes by the plain id.
    if ((isAscii && name.size() <= longest) || isIdOf(id, packaging)) return id;
    // 21 bytes of the name, a '-' and 8 digits of the digest make up the 30.
    return id.substr(0, longest - digestLength - 1) + "-" + sha256(name).substr(0, digestLength);
}

class Packager {
public:
    Packager(const Packaging& packaging, std::ostream& report)
        : packaging_(packaging),
          report_(report),
          id_(chooseId(packaging)),
          terrainFolder_(packaging.folder + (packaging.asMirror ? "/" + id_ + "-terrain/" : "/Terrain/")) {
        // Without a seed island_ stays empty, and both add() and run() pass it by.
        if (packaging.seed) island_.emplace(*packaging.seed);
    }

    void run() {
        std::vector<fs::path> files = listFiles(packaging_.sources, report_);
        // Tiles are written as they come, so what may be refused goes first.
        const auto tiles = std::ranges::stable_partition(files, std::not_fn(isHeightTile));
        // The range in tiles is the second part, the height tiles. The partition is stable, so
        // both parts keep the order of listFiles().
        for (const fs::path& file : std::span(files.begin(), tiles.begin())) read(file);
        // Asked before the first tile is read, so that sources refused here leave no tiles on the
        // disk.
        const std::string repeated = repeatedSources_.describe();
        require(repeated.empty(), repeated);
        for (const fs::path& file : tiles) read(file);
        // Airports, runways and frequencies may come in separate tables, so this waits for the
        // last of them. It uses sink_, since airports_.read() has been given repeatedSources_
        // itself.
        airports_.finish(sink_);
        heightTiles_.finish();
        // Comes after the airports, because add() fits the island to each element and its tiles
        // have to suit them all.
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
        // Heights are binary, and the conversion to UTF-8 below would spoil them.
        if (isHeightTile(file)) return writeHeightTile(*source, name);
        source->bytes = convertToUtf8(skipByteOrderMark(source->bytes));
        // Has to come before the readers, whose elements sourceSink_ adds to it.
        repeatedSources_.begin(source->path);
        if (kind == "CSV")
            require(airports_.read(*source, repeatedSources_),
                    source->path + " is no table of airports, runways, frequencies or radio aids");
        else if (kind == "GEOJSON")
            require(readGeoJson(*source, sourceSink_), "There are no features in " + source->path);
        else
            readAirspace(*source);
    }

    /// Any text may end in ".txt".
    void readAirspace(const Source& source) {
        // readOpenAir() returns nothing, so the count shows whether it found an airspace. None at
        // all is only reported, while a table or GeoJSON without content ends the run.
        const int before = chart_.getElementCount();
        readOpenAir(source, sourceSink_);
        if (chart_.getElementCount() == before) report_ << "There is no airspace in " << source.path << '\n';
    }

    void add(const IniFile& keys) {
        // The Type that a reader sets must be the descriptor of one of the factories.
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
        // "S01W070.HGT" is read as S, 1, W, 70 and gives the corner -1, -70. The name is in
        // capitals already, so small letters needn't be looked for.
        if (northOrSouth == 'S') south = -south;
        if (eastOrWest == 'W') west = -west;
        require(isNamed, source.path + " isn't named after its south-west corner, like N45E007.hgt");
        require(heightTiles_.read(west, south, source.bytes),
                source.path + " doesn't hold 1201 x 1201 or 3601 x 3601 heights");
    }

    void writeIsland() {
        // Made before the threads start, as writeTile() doesn't make it.
        fs::create_directories(terrainFolder_);
        std::vector<std::future<void>> tiles;
        for (const ChartPosition corner : island_->getTiles())
            tiles.push_back(std::async(std::launch::async, [this, corner] {
                // Each thread fills a grid of its own. None of them touches tileCount_, which is
                // raised after all are done and so needs no lock.
                const auto heights = std::make_unique<HeightGrid>();
                island_->fill(*heights, corner);
                writeTile(static_cast<int>(corner.longitude), static_cast<int>(corner.latitude), *heights);
            }));
        // Waits, and throws again what a thread has thrown. The other futures then wait in their
        // destructors, so no thread outlives the Packager.
        for (std::future<void>& tile : tiles) tile.get();
        tileCount_ += tiles.size();
    }

    void writeTile(int westDeg, int southDeg, const HeightGrid& heights) const {
        require(writeLeafTile(terrainFolder_, westDeg, southDeg, heights),
                "Can't write to " + terrainFolder_);
    }

    void finishDataFolder() const {
        const std::string charts = packaging_.folder + "/ChartData/";
        // The tiles lie there already. A run without tiles leaves the terrain folder alone, and
        // one without elements makes no ChartData.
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
        // The id must match the end of terrainFolder_, where the tiles have been written, since
        // the catalogue looks for the files in the subfolder of the id.
        if (tileCount_ > 0)
            packages.push_back({id_ + "-terrain", Package::Kind::Terrain, packaging_.name + " terrain", {}});
        // Comes last, because the catalogue holds the digests of files that must be complete by
        // then.
        require(writeCatalogue(packaging_.folder, packages),
                "Can't write the catalogue of " + packaging_.folder);
    }

    const Packaging& packaging_;
    std::ostream& report_;
    // Initialised in this order: the terrain folder of a mirror has the id in its name.
    const std::string id_, terrainFolder_;
    const ChartElementFactories& factories_ = getElementFactories();
    const ElementSink sink_ = [this](const IniFile& keys) { add(keys); };
    // For what is read from airspace and GeoJSON sources: notes the element for the search for
    // repeated sources, then adds it like sink_. Both hold this, so a Packager must stay where it
    // is.
    const ElementSink sourceSink_ = [this](const IniFile& keys) {
        repeatedSources_.add(describeWithoutName(keys));
        add(keys);
    };

    RepeatedSources repeatedSources_;
    OurAirports airports_;
    // Makes the folder only when a tile comes, so a run without tiles leaves none behind. A tile
    // counts once it is written.
    HeightTiles heightTiles_{[this](int westDeg, int southDeg, const HeightGrid& heights) {
        fs::create_directories(terrainFolder_);
        writeTile(westDeg, southDeg, heights);
        ++tileCount_;
    }};
    ChartPackageWriter chart_;
    std::optional<InventedIsland> island_;
    std::size_t tileCount_ = 0;
};

}  // namespace

void makePackages(const Packaging& packaging, std::ostream& report) { Packager(packaging, report).run(); }
