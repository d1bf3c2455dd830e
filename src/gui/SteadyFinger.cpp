#include "gui/SteadyFinger.h"

#include <algorithm>

#include "graphics/screenRoot.h"

using namespace irr;

/// Pixels. On small screens these are larger, not fewer.
static double getMostTremble(const video::IVideoDriver& driver) {
    return std::max(9.0, 0.0125 * getScreenRoot(driver));
}

bool SteadyFinger::steady(SEvent::SMouseInput& mouse) {
    const core::position2di place(mouse.X, mouse.Y);
    if (mouse.Event == EMIE_LMOUSE_PRESSED_DOWN) start_ = place;
    if (!start_) return true;
    if (place.getDistanceFrom(*start_) > getMostTremble(driver_)) {
        start_.reset();
        return true;
    }
    mouse.X = start_->X;
    mouse.Y = start_->Y;
    if (mouse.Event == EMIE_LMOUSE_LEFT_UP) start_.reset();
    return mouse.Event != EMIE_MOUSE_MOVED;
}
