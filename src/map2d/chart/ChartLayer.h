#pragma once

#include "map2d/chart/AltitudeWatch.h"
#include "map2d/chart/ChartPass.h"
#include "map2d/chart/TileGrid.h"

class LabelLayer;

/// The chart's elements and the route. Decides when their picture is begun anew, and gives each frame its
/// slice of that work. Without render targets it draws them whole in every frame.
class ChartLayer {
public:
    ChartLayer(MapScene& scene, LabelLayer& labels, RouteLayer& route);

    bool usesRenderTargets() const { return useRenderTargets_; }

    /// Whether the picture is out of date. It is shown until the next may be begun.
    void setChartChanged(bool changed) { chartChanged_ = changed; }
    /// The picture is of no use any more.
    void requestRestart() { restartRequested_ = true; }
    /// Debounces the next restart of a wide view, which takes long to draw.
    void holdOff();

    // Each frame, in this order

    void setPanel(const irr::core::recti& panel);
    /// Works on the picture. True when it has begun a new one.
    bool advance();
    /// No new picture is asked for during a pinch.
    void render(bool pinching);

    /// False before the first frame.
    bool hasPanel() const { return panelSize_.Width > 0; }
    bool isRestartRequested() const { return restartRequested_; }
    bool isComplete() const { return !useRenderTargets_ || grid_.isComplete(); }

    ChartPass& getPass() { return pass_; }
    const Projection& getTileProjection() const { return grid_.getTileProjection(); }

private:
    void restart();
    bool areRTTsFitting();
    void renderChartContents();

    MapScene& scene_;
    LabelLayer& labels_;
    RouteLayer& route_;
    ChartPass pass_;
    TileGrid grid_;
    AltitudeWatch altitudeWatch_;

    bool useRenderTargets_;
    irr::core::dimension2di panelSize_;  // none before the first frame
    bool chartChanged_ = false;
    bool restartRequested_ = true;
    double earliestRestartSecs_ = 0;
    unsigned framesSinceRestart_ = 0;
    ChartPosition labelledAround_;  // without render targets: the view's middle when the labels were taken
};
