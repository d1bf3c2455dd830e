#pragma once

#include "panels/instruments/InstrumentFactory.h"
#include "panels/instruments/RoundInstrument.h"

/// A turn coordinator: an aircraft that banks with the rate of turn over a ball that shows the slip.
class TurnRateIndicator final : public RoundInstrument {
public:
    TurnRateIndicator(Context& context, bool drawText);

    std::string getName() const override { return "TurnCoordinator"; }

    /// How far the aircraft is turned clockwise, in degrees. `turnRate` is in degrees a second.
    static double getBank(double turnRate);
    /// How far the ball is off the middle, in widths of the instrument. See TurnAndSlip for `slip`.
    static double getBallOffset(double slip);

private:
    Trust drawDial() override;

    const bool drawText_;
    irr::video::ITexture* const dial_;
    irr::video::ITexture* const ball_;
    irr::video::ITexture* const aircraft_;
    DialText readout_;
};

class TurnRateIndicatorFactory final : public InstrumentFactory {
public:
    explicit TurnRateIndicatorFactory(Context& context)
        : InstrumentFactory(context, "TurnCoordinator", "turn_preview") {}

    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool setup(IniFile& ini, const std::string& section) override;
    bool hasSettings() const override { return true; }

private:
    std::unique_ptr<IPanel> createPanel() override {
        return std::make_unique<TurnRateIndicator>(context_, drawText_);
    }

    bool drawText_ = true;
};
