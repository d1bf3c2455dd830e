#pragma once

#include <string>
#include <vector>

#include "charts/ElementInfo.h"
#include "foundation/irrlicht.h"

class IChartElement;
class Map2D;
class Map3D;
namespace units {
class UnitConverter;
}

/// How one kind of chart element looks on the maps and in lists, and what it is called there. There is one
/// for each IChartElement::Type, which all maps share; it keeps no element. Main thread only.
///
/// With `grid` the 2D map draws into a tile of its own: pass the flag on to its projection. `selected` asks
/// for a highlight and no labels. Altitudes are metres.
class IChartElementRenderer {
public:
    /// As Context::getStyle2D() tells it.
    enum Style2D { Dark = 0, Light = 1, LightOverTiles = 2 };
    static constexpr int styleCount = 3;

    virtual ~IChartElementRenderer() = default;

    // A pass of the 2D map, in this order. It may take several frames.

    /// Once before all tiles.
    virtual void OnPreRTTRender2D() {}
    /// Before each tile.
    virtual void OnPreRender2D() {}
    /// False spares the loading of the element.
    virtual bool isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) = 0;
    /// Higher ones are drawn later.
    virtual int getPriority(const IChartElement&) { return 0; }
    virtual void render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) = 0;
    /// After the last element of a priority, of whatever kind.
    virtual void OnPostPriority2D(Map2D&, int /*priority*/) {}
    /// Over all symbols, when the map is near enough and shows descriptions.
    virtual void render2DText(const IChartElement&, Map2D&, int /*id*/, bool /*grid*/, bool /*selected*/) {}
    virtual void OnPostRender2D() {}

    /// For symbols that are drawn on the panel once more: what makes them stand out from the chart. All edges
    /// come before the first symbol, so as to cover none.
    virtual void renderEdge2D(const IChartElement&, Map2D&) {}

    // Whether tiles drawn at one altitude would look different at another: before loading, and after it.

    virtual bool may2DMapPotentiallyChange(Map2D&, const ElementInfo&, double /*tilesAltitude*/,
                                           double /*currentAltitude*/) {
        return false;
    }
    virtual bool will2DMapChange(Map2D&, const IChartElement&, double /*tilesAltitude*/,
                                 double /*currentAltitude*/) {
        return false;
    }

    // Taps

    /// The point is in pixels of the map's panel, north up.
    virtual bool isMouseOver2D(Map2D& map, const IChartElement& element, int id,
                               irr::core::vector2di point) = 0;
    /// Higher ones are listed first.
    virtual int getSelectPriority(const IChartElement&) { return 0; }

    // The 3D view

    virtual bool isPotentiallyRenderable3D(int id, Map3D& map, const ElementInfo& info) = 0;
    virtual void render3D(const IChartElement& element, Map3D& map, int id) = 0;

    // Lists

    /// Fitted into a rectangle of the window.
    virtual void renderSketch(const IChartElement&, const irr::core::recti&) {}

    /// The first line of an entry under the map's cross, and the further ones, in UTF-8.
    virtual std::string getSelectionListLabel(const IChartElement& element,
                                              const units::UnitConverter& converter);
    virtual std::vector<std::string> getSelectionListDetails(const IChartElement&,
                                                             const units::UnitConverter&,
                                                             bool /*includeName*/) {
        return {};
    }

    struct Titles {
        std::wstring title;
        std::wstring subtitle;
    };
    virtual Titles getTitles(const IChartElement& element, const units::UnitConverter& converter);
};
