#pragma once

#include <cstdint>
#include <fstream>
#include <memory>
#include <string>
#include <vector>

#include "charts/IChartElementFactory.h"
#include "charts/IIndexCorrectionCallback.h"

/// An installed chart package. It keeps its file of elements open and reads one at a time. A package that is
/// damaged or of another format has no elements.
class SubChart final : public IIndexCorrectionCallback {
public:
    /// The descriptor is the package's ".sci" file. The folder ends with '/'. `packageIndex` is the package's
    /// place among those of its vendor.
    SubChart(const ChartElementFactories& factories, const IniFile& descriptor,
             const std::string& chartDataFolder, int packageIndex);

    const std::string& getVendorName() const { return vendorName_; }
    const std::string& getName() const { return name_; }
    int getVersion() const { return version_; }
    bool isFormatUpdateRequired() const { return formatUpdateRequired_; }
    /// False once one of its files couldn't be read, which may be better at the next start.
    bool isReadable() const { return isReadable_ && !formatUpdateRequired_; }

    /// The package's folder, without '/' at its end.
    const std::string& getLocation() const { return location_; }
    std::string getTriePath() const;
    std::string getAreaLeafesPath() const;
    std::string getAreaLeafesAccPath() const;

    int getElementCount() const { return static_cast<int>(offsets_.size()); }
    /// Null when there is no such element, or its record is damaged or of an unknown type.
    std::unique_ptr<IChartElement> loadChartElement(int localIndex);

    /// Negative numbers stay as they are.
    int OnIndexCorrect(int localIndex) const override;

private:
    void readOffsets();
    void openElements();
    /// Empty when it can't be read.
    std::string readRecord(std::size_t index);

    const ChartElementFactories factories_;
    const int packageIndex_;
    const int version_;
    const std::string vendorName_;
    const std::string name_;
    const std::string location_;
    bool formatUpdateRequired_ = false;
    bool isReadable_ = true;

    std::vector<std::uint32_t> offsets_;
    std::ifstream elements_;
    std::uint64_t dataSize_ = 0;
    bool damageLogged_ = false;
};
