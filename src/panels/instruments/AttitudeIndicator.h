#pragma once

#include "panels/instruments/InstrumentFactory.h"
#include "panels/instruments/RoundInstrument.h"

class SensorManager;

/// The artificial horizon.
class AttitudeIndicator final : public RoundInstrument {
public:
    explicit AttitudeIndicator(Context& context);

    std::string getName() const override { return "Attitude Indicator"; }

    /// For an instrument outside of the layout: the colour around the case and, unless null, of an outline.
    void setStyle(irr::video::SColor corners, const irr::video::SColor* outline);

    /// Degrees: nose up and right wing down are positive.
    struct Attitude {
        Trust trust = Trust::None;
        double pitch = 0, roll = 0;
    };
    static Attitude getAttitude(const SensorManager& sensors);

    /// Where the picture of horizon and pitch scale lies, in pixels of an instrument of this size.
    struct Horizon {
        irr::core::vector2df middle;  // between pixels, too, so that it moves smoothly
        irr::core::dimension2di size;
    };
    static Horizon getHorizon(const Attitude& attitude, irr::core::dimension2di instrument);

private:
    Trust drawDial() override;
    void drawHorizon(const Attitude& attitude) const;

    irr::video::ITexture* const skyAndGround_;
    irr::video::ITexture* const horizon_;
    irr::video::ITexture* const bankScale_;
    irr::video::ITexture* const aircraft_;
};

class AttitudeIndicatorFactory final : public InstrumentFactory {
public:
    explicit AttitudeIndicatorFactory(Context& context)
        : InstrumentFactory(context, "AttitudeIndicator", "attitude_preview") {}

private:
    std::unique_ptr<IPanel> createPanel() override { return std::make_unique<AttitudeIndicator>(context_); }
};
