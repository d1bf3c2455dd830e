/*
 * Draws the compass in the lower left corner of a map and, unless the map is track up, the lock
 * against accidental dragging. render() places the buttons anew in each frame, and the hit tests
 * use those places, so it must have run before a touch is judged. The lock's state belongs to the
 * panel manager and not to the map.
 */
#include "map2d/overlays/CornerButtons.h"

#include "graphics/drawing/Drawer2D.h"
#include "map2d/view/pixels.h"
#include "panels/PanelManager.h"
#include "shell/Context.h"

using namespace irr;

constexpr float needlePivot = 61.0f / 128;  // the dial leaves room for its shadow

CornerButtons::CornerButtons(const MapScene& scene)
    : scene_(scene),
      dial_(scene.getPicture("compass_bg")),
      trackUpNeedle_(scene.getPicture("compass_needle")),
      northUpNeedle_(scene.getPicture("compass_needle2")),
      closedLock_(scene.getPicture("lockbutton_closed")),
      openLock_(scene.getPicture("lockbutton_open")) {}

void CornerButtons::render(int lift) {
    PanelManager& panels = *scene_.context.panelManager;
    const int side = static_cast<int>(0.6 * scene_.context.getRecommendedButtonWidth());
    const int bottom = scene_.view.getHeight() - lift;
    // In pixels of the panel. With a recommended width of 100, a height of 800 and a lift of 50 it
    // spans 0 to 60 across and 690 to 750 down.
    compass_ = {0, bottom - side, side, bottom};

    const core::position2di panel = scene_.view.getPanel().UpperLeftCorner;

    drawCompass();
    // The panel's corner is added, as the panel manager doesn't count from this map's corner.
    panels.keepMessagesOff(compass_ + panel);
    if (scene_.view.isTrackUp()) return;
    scene_.drawStretched(panels.isAccidentalChangeLocked() ? closedLock_ : openLock_, getLock());
    panels.keepMessagesOff(getLock() + panel);
}

void CornerButtons::drawCompass() const {
    scene_.drawStretched(dial_, compass_);
    video::ITexture* const needle = scene_.view.isTrackUp() ? trackUpNeedle_ : northUpNeedle_;
    if (!needle) return;
    const auto side = static_cast<float>(compass_.getWidth());
    // The needle shows the map's north, and a free map is north up whatever the track.
    scene_.drawer.draw(needle, toFloat(compass_.UpperLeftCorner) + side * needlePivot, {side, side},
                       static_cast<float>(scene_.view.getTopTrack()), {needlePivot, needlePivot});
}

// The same condition as in render(), so a lock that isn't drawn takes no touches.
bool CornerButtons::isOnLock(core::vector2di point) const {
    return !scene_.view.isTrackUp() && getLock().isPointInside(point);
}

void CornerButtons::toggleLock() {
    PanelManager& panels = *scene_.context.panelManager;
    // The new state, which the message below reports: locked means that dragging is disabled.
    const bool locked = !panels.isAccidentalChangeLocked();
    panels.setAccidentalChangeLock(locked);
    panels.setMessage(&scene_.map,
                      std::wstring(L"Leg/Procedure dragging ") + (locked ? L"disabled" : L"enabled"),
                      IScreen::GREY, 1000);
}
