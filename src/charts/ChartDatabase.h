#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "charts/CustomElementFiles.h"
#include "charts/IChartElementSource.h"
#include "charts/Trie.h"
#include "charts/areas/AreaTree.h"
#include "charts/elementNames.h"
#include "charts/packages/SubChart.h"
#include "charts/packages/staticAreaData.h"
#include "foundation/LRUCache.h"

/// The elements of the chart: those in the current vendor's packages and the user's own, by id, by place and
/// by name. Needs no window. Operations that IChart has too are described there.
class ChartDatabase final : public IChartElementSource {
public:
    /// Both end with '/'.
    struct Folders {
        std::string chartData;
        std::string customElements;
    };

    /// Empty until a vendor is selected.
    ChartDatabase(const ChartElementFactories& factories, Folders folders, int cacheSize,
                  ChartLoadingObserver observer = {});

    // Packages

    /// Opens the packages of all vendors and selects that one; the first by name when it has none.
    void loadSCIs(const std::string& vendor);
    /// Whether a package is of a format that can't be read.
    bool isFormatUpdateRequired() const;
    /// Those who have packages, ascending.
    std::vector<std::string> getVendorNames() const;

    /// Builds area tree and name index anew, of this vendor's packages, if any, and the user's elements.
    void selectVendor(std::optional<std::string> vendor);
    const std::optional<std::string>& getCurrentVendor() const { return currentVendor_; }
    int getStaticElementCount() const;

    // Elements

    IChartElement* getChartElement(int id) override;
    const IArea* getArea(int index) override { return tree_.getArea(index); }
    std::vector<int> getMatchingChartElements(const std::string& text, int limit) const {
        return findInTrie(names_, text, limit);
    }
    std::vector<int> findNearest(std::vector<int> ids, ChartPosition from, std::size_t count) const {
        return tree_.findNearest(std::move(ids), from, count);
    }
    IChartElementFactory* getChartElementFactory(IChartElement::Type type) const;

    // The user's own elements

    int getCustomElementCount() const { return customCount_; }
    bool isCustomElement(int id) const { return id < 0 && id >= -customCount_; }
    int getNextCustomId() const { return -(customCount_ + 1); }
    IniFile getCustomElementIni(int id) const { return customFiles_.read(id); }
    /// Null when no factory knows its "Type".
    IChartElementFactory* findFactory(const IniFile& ini) const;
    /// Null when no factory knows its type, or when it isn't on earth.
    std::unique_ptr<IChartElement> createChartElementFromIni(const IniFile& ini) const;

    [[nodiscard]] int addCustomChartElement(std::unique_ptr<IChartElement> element);
    [[nodiscard]] bool setCustomChartElementFromIni(const IniFile& ini, int id);
    [[nodiscard]] bool deleteCustomChartElement(int id);

    // The element cache

    using Cache = LRUCache<int, std::unique_ptr<IChartElement>>;
    Cache& getCache() { return cache_; }
    const Cache& getCache() const { return cache_; }

private:
    void openPackage(const std::string& descriptorPath);
    void buildTrie();
    void loadCustomElements();
    std::unique_ptr<IChartElement> loadCustomChartElement(int id) const;
    std::unique_ptr<IChartElement> loadPackageElement(int id);

    /// Makes an element findable by place and by name.
    void enter(const IChartElement& element, int id);
    void withdraw(int id);

    const ChartElementFactories factories_;
    const std::string chartDataFolder_;
    const ChartLoadingObserver observer_;

    std::map<std::string, std::vector<SubChart>> packages_;  // by vendor
    std::optional<std::string> currentVendor_;
    std::span<SubChart> currentPackages_;

    const CustomElementFiles customFiles_;
    int customCount_ = 0;

    AreaTree tree_;
    Trie names_;
    Cache cache_;
};
