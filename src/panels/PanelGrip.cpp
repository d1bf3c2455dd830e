#include "panels/PanelGrip.h"

#include <algorithm>
#include <utility>

#include "foundation/math/rects.h"

using namespace irr;

/// The panel without a share of its size at each side, in pixels.
static core::recti cut(const ScreenPart& panel, core::dimension2di screen, double share) {
    using Corner = core::vector2d<double>;
    const auto getCorner = [&](const Corner& near, const Corner& far) {
        return core::position2di(
            static_cast<s32>((screen.Width - 1) * ((1 - share) * near.X + share * far.X)),
            static_cast<s32>((screen.Height - 1) * ((1 - share) * near.Y + share * far.Y)));
    };
    return {getCorner(panel.UpperLeftCorner, panel.LowerRightCorner),
            getCorner(panel.LowerRightCorner, panel.UpperLeftCorner)};
}

PanelHandles::PanelHandles(const ScreenPart& panel, core::dimension2di screen)
    : outline(cut(panel, screen, 0)), inner(cut(panel, screen, 0.25)), middle(cut(panel, screen, 0.45)) {}

void PanelHandles::draw(video::IVideoDriver& driver, video::SColor color) const {
    driver.draw2DRectangleOutline(outline, color);
    driver.draw2DRectangleOutline(middle, color);
    for (const s32 x : {inner.UpperLeftCorner.X, inner.LowerRightCorner.X})
        driver.draw2DLine({x, outline.UpperLeftCorner.Y}, {x, outline.LowerRightCorner.Y}, color);
    for (const s32 y : {inner.UpperLeftCorner.Y, inner.LowerRightCorner.Y})
        driver.draw2DLine({outline.UpperLeftCorner.X, y}, {outline.LowerRightCorner.X, y}, color);
}

void PanelGrip::processEvent(const SEvent::SMouseInput& mouse, std::uint64_t nowMs) {
    constexpr std::uint64_t pauseMs = 32, doubleTapMs = 500;
    const core::position2di position(mouse.X, mouse.Y);
    if (down_ && !mouse.isLeftPressed()) {
        down_ = false;
        tapped_ = tapStartMs_ != 0;
    }
    switch (mouse.Event) {
        case EMIE_LMOUSE_PRESSED_DOWN:
            down_ = true;
            position_ = position;
            moved_ = core::vector2di();
            lastMoveMs_ = 0;
            // Irrlicht's double click leaves a finger 3 pixels between its taps.
            doubleTapped_ = nowMs - std::exchange(tapStartMs_, nowMs) < doubleTapMs;
            break;
        case EMIE_MOUSE_MOVED:
            if (down_) tapStartMs_ = 0;
            if (nowMs - lastMoveMs_ <= pauseMs) break;
            moved_ = position - position_;
            position_ = position;
            lastMoveMs_ = nowMs;
            break;
        default:
            break;
    }
}

bool PanelGrip::apply(ScreenPart& panel) {
    const PanelHandles handles(panel, screen_);
    const bool dragged = drag(panel, handles);
    return tap(panel, handles) || dragged;
}

bool PanelGrip::drag(ScreenPart& panel, const PanelHandles& handles) {
    if (!down_ || !handles.outline.isPointInside(position_)) return false;
    const core::vector2di moved = std::exchange(moved_, core::vector2di());
    if (moved == core::vector2di()) return false;
    const core::vector2d<double> by(double{1} * moved.X / screen_.Width,
                                    double{1} * moved.Y / screen_.Height);

    const core::recti& inner = handles.inner;
    const bool left = position_.X <= inner.UpperLeftCorner.X, right = position_.X >= inner.LowerRightCorner.X;
    const bool top = position_.Y <= inner.UpperLeftCorner.Y, bottom = position_.Y >= inner.LowerRightCorner.Y;
    if (!left && !right && !top && !bottom) {
        if (handles.middle.isPointInside(position_)) return false;
        panel += by;
        return true;
    }
    core::vector2d<double>&start = panel.UpperLeftCorner, &end = panel.LowerRightCorner;
    if (left) start.X = std::min(start.X + by.X, end.X);
    if (right) end.X = std::max(end.X + by.X, start.X);
    if (top) start.Y = std::min(start.Y + by.Y, end.Y);
    if (bottom) end.Y = std::max(end.Y + by.Y, start.Y);
    return true;
}

bool PanelGrip::tap(ScreenPart& panel, const PanelHandles& handles) {
    if (!handles.middle.isPointInside(position_)) return false;
    if (doubleTapped_) {
        panel = {0, 0, 1, 1};
        down_ = false;  // or its release would be another tap
        return true;
    }
    if (!tapped_) return false;
    const core::recti square = makeQuadratic(handles.outline);
    const double width = screen_.Width, height = screen_.Height;
    panel = {square.UpperLeftCorner.X / width, square.UpperLeftCorner.Y / height,
             square.LowerRightCorner.X / width, square.LowerRightCorner.Y / height};
    return true;
}
