#include "charts/packages/SubChart.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <utility>

#include "charts/chartElementId.h"
#include "charts/packages/packageFiles.h"
#include "foundation/files/ByteReader.h"
#include "foundation/files/Logger.h"
#include "foundation/files/files.h"
#include "foundation/text/IniFile.h"

static std::string resolveLocation(std::string location, const std::string& chartDataFolder) {
    if (!location.empty() && !location.starts_with('/')) location = chartDataFolder + location;
    if (location.ends_with('/')) location.pop_back();
    return location;
}

SubChart::SubChart(const ChartElementFactories& factories, const IniFile& descriptor,
                   const std::string& chartDataFolder, int packageIndex)
    : factories_(factories),
      packageIndex_(packageIndex),
      version_(descriptor.getInt("", "ChartVersion")),
      vendorName_(descriptor.get("", "Vendor")),
      name_(descriptor.get("", "AreaName")),
      location_(resolveLocation(descriptor.get("", "Location"), chartDataFolder)) {
    std::printf("SubChart location: %s\n", location_.c_str());
    readOffsets();
    openElements();
}

std::string SubChart::getTriePath() const { return location_ + packageFiles::names; }
std::string SubChart::getAreaLeafesPath() const { return location_ + packageFiles::leaves; }
std::string SubChart::getAreaLeafesAccPath() const { return location_ + packageFiles::staticData; }

void SubChart::readOffsets() {
    const std::string path = location_ + packageFiles::offsets;
    const auto bytes = readFile(path, packageFiles::maxSize);
    isReadable_ = bytes.has_value();
    if (!bytes) return;
    ByteReader reader(*bytes);
    const auto version = reader.little<std::int32_t>();
    formatUpdateRequired_ = reader.ok() && version != packageFiles::offsetsVersion;
    if (formatUpdateRequired_) return;

    const auto count = reader.little<std::uint32_t>();
    if (!reader.ok() || count > reader.left() / sizeof(std::uint32_t)) return packageFiles::logDamage(path);
    offsets_.resize(count);
    for (std::uint32_t& offset : offsets_) offset = reader.little<std::uint32_t>();
    if (std::ranges::is_sorted(offsets_)) return;
    writeLog("Monotony in offsets broken! Bad data!\n");
    packageFiles::logDamage(path);
    offsets_.clear();
}

void SubChart::openElements() {
    const std::string path = location_ + packageFiles::elements;
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(path, error);
    if (!error) dataSize_ = size;
    elements_.rdbuf()->pubsetbuf(nullptr, 0);  // records are read here and there, so reading ahead is wasted
    elements_.open(path, std::ios::binary);
    isReadable_ = isReadable_ && elements_.is_open();
}

std::string SubChart::readRecord(std::size_t index) {
    const std::uint64_t start = offsets_[index];
    const std::uint64_t end = index + 1 < offsets_.size() ? offsets_[index + 1] : dataSize_;
    if (start > end || end > dataSize_) return {};
    std::string record(end - start, '\0');
    elements_.clear();
    elements_.seekg(static_cast<std::streamoff>(start));
    if (elements_.read(record.data(), std::ssize(record))) return record;
    isReadable_ = false;
    return {};
}

std::unique_ptr<IChartElement> SubChart::loadChartElement(int localIndex) {
    if (localIndex < 0 || localIndex >= getElementCount()) return nullptr;
    const std::string record = readRecord(localIndex);
    ByteReader reader(record);
    const auto type = reader.little<std::uint32_t>();
    if (reader.ok()) {
        if (type >= factories_.size() || !factories_[type]) return nullptr;
        std::unique_ptr<IChartElement> element = factories_[type]->Create();
        element->readFromBuffer(reader);
        if (reader.ok()) return element;
    }
    // Once, since a map asks again in every frame.
    if (!std::exchange(damageLogged_, true)) packageFiles::logDamage(location_ + packageFiles::elements);
    return nullptr;
}

int SubChart::OnIndexCorrect(int localIndex) const {
    return localIndex < 0 ? localIndex : makeChartElementId(packageIndex_, localIndex);
}
