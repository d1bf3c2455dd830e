// How the side view answers buttons and fingers.

#include <cmath>
#include <iostream>
#include <sstream>

#include "foundation/clock.h"
#include "panels/PanelManager.h"
#include "procedures/ProcedureManager.h"
#include "shell/Context.h"
#include "sideview/SideViewPanel.h"

using namespace irr;

// Writes the stream's usual six significant digits: 11.583333 becomes 11.5833.
static std::string toText(double degrees) { return (std::ostringstream() << degrees).str(); }

// Buttons are asked first, so that a press on one isn't also taken for a finger on the profile.
// Touches feed only the zoom by two fingers; taps and drags come from the mouse events.
bool SideViewPanel::processEvent(const SEvent& event) {
    if (const auto button = buttons_.findClicked(event)) return OnButton(*button);
    if (const auto touch = engine::asTouch(event)) return OnTouch(*touch);
    if (event.EventType == EET_MOUSE_INPUT_EVENT) return OnMouse(event.MouseInput);
    return true;
}

bool SideViewPanel::OnButton(SideViewButtons::Button button) {
    using enum SideViewButtons::Button;
    gui_.setFocus(nullptr);  // panels ignore fingers while a button has it
    if (button == ZoomIn) scale_.zoomIn();
    if (button == ZoomOut) scale_.zoomOut();
    if (button == Center) scale_.center();
    if (button == Wide) wide_ = !wide_;
    if (button == FullScreen) context_.panelManager->setFullScreenPanel(isFullScreen() ? nullptr : this);
    // Starts the buttons' time anew, so they don't vanish between two presses.
    buttons_.show(static_cast<std::uint32_t>(getMilliSecs()));
    return button == FullScreen;
}

bool SideViewPanel::OnTouch(const engine::Touch& touch) {
    if (touch.finger > 1) return true;
    // A lifted finger passes even while a button has the focus; otherwise the scale would go on
    // counting it.
    if (touch.kind != engine::Touch::Up && gui_.getFocus()) return true;
    scale_.OnTouch(touch, frame_.area);
    return !contains(touch.position);
}

bool SideViewPanel::OnMouse(const SEvent::SMouseInput& mouse) {
    const core::position2di position(mouse.X, mouse.Y), corner = frame_.area.UpperLeftCorner;
    const bool inside = contains(position) && position.X > corner.X && position.Y > corner.Y;
    if (mouse.Event == EMIE_LMOUSE_PRESSED_DOWN) {
        tapStart_ = position;
        tapCandidate_ = inside;
        // Ends what an earlier press may have left before a new drag can begin.
        drag_.cancel();
        if (inside && !scale_.isPinching()) drag_.begin(frame_, position);
    }
    if (mouse.Event == EMIE_MOUSE_MOVED && mouse.isLeftPressed()) OnMove(position);
    if (mouse.Event == EMIE_LMOUSE_LEFT_UP) OnRelease(position, inside);
    return !inside;
}

void SideViewPanel::OnMove(core::position2di position) {
    // Once lost, this isn't regained: a finger that wanders off and comes back makes no tap.
    tapCandidate_ = tapCandidate_ && isNearTapStart(position);
    // While two fingers zoom, neither a handle nor the position on the other panels may follow
    // them.
    if (scale_.isPinching()) return;
    if (drag_.isActive())
        drag_.moveTo(frame_, position);
    else
        emitSetPosition(position);
}

void SideViewPanel::OnRelease(core::position2di position, bool inside) {
    if (scale_.isPinching())
        drag_.cancel();
    else if (!drag_.isActive())
        emitSetPosition(position);
    else if (drag_.drop())
        return;
    if (inside && tapCandidate_ && isNearTapStart(position))
        buttons_.show(static_cast<std::uint32_t>(getMilliSecs()));
}

bool SideViewPanel::isNearTapStart(core::position2di position) const {
    // With a button height of 50, a finger 30 right and 30 down (42 pixels) is still near; 30 and
    // 40 make exactly 50 and are not.
    return std::hypot(position.X - tapStart_.X, position.Y - tapStart_.Y) <
           context_.getRecommendedButtonHeight();
}

/// Without the right and the bottom edge.
bool SideViewPanel::contains(core::position2di position) const {
    const core::recti& area = frame_.area;
    // isPointInside() counts the edges in, but a position on the right edge would give an index
    // one past the last sample.
    return area.isPointInside(position) && position.X < area.LowerRightCorner.X &&
           position.Y < area.LowerRightCorner.Y;
}

void SideViewPanel::emitSetPosition(core::position2di position) const {
    const PointCall* const call = context_.procedureManager->getLastPointCall();
    if (!call || !contains(position)) return;
    const auto x = static_cast<unsigned>(position.X - frame_.area.UpperLeftCorner.X);
    // Multiplied before dividing, so that no fraction is lost: x = 250 of 500 pixels with 200
    // samples gives 100. The check above ensures a width above zero and an x below it.
    const unsigned index = x * call->count / static_cast<unsigned>(frame_.area.getWidth());
    const std::string longitude = toText(call->positions[index].longitude);
    const std::string latitude = toText(call->positions[index].latitude);
    std::cout << "posIndex: " << index << " longitude: " << longitude << " latitude: " << latitude << '\n';
    context_.panelManager->emitPanelEvent("gotoPos", {{"longitude", longitude}, {"latitude", latitude}},
                                          true);
}
