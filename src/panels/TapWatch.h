#pragma once

#include <functional>

#include "foundation/irrlicht.h"

class Context;

/// Tells a tap on something large from a stroke across it: a tap may slip as far as a button is high.
class TapWatch {
public:
    explicit TapWatch(const Context& context) : context_(context) {}

    /// Takes each event of a finger, and whether that is inside. True when it is lifted after a tap.
    bool follow(const irr::SEvent::SMouseInput& mouse, bool isInside);

    /// IPanel::processEvent() of a panel that only knows taps. An area of no size is nowhere.
    bool processEvent(const irr::SEvent& event, const irr::core::recti& area,
                      const std::function<void()>& OnTap);

private:
    const Context& context_;
    irr::core::position2di start_;
    bool mayBeTap_ = false;
};
