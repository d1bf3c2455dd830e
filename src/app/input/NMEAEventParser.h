#pragma once

#include <deque>

#include "foundation/irrlicht.h"
#include "sensors/nmea/IAdditionalParser.h"

/// Turns what a controller tells of its buttons and knobs into events of a keyboard and a mouse.
class NMEAEventParser : public IAdditionalParser {
public:
    explicit NMEAEventParser(irr::gui::ICursorControl& cursor) : cursor_(cursor) {}

    bool parse(const std::vector<std::string_view>& fields, bool checksumValid) override;

    struct Event {
        irr::SEvent input;
        bool isPlainTurn;  // of a knob without any modifier
    };
    std::deque<Event> events;  // the oldest first, for the owner to take

private:
    void addKey(int button, bool isPressed);
    void addWheel(int modifiers, bool isUp);

    irr::gui::ICursorControl& cursor_;
};
