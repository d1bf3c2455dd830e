#pragma once

#include <memory>
#include <optional>

#include "map2d/MapOptions.h"
#include "map2d/labels/RGDContent.h"
#include "map2d/view/MapView.h"
#include "panels/IPanel.h"

class Context;
struct MapParts;

/// The moving map. To the panel manager it is a panel, to the renderers of chart elements what they draw on;
/// the work is done by its MapParts. Main thread only.
///
/// The chart is drawn north up into a grid of tiles, which later frames only shift, stretch and turn. Where
/// an operation takes `grid`, true means the pixels of the tile being drawn, false those of the panel.
class Map2D final : public IPanel {
public:
    using RGDContent = ::RGDContent;
    using IRGDCallback = ::IRGDCallback;

    static constexpr char name[] = "2D-Map";

    Map2D(Context& context, const MapSetup& setup);
    ~Map2D() override;

    // As a panel

    std::string getName() const override { return name; }
    bool hasRoomForMessages() const override { return true; }
    void render(const irr::core::recti& area) override;
    bool renderOnTop(int pass, const irr::core::recti& area) override;
    bool processEvent(const irr::SEvent& event) override;
    /// "gotoPos" with "longitude" and "latitude" shows that place, unless the map is track up.
    void processPanelEvent(const std::string& event, const EventParameters& parameters) override;

    void OnPageChange() override;
    void OnHideGUI() override;
    void OnFingerLost() override;
    void OnChartChanged() override;
    void OnChartStyleChanged() override;
    void OnProcedureChanged() override { renewPicture(); }
    void OnFISDataChanged(bool newReport) override;
    void OnTerrainImageResult(const ChartPosition& northWest, const ChartPosition& southEast,
                              irr::video::IImage* image, bool undefined, float lowest, float average,
                              float highest) override;
    void applyCurrentConfiguration(IniFile& ini, const std::string& section) override;
    void applyOptimizedSettings(OptimizedSettings settings) override;
    std::any getChoices() const override;
    void setChoices(const std::any& choices) override;

    // What is shown

    const MapOptions& getOptions() const;
    const MapView& getView() const;
    /// See MapView.
    double currentDegAreaOverScreenArea() const { return getView().currentDegAreaOverScreenArea(); }
    double getTopTrack() const { return getView().getTopTrack(); }
    /// The aircraft's.
    ChartPosition getPosition() const { return getView().position; }
    /// The aircraft's, in metres; 0 when it is unknown, as if it were low. When the position is lost as well,
    /// map and altitude stay where they were.
    double getAltitude() const;
    /// The one that the chart is drawn for: the same, but for a climb or descent of up to 250 ft since, and
    /// the last one while it is unknown. What is shown by it is also found by a finger.
    double getChartAltitude() const;
    /// In pixels: what symbols and the reach of a tap are measured by.
    int getSymbolSize() const;

    // Positions and pixels

    /// Also tells the size of what is drawn on.
    const Projection& getProjection(bool grid) const;
    irr::core::vector2df calcScreenCoordinatesf32(ChartPosition position, bool grid) const;
    irr::core::vector2di calcScreenCoordinates(ChartPosition position, bool grid) const;
    ChartPosition calcChartPositionFromScreenCoordinates(irr::core::vector2df point, bool grid) const;
    /// See Projection::projectTowards().
    irr::core::vector2df calcClosestVisibleScreenCoordinates(ChartPosition target, ChartPosition from,
                                                             bool grid) const;
    /// Up to a symbol's size outside counts, and the margins in degrees beyond that.
    bool isInside(ChartPosition position, double marginLon, double marginLat, bool grid) const;
    /// Whether the point lies in the panel, and within half a symbol of the line.
    bool isMouseOverLine(const irr::core::line2df& line, irr::core::vector2di point) const;

    // Drawing at once, in pixels of the tile or the panel that is being drawn

    /// Centred on the position, in the drawer's colour. Its longer side is `factor` symbols, its shape that
    /// of `aspect` or else of the texture.
    void drawSingleMapElement(irr::video::ITexture* texture, ChartPosition position, bool grid, float factor,
                              std::optional<irr::core::dimension2di> aspect = std::nullopt) const;
    /// The texture is stretched along the line, with `anchor` of its thickness on one side. A thickness of 0
    /// is the texture's height. Without a texture the line is a pixel wide. The arrow is in its middle.
    void drawLine(const irr::core::line2df& line, irr::video::ITexture* texture, irr::video::SColor colour,
                  float anchor, int thickness, bool arrow) const;
    /// UTF-8. `alignment` is the place of the text that lies on the point: (0.5, 0.5) its middle.
    void drawText(const std::string& text, irr::core::vector2di point, irr::video::SColor colour,
                  irr::core::vector2df alignment, std::optional<irr::video::SColor> background);

    // Labels, which are moved apart and drawn over the finished chart

    /// For what is done once for an element that several areas or tiles list: false the first time since the
    /// chart's drawing began, true from then on. True at once when `alreadyLocked`.
    bool handleOneTimeRenderLock(int id, bool alreadyLocked);
    /// Nothing while descriptions are off, or the map is too far away for them.
    void addRGDText(const std::wstring& text, const LabelPlace& place, const LabelLook& look);
    void addRGDCallback(IRGDCallback& callback, long long elementId, const LabelPlace& place,
                        irr::core::dimension2du size);
    /// In pixels of the window.
    irr::core::recti calcFinalRGDContentRect(const RGDContent& box) const;

    MapParts& getParts() { return *parts_; }

private:
    void renewPicture();

    const std::unique_ptr<MapParts> parts_;
};
