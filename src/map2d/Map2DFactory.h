/*
 * Offers the map to the panel manager as a kind of panel that can be set up, previewed and
 * created.
 */
#pragma once

#include "map2d/MapOptions.h"
#include "panels/IPanelFactory.h"

class Map2DFactory final : public IPanelFactory {
public:
    explicit Map2DFactory(Context& context);

    std::string getName() const override;
    // Has to come before createPanel(), which uses the section read last, or default options when
    // none was.
    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool setup(IniFile& ini, const std::string& section) override;
    IniFile::Section getPreset(IPanel::OptimizedSettings settings) const override;
    void renderPreview(const irr::core::recti& area) override;

private:
    std::unique_ptr<IPanel> createPanel() override;

    irr::video::ITexture* const preview_;  // the driver's
    MapOptions options_;                   // of the next panel
};
