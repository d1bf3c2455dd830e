#include "charts/ExtendedChart.h"

#include <algorithm>
#include <set>

#include "charts/backgrounds/dirtyCheck.h"
#include "foundation/files/Logger.h"
#include "foundation/text/LanguageManager.h"
#include "foundation/text/utf8.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/IProgressCallback.h"

using namespace irr;

namespace {

constexpr int backgroundCacheCount = 5;
constexpr int tilesPerBackground = 4;
constexpr wchar_t saveError[] = L"Error: The element couldn't be saved.";

std::size_t scale(std::size_t count, double factor) {
    return static_cast<std::size_t>(static_cast<double>(count) * factor);
}

std::size_t getCacheFloor(int capacity) { return scale(capacity, 0.4); }

template <class Cache>
void clearAndShrink(Cache& cache, std::size_t floor) {
    cache.clear();
    cache.setCapacity(std::max(scale(cache.getCapacity(), 0.9), floor));
}

}  // namespace

ExtendedChart::ExtendedChart(Context& context, bool dirtyCheck, IProgressCallback* progress,
                             int elementCacheSize, int textureCacheSize, std::function<void()> forgetIds)
    : context_(context),
      forgetIds_(std::move(forgetIds)),
      imagesFolder_(context.getPath("Images/")),
      database_(context.getChartElementFactories(),
                {context.getPath("ChartData/"), context.getPath("customElements/")}, elementCacheSize,
                {.keepAlive = [&context] { context.device->run(); },
                 .showProgress = std::bind_front(&ExtendedChart::showStaticDataProgress, this)}),
      mipMapDirtyChecked_(!dirtyCheck),
      tileTextures_(*context.imageLoader, tilesPerBackground * textureCacheSize),
      elementsToKeep_(getCacheFloor(elementCacheSize)),
      texturesToKeep_(getCacheFloor(textureCacheSize)) {
    for (int i = 0; i < backgroundCacheCount; ++i)
        backgroundTextures_.emplace_back(*context.imageLoader, textureCacheSize);
    loadData(progress);
}

TerrainManager* ExtendedChart::getTerrainManager() const { return context_.terrainManager; }

void ExtendedChart::showError(const std::wstring& text) const { showMessageBox(*context_.device, text); }

// Loading

void ExtendedChart::loadData(IProgressCallback* progress) {
    const auto nextStep = [progress] {
        if (progress) progress->nextStep();
    };
    const std::string settingsPath = context_.getPath("data/data.ini");
    context_.assertExistance(settingsPath);
    const std::string vendor = IniFile(settingsPath).get("", "Vendor");

    loadSCIs(vendor);
    nextStep();
    writeLog("loadBackgrounds\n");
    loadBackgrounds(vendor);
    nextStep();
    writeLog("secureVendorPointer\n");
    secureVendorPointer(vendor);
    writeLog("dirtyCheckAndSync\n");
    dirtyCheckAndSync(false);
    nextStep();
}

void ExtendedChart::loadSCIs(const std::string& vendor) {
    writeLog("loadSCIs\n");
    database_.loadSCIs(vendor);
    progressDialog_.reset();
    if (database_.isFormatUpdateRequired()) showError(L"Error: Chart data and/or Aurilon Update required.\n");
}

void ExtendedChart::selectVendor(const std::string& vendor) {
    database_.selectVendor(vendor);
    progressDialog_.reset();
}

void ExtendedChart::showStaticDataProgress(const SubChart& package, double progress) {
    static const ConstantLanguagePhrases defaultPhrases{
        {L"ExtendedChart::PREPARING",
         L"Calculating vector chart accelerating data structures for:\n\n%s\n\n"
         L"This will take a few minutes.\nFor best speed: Do not exit Aurilon."}};
    const std::wstring text =
        translate(L"ExtendedChart::PREPARING", defaultPhrases, {convertUtf8ToWString(package.getName())});
    if (!progressDialog_) progressDialog_.emplace(context_).setGUIVisible(false);
    progressDialog_->renderAll(text.c_str(), progress, false);
}

void ExtendedChart::reloadPackages() {
    const std::string vendor = database_.getCurrentVendor().value_or(backgroundVendor_);
    forgetIds_();
    loadSCIs(vendor);
    listVendors();
    secureVendorPointer(vendor);
}

// The user's own elements

