#pragma once

#include "panels/instruments/InstrumentFactory.h"
#include "panels/instruments/RoundInstrument.h"

class SensorManager;

/// Shows the smoothed vertical speed on a scale that grows finer towards zero, and as a number.
class VerticalSpeedIndicator final : public RoundInstrument {
public:
    explicit VerticalSpeedIndicator(Context& context);

    std::string getName() const override { return "VerticalSpeedIndicator"; }

    struct Needle {
        Trust trust = Trust::None;
        double feetPerMinute = 0;
        double angle = 0;  // degrees clockwise from the top; 270 is level flight
    };
    static Needle getNeedle(const SensorManager& sensors);

private:
    Trust drawDial() override;

    irr::video::ITexture* const dial_;
    irr::video::ITexture* const needle_;
    DialText readout_;
};

class VerticalSpeedIndicatorFactory final : public InstrumentFactory {
public:
    explicit VerticalSpeedIndicatorFactory(Context& context)
        : InstrumentFactory(context, "VerticalSpeedIndicator", "vsi_preview") {}

private:
    std::unique_ptr<IPanel> createPanel() override {
        return std::make_unique<VerticalSpeedIndicator>(context_);
    }
};
