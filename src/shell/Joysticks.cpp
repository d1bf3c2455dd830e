/*
 * Keeps the last report of each joystick and the time at which its content last changed. The list
 * is made once from the device infos, and later events are matched to it by joystick number.
 */
#include "shell/Joysticks.h"

#include <algorithm>
#include <iterator>

#include "foundation/clock.h"
#include "graphics/engine.h"

using namespace irr;

Joysticks::Joysticks(const core::array<SJoystickInfo>& infos) {
    const SEvent::SJoystickEvent nothing = engine::zeroEvent(EET_JOYSTICK_INPUT_EVENT).JoystickEvent;
    for (u32 i = 0; i < infos.size(); ++i) joysticks_.push_back({infos[i], nothing, getMilliSecs()});
}

void Joysticks::update(const SEvent::SJoystickEvent& event) {
    const auto joystick = std::find_if(joysticks_.begin(), joysticks_.end(), [&event](const Joystick& one) {
        return one.info.Joystick == event.Joystick;
    });
    if (joystick == joysticks_.end()) return;
    // Must compare before the next line overwrites the old status.
    if (!hlp_JoystickEventEquality(event, joystick->status)) joystick->updateTimeMs = getMilliSecs();
    joystick->status = event;
}

bool hlp_JoystickEventEquality(const SEvent::SJoystickEvent& a, const SEvent::SJoystickEvent& b) {
    // Axes are compared exactly, so a change by a single unit counts as one.
    return a.ButtonStates == b.ButtonStates && std::equal(std::begin(a.Axis), std::end(a.Axis), b.Axis) &&
           a.POV == b.POV && a.Joystick == b.Joystick;
}
