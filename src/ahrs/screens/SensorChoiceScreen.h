#pragma once

#include <functional>

#include "ahrs/screens/CoverWindow.h"
#include "devices/sensorProfiles.h"

/// Asks where the attitude sensor shall get its data, and tells what the computer can measure itself.
class SensorChoiceScreen {
public:
    enum Choice { None, Nodrix, Internal, GnssOnly };

    /// `connectToNodrix` says itself when that fails.
    SensorChoiceScreen(Context& context, const InternalSensors& sensors,
                       std::function<bool()> connectToNodrix);

    /// Waits for a choice that works. None when the screen had to close before.
    Choice run();

private:
    void processEvent(const irr::SEvent& event);
    void chooseInternal();
    void openProductPage();

    Context& context_;
    const bool hasAllSensors_;
    const std::function<bool()> connectToNodrix_;
    const CoverWindow cover_;
    LayoutWindow layout_;
    Choice choice_ = None;
};
