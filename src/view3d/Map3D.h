#pragma once

#include <memory>
#include <string_view>

#include "view3d/ViewOptions.h"

class Context;
struct ViewParts;

/// The view ahead: terrain, chart elements, route and traffic in perspective, behind bars of flight data. To
/// the panel manager it is a panel, to the renderers of chart elements what they draw in; the work is done by
/// its ViewParts. Main thread only.
///
/// The scene is the flat frame of ChartPosition2Vector3df() around getPosition(), in metres: x east, z north,
/// y above mean sea level.
class Map3D final : public IPanel {
public:
    static constexpr char name[] = "3D-Map";

    Map3D(Context& context, const ViewSetup& setup);
    ~Map3D() override;

    // As a panel

    std::string getName() const override { return name; }
    bool hasRoomForMessages() const override { return true; }
    void render(const irr::core::recti& area) override;
    bool processEvent(const irr::SEvent& event) override;

    void OnPageChange() override;
    void OnHideGUI() override;
    void OnFingerLost() override;
    void OnProcedureNodesDelete() override;
    void OnProcedureMeshExchanged() override;
    void applyCurrentConfiguration(IniFile& ini, const std::string& section) override;
    void applyOptimizedSettings(OptimizedSettings settings) override;
    std::any getChoices() const override;
    void setChoices(const std::any& choices) override;

    // What is shown

    const ViewOptions& getOptions() const;
    /// Takes them into use and into the layout, for this view or for all. The latter replaces all panels, as
    /// soon as they have returned from their events.
    void saveOptions(const ViewOptions& options, bool forAllViews);
    /// How far away chart elements are drawn, in metres.
    double getViewRange() const;
    /// The aircraft's last known one.
    const ChartPosition& getPosition() const;
    /// The aircraft's last known one, in metres.
    const double& getAltitude() const;
    /// Whether the position lies in the square that reaches the view range to each side.
    bool isInside(ChartPosition position) const;

    // For IChartElementRenderer::render3D(). The scene's active camera is the view's meanwhile.

    /// Draws a node at once with its own materials, transparent ones too.
    void renderNode(irr::scene::ISceneNode& node) const;

    /// Queues a text in UTF-8; all are drawn after the last element, from far to near. Of those at the same
    /// distance in whole feet only the last is.
    ///
    /// It stands `verticalOffset` pixels below `labelAltitude`, and its stem goes from there to
    /// `stemAltitude`. Altitudes and distance are metres. Without a colour the text is white, and the box has
    /// the complement of the text's.
    void renderLabel(std::string_view text, ChartPosition position, double labelAltitude, double stemAltitude,
                     int verticalOffset, bool withStem, const irr::video::SColor* textColor, bool withBox,
                     const irr::video::SColor* boxColor, double distance);

    ViewParts& getParts() { return *parts_; }

private:
    const std::unique_ptr<ViewParts> parts_;
};
