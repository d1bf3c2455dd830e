#pragma once

#include <optional>

#include "foundation/irrlicht.h"

/// Takes the trembling out of a finger: where it came down it stays until it has clearly moved, so that
/// nobody else has to tell a tap from a stroke by numbers of his own.
class SteadyFinger {
public:
    explicit SteadyFinger(const irr::video::IVideoDriver& driver) : driver_(driver) {}

    /// Puts the event where the finger is meant to be. False for a move that only trembles: nobody needs it.
    bool steady(irr::SEvent::SMouseInput& mouse);

private:
    const irr::video::IVideoDriver& driver_;
    std::optional<irr::core::position2di> start_;  // of a finger that has not moved yet
};
