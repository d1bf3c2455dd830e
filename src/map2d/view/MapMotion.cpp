/*
 * Changes the offsets of a MapView over time; they show once the view is recalculated. A finger
 * goes through press(), dragBy() and settleDrag(), after which update() lets the map glide on,
 * once a frame. An animation takes precedence over gliding, and both run only while the map is
 * free and not held. Position and speed are derived from start values and the clock, so the frame
 * rate has no influence on the path.
 */
#include "map2d/view/MapMotion.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <utility>

#include "foundation/math/angles.h"
#include "map2d/mapSecs.h"

using namespace irr;

constexpr double shortestSampleSecs = 0.01;
// glide() has this second built into its formulas, so another value here needs changes there too.
constexpr double glideSecs = 1;
constexpr double slowestGlide = 0.1;  // screen measures per second
constexpr double animationSecs = 0.3;
constexpr double noOffsetDeg = 1e-8;

// Measured positions that follow one another leave the offset alone. The old position must be
// compared before it is overwritten.
void MapMotion::setAircraft(ChartPosition position, bool isChosen) {
    const bool wasChosen = std::exchange(isChosen_, isChosen);
    const bool isElsewhere = (isChosen || wasChosen) && position != view_.position;
    view_.position = position;
    if (!std::exchange(hasAircraft_, true) || isElsewhere) dropOffset();
}

void MapMotion::dropOffset() {
    stop();
    animation_.reset();
    offsetAtRelease_ = view_.settledOffset = view_.dragOffset = PanOffset();
}

void MapMotion::follow() {
    if (!view_.isFree()) return;
    view_.mode = MapView::Mode::NorthUp;  // a map that is track up never becomes free
    // The next update() discards the animation, which would otherwise leave the map halfway.
    if (animation_) view_.settledOffset = animation_->to;
    stop();
}

void MapMotion::toggleTrackUp() {
    if (view_.isTrackUp()) {
        view_.mode = MapView::Mode::NorthUp;
        return;
    }
    view_.mode = MapView::Mode::TrackUp;
    dropOffset();
}

void MapMotion::noteChange() {
    lastChangeSecs_ = mapSecs();
    hiddenSecs_ = 0;
}

bool MapMotion::isIdle(double secs) const { return mapSecs() - lastChangeSecs_ > secs; }

// Starts the frame interval afresh, so that update() doesn't count the time before this as hidden.
void MapMotion::OnPageChange() { lastFrameSecs_ = mapSecs(); }

void MapMotion::press() {
    sampleWay_ = core::vector2di();
    sampleSecs_ = mapSecs();
    offsetAtRelease_ = view_.settledOffset;
    animation_.reset();
    stop();
}

// `way` is the whole distance since press(), so the drag offset is replaced and not added to.
void MapMotion::dragBy(core::vector2di way) {
    view_.dragOffset = view_.toPanOffset(way.X, way.Y);
    updateMouseSpeed(way);
}

// Moves the drag into the settled offset; their sum stays the same, so the map doesn't jump.
void MapMotion::settleDrag() {
    view_.settledOffset += std::exchange(view_.dragOffset, PanOffset());
    offsetAtRelease_ = view_.settledOffset;
}

void MapMotion::updateMouseSpeed(core::vector2di way) {
    const double now = mapSecs();
    const double elapsed = now - sampleSecs_;
    // The old sample is kept, so the next call measures over a longer time. 30 pixels in 0.05
    // seconds give 600 per second.
    if (elapsed <= shortestSampleSecs) return;
    velocity_.set((way.X - sampleWay_.X) / elapsed, (way.Y - sampleWay_.Y) / elapsed);
    sampleWay_ = way;
    sampleSecs_ = now;
}

void MapMotion::jumpTo(ChartPosition middle) {
    view_.mode = MapView::Mode::Free;
    // With the aircraft at 9.1 and the middle at 5, this is 355.9; returnToAircraft() makes it
    // -4.1 before it animates.
    view_.settledOffset.set(Angle0to360(middle.longitude - view_.position.longitude),
                            middle.latitude - view_.position.latitude);
    stop();
    view_.dragOffset = PanOffset();
    animation_.reset();
}

// Takes effect only on a free map, as update() drops animations in the other modes.
void MapMotion::bringToMiddle(core::vector2di point) {
    animateTo(view_.settledOffset +
              view_.toPanOffset(view_.getWidth() / 2 - point.X, view_.getHeight() / 2 - point.Y));
}

void MapMotion::returnToAircraft() {
    PanOffset& offset = view_.settledOffset;
    stop();
    offsetAtRelease_ = view_.dragOffset = PanOffset();
    offset.X = Angle180(offset.X);  // the short way round
    if (std::abs(offset.X) > noOffsetDeg && std::abs(offset.Y) > noOffsetDeg)
        animateTo({});
    else
        offset = PanOffset();
}

void MapMotion::animateTo(PanOffset target) {
    animation_ = {view_.settledOffset, target, mapSecs()};
    stop();
}

void MapMotion::update(bool isHeld, bool isUnderWindow) {
    constexpr double longestFrameSecs = 1;  // no panel is drawn behind a dialog that fills the screen
    const double now = mapSecs(), elapsed = now - std::exchange(lastFrameSecs_, now);
    // A long gap between frames counts as hidden even if no window was reported, so that
    // isLeftAlone() doesn't take it for idleness.
    if (isUnderWindow || elapsed > longestFrameSecs) hiddenSecs_ += elapsed;

    const bool modeChanged = std::exchange(lastMode_, view_.mode) != view_.mode;
    if (!view_.isFree()) {
        stop();
        gliding_ = false;
        animation_.reset();
        if (modeChanged) std::printf("stopping... ; state: %i\n", static_cast<int>(view_.mode));
    } else if (!isHeld) {
        animation_ ? animate() : glide();
    }
}

void MapMotion::animate() {
    const double progress = std::clamp((mapSecs() - animation_->startSecs) / animationSecs, 0.0, 1.0);
    // Starts and ends gently: a quarter of the time covers about 0.16 of the way, half of it 0.5.
    const double eased = (3 - 2 * progress) * progress * progress;
    const bool arrived = eased >= 0.9999;
    view_.settledOffset = arrived ? animation_->to : animation_->to * eased + animation_->from * (1 - eased);
    if (arrived) animation_.reset();
}

/// Slows down evenly.
void MapMotion::glide() {
    const double elapsed = mapSecs() - sampleSecs_;
    gliding_ = elapsed < glideSecs && (1 - elapsed) * velocity_.getLength() > slowestGlide * screenMeasure_;
    if (!gliding_) return;
    velocity_.X = std::clamp(velocity_.X, -screenMeasure_, screenMeasure_);
    velocity_.Y = std::clamp(velocity_.Y, -screenMeasure_, screenMeasure_);
    const double way = elapsed - elapsed * elapsed / 2;
    view_.settledOffset = offsetAtRelease_ + view_.toPanOffset(way * velocity_.X, way * velocity_.Y);
}
