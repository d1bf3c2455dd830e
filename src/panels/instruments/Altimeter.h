#pragma once

#include <functional>

#include "panels/instruments/InstrumentFactory.h"
#include "panels/instruments/RoundInstrument.h"

class SensorManager;
namespace units {
class UnitConverter;
}

/// Shows the altitude in the user's unit with three hands, and what the altimeter is set to. A tap lets the
/// pilot set it.
class Altimeter final : public RoundInstrument {
public:
    Altimeter(Context& context, std::function<void()> showSettings);

    std::string getName() const override { return "Altimeter"; }
    bool processEvent(const irr::SEvent& event) override;
    void OnPageChange() override { square_ = {}; }

    /// How far the hands are turned, in degrees clockwise.
    struct Hands {
        Trust trust = Trust::None;
        double hundreds = 0, thousands = 0, tenThousands = 0;
    };
    static Hands getHands(const SensorManager& sensors, const units::UnitConverter& unitConverter);

private:
    /// What the text of the setting depends on.
    struct Setting {
        bool byHand = false;
        double pressure = 0;
        int unit = -1;
        bool operator==(const Setting&) const = default;
    };

    Trust drawDial() override;
    void updateSetting();

    const std::function<void()> showSettings_;
    irr::video::ITexture* const dial_;
    irr::video::ITexture* const tenThousands_;
    irr::video::ITexture* const thousands_;
    irr::video::ITexture* const hundreds_;
    Setting setting_;
    DialText settingText_;
};

class AltimeterFactory final : public InstrumentFactory {
public:
    /// `showSettings` lets the pilot set the altimeter.
    AltimeterFactory(Context& context, std::function<void()> showSettings)
        : InstrumentFactory(context, "Altimeter", "alt_preview"), showSettings_(std::move(showSettings)) {}

private:
    std::unique_ptr<IPanel> createPanel() override {
        return std::make_unique<Altimeter>(context_, showSettings_);
    }

    const std::function<void()> showSettings_;
};
