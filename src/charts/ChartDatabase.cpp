#include "charts/ChartDatabase.h"

#include <cstdio>
#include <filesystem>

#include "charts/elementNames.h"
#include "charts/listFolder.h"
#include "charts/packages/packageFiles.h"
#include "foundation/files/Logger.h"
#include "foundation/geo/earth.h"

ChartDatabase::ChartDatabase(const ChartElementFactories& factories, Folders folders, int cacheSize,
                             ChartLoadingObserver observer)
    : factories_(factories),
      chartDataFolder_(std::move(folders.chartData)),
      observer_(std::move(observer)),
      customFiles_(std::move(folders.customElements)),
      cache_(cacheSize) {}

// Packages

void ChartDatabase::loadSCIs(const std::string& vendor) {
    currentPackages_ = {};
    packages_.clear();

    std::error_code error;
    std::printf("oldFolder: %s\nfolder: %s\n", std::filesystem::current_path(error).c_str(),
                chartDataFolder_.c_str());
    if (std::filesystem::directory_iterator(chartDataFolder_, error); error)
        std::printf("Folder change unsuccessful: %s\n", error.message().c_str());

    writeLog("building SubCharts\n");
    int position = 0;
    for (const std::string& path : listFolder(chartDataFolder_)) {
        std::printf("fname[%i]: %s\n", position++, path.c_str());
        if (path.ends_with(".sci")) openPackage(path);
    }

    if (packages_.empty()) return selectVendor(std::nullopt);
    selectVendor(packages_.contains(vendor) ? vendor : packages_.begin()->first);
}

void ChartDatabase::openPackage(const std::string& descriptorPath) {
    const IniFile descriptor(descriptorPath);
    std::vector<SubChart>& packages = packages_[descriptor.get("", "Vendor")];
    observer_.keepAlive();
    const int index = static_cast<int>(packages.size());
    if (index == maxPackagesPerVendor) return writeLog("Too many chart packages: " + descriptorPath + "\n");
    packages.emplace_back(factories_, descriptor, chartDataFolder_, index);
}

bool ChartDatabase::isFormatUpdateRequired() const {
    for (const auto& [vendor, packages] : packages_)
        for (const SubChart& package : packages)
            if (package.isFormatUpdateRequired()) return true;
    return false;
}

std::vector<std::string> ChartDatabase::getVendorNames() const {
    std::vector<std::string> names;
    for (const auto& [vendor, packages] : packages_) names.push_back(vendor);
    return names;
}

void ChartDatabase::selectVendor(std::optional<std::string> vendor) {
    currentVendor_ = std::move(vendor);
    const auto packages = currentVendor_ ? packages_.find(*currentVendor_) : packages_.end();
    currentPackages_ = packages == packages_.end() ? std::span<SubChart>() : packages->second;
    cache_.clear();

    writeLog("building AreaTree\n");
    tree_ = {};
    observer_.keepAlive();
    writeLog("building Trie\n");
    buildTrie();
    loadCustomElements();
    observer_.keepAlive();
    mergeAreaTree(currentPackages_, tree_, observer_);
}

void ChartDatabase::buildTrie() {
    names_ = {};
    for (const SubChart& package : currentPackages_)
        if (!names_.mergeLoad(package.getTriePath(), &package))
            packageFiles::logDamage(package.getTriePath());
}

int ChartDatabase::getStaticElementCount() const {
    int count = 0;
    for (const SubChart& package : currentPackages_) count += package.getElementCount();
    return count;
}

// Elements

IChartElement* ChartDatabase::getChartElement(int id) {
    if (const auto* cached = cache_.find(id); cached && *cached) return cached->get();
    if (id < -customCount_) return nullptr;
    std::unique_ptr<IChartElement> element = id < 0 ? loadCustomChartElement(id) : loadPackageElement(id);
    IChartElement* const loaded = element.get();
    if (loaded || id < 0) cache_.addElement(id, std::move(element));
    return loaded;
}

std::unique_ptr<IChartElement> ChartDatabase::loadPackageElement(int id) {
    if (getPackageIndex(id) >= std::ssize(currentPackages_)) return nullptr;
    return currentPackages_[getPackageIndex(id)].loadChartElement(getLocalIndex(id));
}

IChartElementFactory* ChartDatabase::getChartElementFactory(IChartElement::Type type) const {
    return type >= 0 && type < IChartElement::typeCount ? factories_[type] : nullptr;
}

void ChartDatabase::enter(const IChartElement& element, int id) {
    tree_.updateAreaTree(element, id);
    insertInTrie(names_, element, id);
}

void ChartDatabase::withdraw(int id) {
    tree_.deleteElementFromAreaTree(id);
    names_.removeElement(id);
}

// The user's own elements

IChartElementFactory* ChartDatabase::findFactory(const IniFile& ini) const {
    for (IChartElementFactory* factory : factories_)
        if (factory && factory->getStringDescriptor() == ini.get("", "Type")) return factory;
    return nullptr;
}

std::unique_ptr<IChartElement> ChartDatabase::createChartElementFromIni(const IniFile& ini) const {
    const IChartElementFactory* const factory = findFactory(ini);
    if (!factory) return nullptr;
    std::unique_ptr<IChartElement> element = factory->Create();
    element->setFromIni(ini);
    for (int i = 0; i < element->getAreaDefiningPointCount(); ++i)
        if (!isOnEarth(element->getAreaDefiningPoint(i))) return nullptr;
    return element;
}

std::unique_ptr<IChartElement> ChartDatabase::loadCustomChartElement(int id) const {
    return createChartElementFromIni(customFiles_.read(id));
}

void ChartDatabase::loadCustomElements() {
    customCount_ = 0;
    while (findFactory(customFiles_.read(getNextCustomId()))) {
        const int id = -++customCount_;
        if (const IChartElement* const element = getChartElement(id)) enter(*element, id);
    }
}

int ChartDatabase::addCustomChartElement(std::unique_ptr<IChartElement> element) {
    const IChartElementFactory* factory = element ? getChartElementFactory(element->getType()) : nullptr;
    if (!factory) return 0;
    IniFile ini;
    element->writeToIni(ini);
    ini.set("", "Type", factory->getStringDescriptor());  // not all kinds write it

    const int id = getNextCustomId();
    if (!customFiles_.add(id, ini)) return 0;
    ++customCount_;
    tree_.updateAreaTree(*element, id);
    cache_.addElement(id, std::move(element));
    return id;
}

bool ChartDatabase::setCustomChartElementFromIni(const IniFile& ini, int id) {
    const bool isNew = id == getNextCustomId();
    if (!isNew && !isCustomElement(id)) return false;
    const std::unique_ptr<IChartElement> element = createChartElementFromIni(ini);
    if (!element && findFactory(ini)) return false;
    if (!(isNew ? customFiles_.add(id, ini) : customFiles_.replace(id, ini))) return false;
    if (!element) return true;
    if (isNew) {
        ++customCount_;
    } else {
        cache_.clear();
        withdraw(id);
    }
    enter(*element, id);
    return true;
}

bool ChartDatabase::deleteCustomChartElement(int id) {
    const int lastId = -customCount_;
    if (!isCustomElement(id) || !customFiles_.remove(id, lastId)) return false;
    --customCount_;
    cache_.clear();
    withdraw(id);
    if (id == lastId) return true;
    withdraw(lastId);
    if (const auto moved = loadCustomChartElement(id)) enter(*moved, id);
    return true;
}
