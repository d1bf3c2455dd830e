/*
 * Draws the zoom strip and turns a finger on it into zoom. Drawing sets the place by which touches
 * are found, so the strip can't be touched before its first frame. A press notes the zoom, from
 * which each step of a slide is worked out; the lift ends the slide, or takes one zoom step if the
 * finger stayed on an end.
 */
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

ZoomWidget::ZoomWidget(const MapScene& scene, MapControls& controls)
    : scene_(scene),
      controls_(controls),
      text_(scene.context),
      normal_(scene.getPicture("zoomwidget")),
      pressed_(scene.getPicture("zoomwidgetpressed")) {}

core::recti ZoomWidget::findPlace() const {
    const int right = scene_.view.getWidth();
    const int left = right - scene_.context.getRecommendedButtonWidth() * 3 / 4;
    return scene_.clipToUncovered({left, 0, right, scene_.view.getHeight()});
}

static core::dimension2di getEndSize(const core::recti& strip) {
    // Square, unless the strip is too low for two squares: at 60 by 100 pixels each end is 60 by
    // 50, so they never overlap.
    return {strip.getWidth(), std::min(strip.getWidth(), strip.getHeight() / 2)};
}

core::recti ZoomWidget::getPlusEnd() const { return {place_.UpperLeftCorner, getEndSize(place_)}; }

core::recti ZoomWidget::getMinusEnd() const {
    const core::dimension2di size = getEndSize(place_);
    return {place_.LowerRightCorner - core::vector2di(size), size};
}

void ZoomWidget::render() {
    place_ = findPlace();
    if (place_.getHeight() <= 0) return;
    scene_.context.panelManager->keepMessagesOff(place_ + scene_.view.getPanel().UpperLeftCorner);
    const MapStyle& style = scene_.getStyle();
    const bool isHeld = scene_.isFingerOn(MapFinger::ZoomStrip);
    scene_.drawStretched(isHeld ? pressed_ : normal_, place_,
                         isHeld ? style.zoomWidgetPressed : style.zoomWidget);

    const PanelText::Look look{
        .color = 0x60ffffff, .scale = text_.fit(L"+", getEndSize(place_)), .withHalo = true};
    text_.drawInViewport(L"+", getPlusEnd(), look);
    text_.drawInViewport(L"-", getMinusEnd(), look);
}

void ZoomWidget::press() {
    startZoom_ = scene_.view.zoom;
    isSliding_ = false;
}

/// A finger that slips off to a side doesn't slide.
void ZoomWidget::slideTo(core::vector2di point) {
    const MapView& view = scene_.view;
    const core::vector2di way = point - scene_.finger->start;
    // Once it slides it goes on sliding until the next press, even if it then drifts to a side.
    isSliding_ = isSliding_ || std::abs(way.Y) > std::abs(way.X);
    if (!isSliding_) return;
    // Y grows downwards, so a slide up zooms in: half a panel height up gives the square root of
    // 7.5, about 2.7 times the zoom at the press.
    const double panelHeights = double{-1} * way.Y / view.getHeight();
    const double zoom = startZoom_ * std::exp(panelHeights * logZoomPerPanelHeight);
    // Changes of up to 1% are left out. They aren't lost, as the zoom is compared with the view's
    // and not with the last event's.
    if (std::abs(zoom - view.zoom) > leastZoomChange * view.zoom) controls_.modifyZoom(zoom, false, false);
}

void ZoomWidget::lift(core::vector2di point) {
    const auto isTapped = [&](const core::recti& end) {
        return !isSliding_ && end.isPointInside(scene_.finger->start) && end.isPointInside(point);
    };
    // Sliding changed the view without announcing it. The steps below announce theirs themselves.
    if (isSliding_) controls_.refresh();
    if (isTapped(getPlusEnd()))
        controls_.zoomIn();
    else if (isTapped(getMinusEnd()))
        controls_.zoomOut();
}
