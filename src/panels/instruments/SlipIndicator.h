#pragma once

#include "panels/instruments/DialText.h"
#include "panels/instruments/InstrumentFactory.h"
#include "panels/instruments/TurnAndSlip.h"

/// A flat bar with a ball that shows the slip, and a pointer that shows the rate of turn.
class SlipIndicator final : public IPanel {
public:
    struct Look {
        bool drawText = true;
        irr::video::SColor text{255, 255, 255, 255};
        irr::video::SColor background{64, 128, 128, 128};
    };
    SlipIndicator(Context& context, const Look& look);

    std::string getName() const override { return "Slip/Skid Indicator"; }
    void render(const irr::core::recti& area) override;
    bool processEvent(const irr::SEvent&) override { return true; }
    void OnPageChange() override {}

    /// Where things lie on a panel of a size. Ball and pointer have the same size.
    struct Places {
        Places(irr::core::dimension2di panel, double turnRate, double slip);
        irr::core::recti bar;
        irr::core::dimension2di markSize;
        irr::core::position2di ball;
        irr::core::position2di pointer;
        int pointerMiddle;
    };

private:
    void drawBar(const Places& places, const irr::core::recti& area) const;
    void drawMarks(const Places& places, const irr::core::recti& area, const TurnAndSlip& data) const;
    void drawText(const Places& places, const irr::core::recti& area, double turnRate);

    Context& context_;
    irr::video::IVideoDriver& driver_;
    const Look look_;
    irr::video::ITexture* const bar_;
    irr::video::ITexture* const ball_;
    irr::video::ITexture* const pointer_;
    irr::video::ITexture* const cross_;

    DialText readout_;
};

class SlipIndicatorFactory final : public InstrumentFactory {
public:
    explicit SlipIndicatorFactory(Context& context);

    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool setup(IniFile& ini, const std::string& section) override;
    bool hasSettings() const override { return true; }
    void renderPreview(const irr::core::recti& area) override;

private:
    std::unique_ptr<IPanel> createPanel() override {
        return std::make_unique<SlipIndicator>(context_, look_);
    }

    SlipIndicator::Look look_;
    irr::video::ITexture* const preview_;
};
