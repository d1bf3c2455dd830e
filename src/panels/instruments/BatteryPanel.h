#pragma once

#include <optional>

#include "panels/instruments/InstrumentFactory.h"
#include "sensors/core/BatteryWatch.h"

class Drawer2D;

/// The battery of the computer: how full it is, by length and colour. A tap tells more.
class BatteryPanel final : public IPanel {
public:
    explicit BatteryPanel(Context& context);

    std::string getName() const override { return "BatteryPanel"; }
    void render(const irr::core::recti& area) override;
    bool processEvent(const irr::SEvent& event) override;
    void OnPageChange() override {}

    struct Battery {
        BatteryWatch::State state = BatteryWatch::NO_BATTERY;
        double fill = 0;                             // from 0 to 1
        std::optional<double> chargePerSecond = {};  // of the whole battery, once it was measured
        double measurementAge = 0;                   // seconds
    };
    void draw(const irr::core::recti& area, const Battery& battery);
    static std::wstring describe(const Battery& battery);

private:
    Battery getBattery() const;

    Context& context_;
    Drawer2D& drawer_;
    irr::video::ITexture* const shadow_;
    irr::video::ITexture* const body_;
    irr::video::ITexture* const light_;
    irr::video::ITexture* const unknown_;
    irr::video::ITexture* const charging_;
    irr::core::recti area_;  // where the battery was drawn last
};

class BatteryPanelFactory final : public IPanelFactory {
public:
    explicit BatteryPanelFactory(Context& context) : IPanelFactory(context), preview_(context) {}

    std::string getName() const override { return "BatteryPanel"; }
    void loadSetupFromIni(const IniFile&, const std::string&) override {}
    bool setup(IniFile& ini, const std::string& section) override;
    bool hasSettings() const override { return false; }
    void renderPreview(const irr::core::recti& area) override { preview_.draw(area, {}); }

private:
    std::unique_ptr<IPanel> createPanel() override { return std::make_unique<BatteryPanel>(context_); }

    BatteryPanel preview_;
};
