#pragma once

#include <memory>
#include <string>
#include <vector>

#include "charts/IChartElement.h"
#include "charts/IChartElementSource.h"

class IChartElementFactory;
class IniFile;
struct OSMTileIndex;
class TerrainManager;
namespace irr::video {
class ITexture;
}

/// The chart database: the packages of one vendor, the user's own elements, and raster pictures for the map.
/// Whoever changes it calls IScreen::OnChartChanged() afterwards. Main thread only.
class IChart : public IChartElementSource {
public:
    virtual std::string getName() const = 0;
    /// Null while there is none.
    virtual TerrainManager* getTerrainManager() const = 0;

    /// Null for a number that is no type.
    virtual IChartElementFactory* getChartElementFactory(IChartElement::Type type) const = 0;
    /// Of the current vendor's packages.
    virtual int getStaticElementCount() const = 0;

    /// Ids of the elements with a name that begins with the text, in any letter case; one for each
    /// such name. When these are more than `limit`: of those whose name equals it, however many they are.
    virtual std::vector<int> getMatchingChartElements(const std::string& text, int limit) const = 0;
    /// Of many elements the `count` nearest, and some more that may be as near, by ascending id. Reads none
    /// of them from the disk.
    virtual std::vector<int> findNearest(std::vector<int> ids, ChartPosition from,
                                         std::size_t count) const = 0;

    // The user's own elements have the ids -1 to -count. What can't be saved changes nothing; the user is
    // told.

    virtual int getCustomElementCount() const = 0;
    /// What the element's file holds.
    virtual IniFile getCustomElementIni(int id) const = 0;
    /// The new id, or 0. Such an element is found by name only after the next loading.
    virtual int addCustomChartElement(std::unique_ptr<IChartElement> element) = 0;
    /// The new id, or 0.
    virtual int addCustomChartElementFromIni(const IniFile& ini) = 0;
    /// Replaces an element, or adds one under the next id.
    virtual bool setCustomChartElementFromIni(const IniFile& ini, int id) = 0;
    /// The last element takes over the id.
    virtual bool deleteCustomChartElement(int id) = 0;
    virtual bool doesAreaTreeContainCustomElements() const = 0;

    // Pictures are null until they have been loaded in the background, and when there is none. They are good
    // for this frame.

    virtual irr::video::ITexture* getTexture(IArea::BgType type, int area) = 0;
    /// Whether there is such a picture, loaded or not.
    virtual bool hasTexture(IArea::BgType type, int area) const = 0;
    virtual irr::video::ITexture* getTileTexture(const OSMTileIndex& tile) = 0;

    // Vendors, in the order of their names

    virtual int getVendorCount() const = 0;
    virtual std::string getVendorName(int index) const = 0;
    /// -1 and "n/A" when there is none.
    virtual int getCurrentVendor() const = 0;
    virtual std::string getCurrentVendorName() const = 0;
    /// Ends the ids of package elements, and so deletes the flight plan. The choice isn't saved.
    virtual void setCurrentVendor(int index) = 0;

    // After data have been installed or removed

    /// Opens the packages anew. Ends the ids of package elements, as setCurrentVendor() does.
    virtual void reloadPackages() = 0;
    virtual void deleteBackgrounds() = 0;
    virtual void loadBackgrounds(const std::string& vendor) = 0;
    /// Computes the coarser levels of raster charts that are marked as changed, behind a progress screen.
    /// Without `force` that is looked into only once.
    virtual void dirtyCheckAndSync(bool force) = 0;

    // Caches

    /// Forgets all elements and raster charts.
    virtual void deleteCache() = 0;
    /// Also makes the caches smaller.
    virtual void OnMustFreeMemory() = 0;
    virtual int getElementCacheMissCount() const = 0;
};
