#pragma once

#include "panels/instruments/InstrumentFactory.h"
#include "panels/instruments/RoundInstrument.h"

class SensorManager;

/// Shows the load factor.
class GMeter final : public RoundInstrument {
public:
    explicit GMeter(Context& context);

    std::string getName() const override { return "G-Meter"; }

    struct Needle {
        Trust trust = Trust::None;
        double g = 0;      // 1 in level flight
        double angle = 0;  // degrees clockwise from the top
    };
    static Needle getNeedle(const SensorManager& sensors);

private:
    Trust drawDial() override;

    irr::video::ITexture* const dial_;
    irr::video::ITexture* const needle_;
    DialText readout_;
};

class GMeterFactory final : public InstrumentFactory {
public:
    explicit GMeterFactory(Context& context) : InstrumentFactory(context, "G-Meter", "acc_preview") {}

    bool setup(IniFile& ini, const std::string& section) override;

private:
    std::unique_ptr<IPanel> createPanel() override { return std::make_unique<GMeter>(context_); }
};
