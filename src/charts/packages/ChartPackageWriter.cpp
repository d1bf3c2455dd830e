#include "charts/packages/ChartPackageWriter.h"

#include <filesystem>

#include "charts/IChartElement.h"
#include "charts/chartElementId.h"
#include "charts/elementNames.h"
#include "charts/packages/packageFiles.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"

bool ChartPackageWriter::add(const IChartElement& element) {
    const int index = getElementCount();
    const std::size_t offset = records_.getBytes().size();
    if (index == maxElementsPerPackage || offset > UINT32_MAX) return false;
    offsets_.push_back(static_cast<std::uint32_t>(offset));
    element.write(records_);
    insertInTrie(names_, element, index);
    for (const int leaf : tree_.findLeavesOf(element)) leaves_[leaf].push_back(index);
    return true;
}

bool ChartPackageWriter::writeFolder(const std::string& folder) const {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    if (!error) std::filesystem::remove(folder + packageFiles::staticData, error);
    return !error && replaceFile(folder + packageFiles::elements, records_.getBytes()) &&
           replaceFile(folder + packageFiles::offsets, encodeOffsets()) &&
           replaceFile(folder + packageFiles::names, encodeNames()) &&
           replaceFile(folder + packageFiles::leaves, encodeLeaves());
}

bool ChartPackageWriter::install(const std::string& chartDataFolder, const std::string& name,
                                 const Descriptor& descriptor) const {
    IniFile ini;
    ini.set("", "Vendor", descriptor.vendor);
    ini.set("", "AreaName", descriptor.areaName);
    ini.set("", "ChartVersion", convertToString(descriptor.version));
    ini.set("", "Location", name + "/");
    const std::string folder = appendMissingPathDelimeter(chartDataFolder) + name;
    return writeFolder(folder) && ini.save(folder + ".sci");
}

std::string ChartPackageWriter::encodeOffsets() const {
    ByteWriter out;
    out.little<std::int32_t>(packageFiles::offsetsVersion);
    out.little<std::uint32_t>(getElementCount());
    for (const std::uint32_t offset : offsets_) out.little<std::uint32_t>(offset);
    return std::move(out).getBytes();
}

std::string ChartPackageWriter::encodeNames() const {
    ByteWriter out;
    names_.save(out);
    return std::move(out).getBytes();
}

std::string ChartPackageWriter::encodeLeaves() const {
    ByteWriter out;
    out.little<std::uint8_t>(packageFiles::leavesVersion);
    for (const auto& [leaf, indices] : leaves_) {
        out.little<std::int32_t>(leaf);
        out.little<std::int32_t>(static_cast<std::int32_t>(indices.size()));
        for (const int index : indices) out.little<std::int32_t>(index);
    }
    return std::move(out).getBytes();
}
