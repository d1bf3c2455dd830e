#pragma once

#include "panels/instruments/InstrumentFactory.h"
#include "panels/instruments/RoundInstrument.h"
#include "panels/instruments/SpeedDial.h"

class Aircraft;
class SensorManager;

/// Shows the airspeed between the limits of the aircraft, or the ground speed when that is all there is.
class SpeedIndicator final : public RoundInstrument {
public:
    /// The speeds of the dial are in knots.
    SpeedIndicator(Context& context, const SpeedDial& dial);
    ~SpeedIndicator() override;

    std::string getName() const override { return "Ground/AirSpeedIndicator"; }

    struct Speed {
        Trust trust = Trust::None;
        double knots = 0;
        bool overGround = false;
    };
    static Speed getSpeed(const SensorManager& sensors);

private:
    Trust drawDial() override;
    void updateDialPicture();
    double getUnitsPerKnot() const;

    const SpeedDial dial_;  // in the unit that the user had when the instrument was made
    irr::video::ITexture* const needle_;
    irr::video::ITexture* dialPicture_ = nullptr;  // ours; as large as it was last drawn
    DialText groundSpeed_;
};

class SpeedIndicatorFactory final : public InstrumentFactory {
public:
    explicit SpeedIndicatorFactory(Context& context)
        : InstrumentFactory(context, "Ground/AirSpeedIndicator", "speed_preview") {}

    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool setup(IniFile& ini, const std::string& section) override;
    bool hasSettings() const override { return true; }

    /// What the dial looks like for an aircraft; null for an unknown one. In knots.
    static SpeedDial getDial(const Aircraft* aircraft);

private:
    std::unique_ptr<IPanel> createPanel() override;

    double exponent_ = 1;
    int labelStep_ = 20;
};
