#include "map2d/chart/ChartLayer.h"

#include <algorithm>
#include <cstdio>
#include <limits>

#include "foundation/files/Logger.h"
#include "map2d/labels/LabelLayer.h"
#include "map2d/mapSecs.h"
#include "map2d/route/RouteLayer.h"

using namespace irr;

constexpr int legsWhileDrawing = 7;  // after the current one; they are drawn in every frame

/// It grows, so that the first frames after a change answer quickly and a long picture still gets done.
static double getSliceSecs(unsigned frame) { return std::min(frame * 0.12 / 30 + 0.03, 0.15); }

ChartLayer::ChartLayer(MapScene& scene, LabelLayer& labels, RouteLayer& route)
    : scene_(scene),
      labels_(labels),
      route_(route),
      pass_(scene),
      grid_(scene, pass_, route),
      altitudeWatch_(scene, pass_, grid_),
      useRenderTargets_(scene.setup.useRenderTargets) {
    if (useRenderTargets_ && !scene.driver.queryFeature(video::EVDF_FRAMEBUFFER_OBJECT)) {
        useRenderTargets_ = false;
        writeLog("No FBOs supported, Rendering may be slow...\n");
    }
}

void ChartLayer::holdOff() {
    const double measure = scene_.view.currentDegAreaOverScreenArea();
    earliestRestartSecs_ = mapSecs() + (measure > 100 ? 0.35 : measure >= 3 ? 0.25 : -1);
}

void ChartLayer::setPanel(const core::recti& panel) {
    MapView& view = scene_.view;
    view.setPanel(panel);
    if (panel.getSize() != panelSize_) {
        panelSize_ = panel.getSize();
        useRenderTargets_ = useRenderTargets_ && grid_.createRTTs();
        restartRequested_ = true;
    }
    // Between two pictures the scale stays, so that the tiles keep their size.
    if (restartRequested_ || !useRenderTargets_) view.calculateResolutionParameters();
    view.calculateViewPortParameters();
}

bool ChartLayer::advance() {
    if (restartRequested_ || (chartChanged_ && !useRenderTargets_)) {
        restart();
        return true;
    }
    if (!isComplete()) grid_.continueRTTRender(getSliceSecs(++framesSinceRestart_));
    return false;
}

void ChartLayer::restart() {
    restartRequested_ = chartChanged_ = false;
    framesSinceRestart_ = 0;
    labels_.clear();
    labels_.setAccepting(true);
    labelledAround_ = scene_.view.getProjection().getBounds().getCentre();
    if (useRenderTargets_) grid_.renderIntoRTTs();
    holdOff();
    std::printf("currentDegAreaOverScreenArea: %f\n", scene_.view.currentDegAreaOverScreenArea());
}

bool ChartLayer::areRTTsFitting() {
    // Kept as a change: the watch tells it only once, and the new picture may have to wait.
    if (altitudeWatch_.checkChange()) chartChanged_ = true;
    return !chartChanged_ && grid_.coversPanel();
}

void ChartLayer::render(bool pinching) {
    if (!useRenderTargets_) return renderChartContents();
    grid_.drawRTTs();

    const bool tooFar = scene_.view.currentDegAreaOverScreenArea() > scene_.setup.elementAreaThreshold;
    const bool outOfDate = !tooFar && !pinching && (chartChanged_ || !areRTTsFitting());
    if (outOfDate && mapSecs() > earliestRestartSecs_) restartRequested_ = true;
    if (tooFar || !isComplete() || (outOfDate && !restartRequested_))
        route_.drawAllProcedures(nullptr, legsWhileDrawing);
}

/// Labels are taken from the first frame after a restart only, so that the solver gets time for them.
void ChartLayer::renderChartContents() {
    const MapView& view = scene_.view;
    pass_.beginPicture();
    pass_.prepareRender(view.getProjection().getExtendedBounds(), false);
    pass_.continueRender(std::numeric_limits<double>::infinity());
    pass_.finishRender();
    pass_.endPicture();
    route_.drawAllProcedures(nullptr, RouteLayer::noLimit);
    labels_.setAccepting(false);

    const float moved = view.getProjection().project(labelledAround_).getDistanceFrom(view.getMiddle());
    chartChanged_ = chartChanged_ || moved > static_cast<float>(scene_.sizes.symbol);
}
