#pragma once

#include <cstdint>
#include <vector>

#include "foundation/irrlicht.h"

/// What each joystick reported last. They report often, so their events go no further than this.
class Joysticks {
public:
    explicit Joysticks(const irr::core::array<irr::SJoystickInfo>& infos);

    /// Ignores joysticks that it doesn't know.
    void update(const irr::SEvent::SJoystickEvent& event);

    unsigned getJoystickCount() const { return static_cast<unsigned>(joysticks_.size()); }
    const irr::SJoystickInfo& getJoystickInfo(unsigned index) const { return joysticks_[index].info; }
    const irr::SEvent::SJoystickEvent& getJoystickStatus(unsigned index) const {
        return joysticks_[index].status;
    }
    /// When something changed last, as getMilliSecs() counts.
    std::uint64_t getLastJoystickUpdateTime(unsigned index) const { return joysticks_[index].updateTimeMs; }

private:
    struct Joystick {
        irr::SJoystickInfo info;
        irr::SEvent::SJoystickEvent status;
        std::uint64_t updateTimeMs;
    };
    std::vector<Joystick> joysticks_;
};

bool hlp_JoystickEventEquality(const irr::SEvent::SJoystickEvent& a, const irr::SEvent::SJoystickEvent& b);
