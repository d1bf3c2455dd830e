#include "view3d/scene/Viewpoint.h"

#include <algorithm>

void Viewpoint::zoomIn() {
    if (mode_ == Mode::Chase)
        setChaseOffset(chaseOffset_ - modelSize_);
    else
        setZoom(mode_ == Mode::Cockpit ? 1 : zoom_ + 1);
}

void Viewpoint::zoomOut() {
    if (mode_ == Mode::Chase)
        chaseOffset_ += modelSize_;
    else if (mode_ == Mode::Cockpit)
        beginChase();
    else if (zoom_ - 1 < 1)
        leaveZoom();
    else
        setZoom(zoom_ - 1);
}

void Viewpoint::beginPinch() {
    pinchStartZoom_ = zoom_;
    pinchStartOffset_ = chaseOffset_;
}

void Viewpoint::pinch(double spread) {
    constexpr double spreadToLeaveCockpit = 0.5, leastZoom = 0.75;
    const double way = spread < 0 ? 2 * spread : spread;  // fingers can close by their distance at most
    if (mode_ == Mode::Chase) {
        setChaseOffset(pinchStartOffset_ - modelSize_ * way);
    } else if (mode_ == Mode::Cockpit) {
        // What follows goes on from there.
        if (spread > spreadToLeaveCockpit) {
            setZoom(1);
            pinchStartZoom_ = zoom_ - way;
        } else if (spread < -spreadToLeaveCockpit) {
            beginChase();
            pinchStartOffset_ = modelSize_ * way;
        }
    } else {
        setZoom(pinchStartZoom_ + way);
        if (zoom_ < leastZoom) mode_ = Mode::Cockpit;
    }
}

void Viewpoint::setZoom(double zoom) {
    mode_ = Mode::ZoomedCockpit;
    zoom_ = std::clamp(zoom, 0.0, 6.0);
}

void Viewpoint::leaveZoom() {
    mode_ = Mode::Cockpit;
    zoom_ = 0;
}

void Viewpoint::beginChase() {
    mode_ = Mode::Chase;
    chaseOffset_ = 0;
}

void Viewpoint::setChaseOffset(double offset) {
    chaseOffset_ = offset;
    if (getChaseDistance() <= modelSize_) mode_ = Mode::Cockpit;
}