int ExtendedChart::addCustomChartElement(std::unique_ptr<IChartElement> element) {
    if (!element) return 0;
    const int id = database_.addCustomChartElement(std::move(element));
    if (id == 0) showError(saveError);
    return id;
}

int ExtendedChart::addCustomChartElementFromIni(const IniFile& ini) {
    const int id = database_.getNextCustomId();
    return setCustomChartElementFromIni(ini, id) ? id : 0;
}

bool ExtendedChart::setCustomChartElementFromIni(const IniFile& ini, int id) {
    if (!database_.isCustomElement(id) && id != database_.getNextCustomId()) return false;
    const bool saved = database_.setCustomChartElementFromIni(ini, id);
    if (!saved) showError(saveError);
    return saved;
}

bool ExtendedChart::deleteCustomChartElement(int id) {
    if (!database_.isCustomElement(id)) return false;
    const bool deleted = database_.deleteCustomChartElement(id);
    if (!deleted) showError(L"Error: The element couldn't be deleted.");
    return deleted;
}

// Vendors

void ExtendedChart::listVendors() {
    std::set<std::string> names;
    for (const std::string& vendor : database_.getVendorNames()) names.insert(vendor);
    for (const auto& [vendor, group] : backgrounds_.getGroups()) names.insert(vendor);
    vendorNames_.assign(names.begin(), names.end());
}

void ExtendedChart::secureVendorPointer(const std::string& vendor) {
    if (backgrounds_.getGroups().contains(vendor) && database_.getCurrentVendor() != vendor)
        selectVendor(vendor);
}

std::string ExtendedChart::getVendorName(int index) const {
    return index >= 0 && index < getVendorCount() ? vendorNames_[index] : "";
}

int ExtendedChart::getCurrentVendor() const {
    const auto place = std::ranges::find(vendorNames_, getCurrentVendorName());
    return place == vendorNames_.end() ? -1 : static_cast<int>(place - vendorNames_.begin());
}

void ExtendedChart::setCurrentVendor(int index) {
    if (index < 0 || index >= getVendorCount() || index == getCurrentVendor()) return;
    backgroundVendor_ = vendorNames_[index];
    forgetIds_();
    deleteCache();
    selectVendor(vendorNames_[index]);
}

// Pictures

video::ITexture* ExtendedChart::getTexture(IArea::BgType type, int area) {
    if (type < 0 || type >= backgroundCacheCount) return nullptr;
    return backgroundTextures_[type].get(
        area, [&] { return backgrounds_.getBackgroundTexturePath(backgroundVendor_, type, area); });
}

video::ITexture* ExtendedChart::getTileTexture(const OSMTileIndex& tile) {
    return tileTextures_.get(tile, [&] {
        return imagesFolder_ + "tiles/" + std::to_string(tile.zoom) + "/" + std::to_string(tile.x) + "/" +
               std::to_string(tile.y) + ".png";
    });
}

void ExtendedChart::deleteBackgrounds() {
    for (TextureCache<int>& textures : backgroundTextures_) textures.clear();
    backgrounds_.clear();
}

void ExtendedChart::loadBackgrounds(const std::string& vendor) {
    backgroundVendor_ = vendor;
    deleteBackgrounds();
    for (const std::string& folder : {imagesFolder_, context_.getPath("Logs/")}) {
        backgrounds_.load(folder);
        context_.device->run();
    }
    listVendors();
}

void ExtendedChart::dirtyCheckAndSync(bool force) {
    writeLog(mipMapDirtyChecked_ ? "mipMapDirtyChecked: 1\n" : "mipMapDirtyChecked: 0\n");
    if (mipMapDirtyChecked_ && !force) return;
    mipMapDirtyChecked_ = true;
    if (syncDirtyBackgrounds(context_, backgrounds_)) loadBackgrounds(backgroundVendor_);
}

// Caches

void ExtendedChart::deleteCache() {
    database_.getCache().clear();
    for (TextureCache<int>& textures : backgroundTextures_) textures.clear();
}

void ExtendedChart::OnMustFreeMemory() {
    showState(*context_.device, L"Please wait: Device has low memory. Clearing caches...");
    clearAndShrink(database_.getCache(), elementsToKeep_);
    for (TextureCache<int>& textures : backgroundTextures_) clearAndShrink(textures, texturesToKeep_);
}

int ExtendedChart::getElementCacheMissCount() const {
    return static_cast<int>(database_.getCache().getMissCount());
}
