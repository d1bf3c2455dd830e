#pragma once

#include "panels/IPanelFactory.h"

/// Base for the factories of instruments.
class InstrumentFactory : public IPanelFactory {
public:
    /// `preview` is one of the pictures below media/, a square.
    InstrumentFactory(Context& context, std::string name, const std::string& preview);

    std::string getName() const override { return name_; }
    void loadSetupFromIni(const IniFile&, const std::string&) override {}
    /// Without settings of its own, an instrument only notes that it reads one sensor.
    bool setup(IniFile& ini, const std::string& section) override;
    bool hasSettings() const override { return false; }
    void renderPreview(const irr::core::recti& area) override;

private:
    const std::string name_;
    irr::video::ITexture* const preview_;
};
