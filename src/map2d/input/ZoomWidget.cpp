#include "map2d/input/ZoomWidget.h"

#include <algorithm>
#include <cmath>

#include "map2d/Map2D.h"
#include "map2d/input/MapControls.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

using namespace irr;

constexpr double logZoomPerPanelHeight = 2.0149030205422647;  // 7.5 times
constexpr double leastZoomChange = 0.01;
constexpr double tapReachPerMeasure = 0.01;

ZoomWidget::ZoomWidget(const MapScene& scene, MapControls& controls)
    : scene_(scene),
      controls_(controls),
      text_(scene.context),
      normal_(scene.getPicture("zoomwidget")),
      pressed_(scene.getPicture("zoomwidgetpressed")) {}

/// In the rows that no other panel covers.
core::recti ZoomWidget::findPlace() const {
    const PanelManager& panels = *scene_.context.panelManager;
    const core::recti& panel = scene_.view.getPanel();
    core::recti strip = panel;
    strip.UpperLeftCorner.X = panel.LowerRightCorner.X - scene_.context.getRecommendedButtonWidth() * 3 / 4;
    if (panels.getFullScreenPanel() == &scene_.map) return strip - panel.UpperLeftCorner;
    for (const int x : {strip.UpperLeftCorner.X, strip.LowerRightCorner.X}) {
        int top = panel.UpperLeftCorner.Y, bottom = panel.LowerRightCorner.Y;
        panels.getYOverlapFreeBoundaries(top, bottom, &scene_.map, x);
        strip.UpperLeftCorner.Y = std::max(strip.UpperLeftCorner.Y, top);
        strip.LowerRightCorner.Y = std::min(strip.LowerRightCorner.Y, bottom);
    }
    return strip - panel.UpperLeftCorner;
}

void ZoomWidget::render() {
    place_ = findPlace();
    if (place_.getHeight() <= 0) return;
    scene_.context.panelManager->keepMessagesOff(place_ + scene_.view.getPanel().UpperLeftCorner);
    const MapStyle& style = scene_.getStyle();
    const bool isHeld = scene_.isFingerOn(MapFinger::ZoomStrip);
    scene_.drawStretched(isHeld ? pressed_ : normal_, place_,
                         isHeld ? style.zoomWidgetPressed : style.zoomWidget);

    const core::dimension2di end(place_.getWidth(), std::min(place_.getWidth(), place_.getHeight() / 2));
    const PanelText::Look look{.color = 0x60ffffff, .scale = text_.fit(L"+", end), .withHalo = true};
    text_.drawInViewport(L"+", {place_.UpperLeftCorner, end}, look);
    text_.drawInViewport(L"-", {place_.LowerRightCorner - core::vector2di(end), end}, look);
}

void ZoomWidget::press() { startZoom_ = scene_.view.zoom; }

void ZoomWidget::slideTo(int y) {
    const MapView& view = scene_.view;
    const double panelHeights = double{1} * (scene_.finger->start.Y - y) / view.getHeight();
    const double zoom = startZoom_ * std::exp(panelHeights * logZoomPerPanelHeight);
    if (std::abs(zoom - view.zoom) > leastZoomChange * view.zoom) controls_.modifyZoom(zoom, false, false);
}

void ZoomWidget::lift(int y) {
    controls_.refresh();
    if (scene_.finger->farthest >= tapReachPerMeasure * scene_.sizes.measure) return;
    const int end = std::min(place_.getHeight() / 2, place_.getWidth());
    if (y < place_.UpperLeftCorner.Y + end)
        controls_.zoomIn();
    else if (y > place_.LowerRightCorner.Y - end)
        controls_.zoomOut();
}
