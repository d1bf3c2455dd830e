#pragma once

#include <functional>

#include "charts/ChartDatabase.h"
#include "charts/IChart.h"
#include "charts/backgrounds/BackgroundLibrary.h"
#include "charts/backgrounds/TextureCache.h"
#include "foundation/geo/OSMTileIndex.h"
#include "shell/ProgressDialog.h"

class IProgressCallback;

/// The program's one chart. It joins the ChartDatabase with the raster charts and map tiles, and speaks to
/// the user for them.
class ExtendedChart final : public IChart {
public:
    /// Loads the vendor that "data/data.ini" names. Without `dirtyCheck` only a forced dirtyCheckAndSync()
    /// does anything. The texture cache's size counts for each type of raster chart; map tiles get four times
    /// as much. `forgetIds` is called before the ids of package elements change their meaning.
    ExtendedChart(Context& context, bool dirtyCheck, IProgressCallback* progress, int elementCacheSize,
                  int textureCacheSize, std::function<void()> forgetIds);

    IChartElement* getChartElement(int id) override { return database_.getChartElement(id); }
    const IArea* getArea(int index) override { return database_.getArea(index); }

    std::string getName() const override { return "Extended Chart"; }
    TerrainManager* getTerrainManager() const override;
    IChartElementFactory* getChartElementFactory(IChartElement::Type type) const override {
        return database_.getChartElementFactory(type);
    }
    int getStaticElementCount() const override { return database_.getStaticElementCount(); }
    std::vector<int> getMatchingChartElements(const std::string& text, int limit) const override {
        return database_.getMatchingChartElements(text, limit);
    }
    std::vector<int> findNearest(std::vector<int> ids, ChartPosition from, std::size_t count) const override {
        return database_.findNearest(std::move(ids), from, count);
    }

    int getCustomElementCount() const override { return database_.getCustomElementCount(); }
    IniFile getCustomElementIni(int id) const override { return database_.getCustomElementIni(id); }
    int addCustomChartElement(std::unique_ptr<IChartElement> element) override;
    int addCustomChartElementFromIni(const IniFile& ini) override;
    bool setCustomChartElementFromIni(const IniFile& ini, int id) override;
    bool deleteCustomChartElement(int id) override;
    bool doesAreaTreeContainCustomElements() const override { return true; }

    irr::video::ITexture* getTexture(IArea::BgType type, int area) override;
    bool hasTexture(IArea::BgType type, int area) const override {
        return !backgrounds_.getBackgroundTexturePath(backgroundVendor_, type, area).empty();
    }
    irr::video::ITexture* getTileTexture(const OSMTileIndex& tile) override;

    int getVendorCount() const override { return static_cast<int>(vendorNames_.size()); }
    std::string getVendorName(int index) const override;
    int getCurrentVendor() const override;
    std::string getCurrentVendorName() const override { return database_.getCurrentVendor().value_or("n/A"); }
    void setCurrentVendor(int index) override;

    void reloadPackages() override;
    void deleteBackgrounds() override;
    void loadBackgrounds(const std::string& vendor) override;
    void dirtyCheckAndSync(bool force) override;

    void deleteCache() override;
    void OnMustFreeMemory() override;
    int getElementCacheMissCount() const override;

private:
    void loadData(IProgressCallback* progress);
    void loadSCIs(const std::string& vendor);
    void selectVendor(const std::string& vendor);
    /// Lists the vendors of packages and of raster charts as one.
    void listVendors();
    /// Selects that vendor also when it has nothing but raster charts.
    void secureVendorPointer(const std::string& vendor);
    void showStaticDataProgress(const SubChart& package, double progress);
    void showError(const std::wstring& text) const;

    Context& context_;
    const std::function<void()> forgetIds_;
    const std::string imagesFolder_;
    std::optional<ProgressDialog> progressDialog_;  // while static area data are computed

    ChartDatabase database_;
    std::vector<std::string> vendorNames_;

    BackgroundLibrary backgrounds_;
    std::string backgroundVendor_;  // whose pictures come first
    bool mipMapDirtyChecked_;
    std::vector<TextureCache<int>> backgroundTextures_;  // by IArea::BgType
    TextureCache<OSMTileIndex> tileTextures_;

    // The least that OnMustFreeMemory() leaves of the caches' capacities
    const std::size_t elementsToKeep_;
    const std::size_t texturesToKeep_;
};
