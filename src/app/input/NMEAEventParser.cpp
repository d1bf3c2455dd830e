#include "app/input/NMEAEventParser.h"

#include <cstdio>

#include "foundation/text/strings.h"
#include "graphics/engine.h"

using namespace irr;

bool NMEAEventParser::parse(const std::vector<std::string_view>& fields, bool checksumValid) {
    if (!checksumValid || fields.size() < 3) return false;
    const auto getInt = [&fields](std::size_t field) { return convertStringTo<int>(fields[field]); };
    if (fields[0] == "EVBTN") {
        addKey(getInt(1), getInt(2) != 0);
        return true;
    }
    if (fields[0] == "EVROT" && fields.size() >= 4) addWheel(getInt(1), getInt(3) != 0);
    return false;
}

/// The first button is F1.
void NMEAEventParser::addKey(int button, bool isPressed) {
    std::printf("buttonIndex: %i pressed: %i\n", button, isPressed);
    if (button < 0 || button > KEY_F24 - KEY_F1) return;
    SEvent event = engine::zeroEvent(EET_KEY_INPUT_EVENT);
    event.KeyInput.Key = static_cast<EKEY_CODE>(KEY_F1 + button);
    event.KeyInput.PressedDown = isPressed;
    events.push_back({event, false});
}

void NMEAEventParser::addWheel(int modifiers, bool isUp) {
    const core::position2di place = cursor_.getPosition();
    SEvent event = engine::zeroEvent(EET_MOUSE_INPUT_EVENT);
    event.MouseInput.Event = EMIE_MOUSE_WHEEL;
    event.MouseInput.X = place.X;
    event.MouseInput.Y = place.Y;
    event.MouseInput.Wheel = isUp ? 1.f : -1.f;
    event.MouseInput.Control = (modifiers & 1) != 0;
    event.MouseInput.Shift = (modifiers & 2) != 0;
    events.push_back({event, modifiers == 0});
}
