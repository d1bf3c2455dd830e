#pragma once

#include "app/input/NMEAEventParser.h"
#include "foundation/text/IniFile.h"
#include "net/RS232.h"
#include "sensors/nmea/NMEA_Parser.h"

class Context;

/// The buttons, the knobs and the light of a built-in display, whose controller is connected to a serial
/// port. Buttons act as function keys and knobs as the wheel of the mouse. Main thread only.
class HWInputManager {
public:
    explicit HWInputManager(Context& context);

    /// Posts what has been pressed and turned since the last call.
    void update();

    /// Percent; the display gets the nearest value from 0 to 100.
    void setDesiredBrightness(int percent);
    int getDesiredBrightness() const { return desiredBrightness_; }

    /// Whether the sensors of the last run are used again without a question.
    bool shouldAutoSelectPreviousSensors() const { return autoSelectSensors_; }

    /// Opens the form for the port and for shouldAutoSelectPreviousSensors(). Doesn't wait for the user.
    void edit();

private:
    void applyConfig();
    void receive();
    void stepBrightness(const irr::SEvent::SMouseInput& wheel);
    std::string getConfiguredPort() const;

    Context& context_;
    IniFile settings_;
    bool autoSelectSensors_ = false;
    int desiredBrightness_ = 50;

    RS232 serialPort_;
    NMEA_Parser parser_{NMEA_Parser::ANY_TALKER, 5000};
    NMEAEventParser eventParser_;
};
