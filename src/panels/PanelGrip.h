#pragma once

#include <cstdint>

#include "panels/layoutSections.h"

/// Where a finger can take hold of a panel: its inner half moves it, the quarters at its sides and corners
/// resize it, and its middle can be tapped. In pixels, all borders included.
struct PanelHandles {
    PanelHandles(const ScreenPart& panel, irr::core::dimension2di screen);
    void draw(irr::video::IVideoDriver& driver, irr::video::SColor color) const;

    irr::core::recti outline, inner, middle;
};

/// The finger that moves and resizes a panel, once per frame.
class PanelGrip {
public:
    explicit PanelGrip(irr::core::dimension2di screen) : screen_(screen) {}

    void processEvent(const irr::SEvent::SMouseInput& mouse, std::uint64_t nowMs);
    irr::core::position2di getPosition() const { return position_; }

    /// Does to the panel what the finger has done since the last frame. False when that was nothing.
    bool apply(ScreenPart& panel);
    void forgetTaps() { tapped_ = doubleTapped_ = false; }

private:
    bool drag(ScreenPart& panel, const PanelHandles& handles);
    bool tap(ScreenPart& panel, const PanelHandles& handles);

    const irr::core::dimension2di screen_;
    irr::core::position2di position_;
    irr::core::vector2di moved_;  // since it was applied
    std::uint64_t lastMoveMs_ = 0;
    std::uint64_t tapStartMs_ = 0;  // of the last finger; 0 once that has moved
    bool down_ = false;
    bool tapped_ = false;
    bool doubleTapped_ = false;
};
