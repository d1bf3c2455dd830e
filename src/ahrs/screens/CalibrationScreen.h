#pragma once

#include "ahrs/calibration/TiltMeter.h"
#include "ahrs/screens/TabletView.h"
#include "gui/Question.h"
#include "panels/instruments/AttitudeIndicator.h"
#include "panels/instruments/Compass.h"
#include "shell/LayoutWindow.h"

/// Fills the screen while the pilot calibrates the gyroscope and tells how the sensors are installed. Angles
/// count at once, on trial, so that he sees what they do.
class CalibrationScreen {
public:
    CalibrationScreen(Context& context, ISensorFusion& source);

    /// Returns when the pilot is done. The angles are as before unless he has confirmed.
    void run();

private:
    enum class Ending { None, Cancel, Help, Save };

    void fillIn();
    void processEvent(const irr::SEvent& event);
    void OnClick(const irr::gui::IGUIElement* button);
    void askForGyroCalibration();
    void takeTilt();
    void update();
    void render();

    InstallationAngles getEditedAngles() const;
    void showAngle(const char* editBox, double degrees);
    void sendAngles();

    Context& context_;
    ISensorFusion& source_;
    const LayoutWindow layout_;
    const irr::core::recti attitudePlace_, compassPlace_, tabletPlace_;
    AttitudeIndicator attitude_;
    Compass compass_;
    const TabletView tablet_;

    TiltMeter tiltMeter_;
    TiltMeter::Reading tilt_;
    bool isEdited_ = false;   // since the angles were sent
    bool arePilots_ = false;  // what the source tells of its angles may be older, and would undo a tap
    Question gyroQuestion_;
    Ending ending_ = Ending::None;
};
