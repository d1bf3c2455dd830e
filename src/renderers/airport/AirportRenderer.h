/*
 * Declares the renderer that joins the airport parts: two styles for the symbol, a layer for
 * runways on the map, weather, runway models for the 3D view and the sketch for lists. The
 * renderer decides whether an airport shows and in which form, then hands it to the parts to draw.
 */
#pragma once

#include "renderers/airport/AirportDarkStyle.h"
#include "renderers/airport/AirportLightICAOStyle.h"
#include "renderers/airport/AirportSketcher.h"
#include "renderers/airport/RunwayLayer.h"
#include "renderers/airport/RunwayModel.h"
#include "renderers/airport/WeatherRenderer.h"
#include "renderers/base/ElementRenderer.h"

/// Airports and heliports: a symbol, or on a near map the runways themselves. The one that the current
/// procedure leads to is shown whatever the options, with its extended centre lines.
class AirportRenderer final : public ElementRenderer {
public:
    using IStyle = IAirportStyle;

    explicit AirportRenderer(Context& context);

    // Needs no renderer, as the caller says whether the airport is the target. Stricter than
    // isPotentiallyRenderable, because it also sees the runways.
    static bool shallDrawAirport(bool target, const Map2D& map, const AirportElement& airport);

    bool isPotentiallyRenderable(int id, Map2D& map, const ElementInfo& info) override;
    int getPriority(const IChartElement&) override { return 750; }
    void render2D(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) override;
    // Puts the identifier on a diagram drawn by render2D, so it has to come after it to stay
    // readable.
    void render2DText(const IChartElement& element, Map2D& map, int id, bool grid, bool selected) override;

    bool isMouseOver2D(Map2D& map, const IChartElement& element, int id, irr::core::vector2di point) override;
    int getSelectPriority(const IChartElement& element) override;

    bool isPotentiallyRenderable3D(int id, Map3D& map, const ElementInfo& info) override;
    void render3D(const IChartElement& element, Map3D& map, int id) override;

    void renderSketch(const IChartElement& element, const irr::core::recti& area) override;
    std::string getSelectionListLabel(const IChartElement& element, const units::UnitConverter&) override;
    std::vector<std::string> getSelectionListDetails(const IChartElement& element,
                                                     const units::UnitConverter&, bool withName) override;
    Titles getTitles(const IChartElement& element, const units::UnitConverter&) override;

private:
    const IStyle& getStyle() const;

    // These parts are built from the painter_ of the base class, which is constructed before them
    // and destroyed after them, so they can keep references to it.
    const AirportDarkStyle darkStyle_{painter_};
    const AirportLightICAOStyle lightStyle_{painter_};
    const AirportPainter pieces_{painter_};
    const AirportSketcher sketcher_{painter_};
    RunwayLayer runways_{painter_};
    WeatherRenderer weather_{painter_};
    RunwayModel model_{painter_};
};
