#pragma once

#include "panels/INavigation.h"
#include "panels/IPanelFactory.h"
#include "sensors/core/ISensor.h"

class Drawer2D;

/// Its colour tells how far the sensors can be relied on, or whether the aircraft keeps what the procedure
/// demands: green, yellow, or red. A lamp that watches nothing is white. A tap on the lamp of the sensors
/// lists them.
class WarningLamp final : public IPanel {
public:
    enum WarningType { DEFAULTSENSORS, ALTITUDE, COURSE, SPEED };

    WarningLamp(Context& context, const INavigation& navigation, WarningType type);

    std::string getName() const override { return "WarningLamp"; }
    void render(const irr::core::recti& area) override;
    bool processEvent(const irr::SEvent& event) override;
    void OnPageChange() override {}

    /// What the lamp looks like: a face that takes any colour, and what lies over it.
    class Picture {
    public:
        Picture(Context& context, WarningType type);
        void draw(const irr::core::recti& square, irr::video::SColor color) const;

    private:
        Drawer2D* drawer_;
        irr::video::ITexture* face_;
        irr::video::ITexture* gloss_;  // null for lamps with a sign
    };

private:
    irr::video::SColor getColor() const;
    std::wstring getSensorList() const;

    Context& context_;
    const INavigation& navigation_;
    const WarningType type_;
    const Picture picture_;
    irr::core::recti square_;  // where the lamp was drawn last
};

class WarningLampFactory final : public IPanelFactory {
public:
    /// `navigation` outlives the panels.
    WarningLampFactory(Context& context, const INavigation& navigation)
        : IPanelFactory(context), navigation_(navigation), preview_(context, WarningLamp::DEFAULTSENSORS) {}

    std::string getName() const override { return "WarningLamp"; }
    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool setup(IniFile& ini, const std::string& section) override;
    void renderPreview(const irr::core::recti& area) override;

private:
    std::unique_ptr<IPanel> createPanel() override {
        return std::make_unique<WarningLamp>(context_, navigation_, type_);
    }

    const INavigation& navigation_;
    WarningLamp::WarningType type_ = WarningLamp::DEFAULTSENSORS;
    WarningLamp::Picture preview_;
};
