#pragma once

#include "panels/IPanelFactory.h"

/// Base for panels without any settings of their own.
class NoSetupGUIPanelFactory : public IPanelFactory {
public:
    /// The preview is the path of a picture below media/.
    NoSetupGUIPanelFactory(Context& context, const std::string& preview, const std::string& name);

    std::string getName() const override { return name_; }
    void loadSetupFromIni(const IniFile&, const std::string&) override {}
    bool setup(IniFile&, const std::string&) override { return true; }
    bool hasSettings() const override { return false; }
    void renderPreview(const irr::core::recti& area) override;

private:
    const std::string name_;
    irr::video::ITexture* const preview_;  // the driver's
};
