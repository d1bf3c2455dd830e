#pragma once

#include "panels/IPanelFactory.h"
#include "view3d/ViewOptions.h"

class Map3DFactory final : public IPanelFactory {
public:
    explicit Map3DFactory(Context& context);

    std::string getName() const override;
    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool setup(IniFile& ini, const std::string& section) override;
    IniFile::Section getPreset(IPanel::OptimizedSettings settings) const override {
        return ViewSwitches::getPreset(settings);
    }
    void renderPreview(const irr::core::recti& area) override;

private:
    std::unique_ptr<IPanel> createPanel() override;

    irr::video::ITexture* const preview_;  // the driver's
    ViewSetup next_;
};
