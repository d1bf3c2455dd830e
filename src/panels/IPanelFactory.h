#pragma once

#include <memory>
#include <string>

#include "foundation/text/IniFile.h"
#include "panels/IPanel.h"

class Context;

/// Makes panels of one kind.
class IPanelFactory {
public:
    explicit IPanelFactory(Context& context) : context_(context) {}
    virtual ~IPanelFactory() = default;
    IPanelFactory(const IPanelFactory&) = delete;
    IPanelFactory& operator=(const IPanelFactory&) = delete;

    /// As users see it and layouts store it.
    virtual std::string getName() const = 0;

    /// Reads what the next panel shall be like from its section of the layout.
    virtual void loadSetupFromIni(const IniFile& ini, const std::string& section) = 0;

    /// A new panel, as the section read last describes it.
    std::unique_ptr<IPanel> Create() {
        std::unique_ptr<IPanel> panel = createPanel();
        panel->factory_ = this;
        return panel;
    }

    /// Lets the user choose the settings of one panel and writes them into its section. False when the user
    /// has cancelled.
    virtual bool setup(IniFile& ini, const std::string& section) = 0;

    /// False when setup() has nothing to ask.
    virtual bool hasSettings() const { return true; }

    /// The keys that these settings give every panel of the kind, whatever its section says.
    virtual IniFile::Section getPreset(IPanel::OptimizedSettings /*settings*/) const { return {}; }

    /// Draws a picture of what such panels look like.
    virtual void renderPreview(const irr::core::recti& area) = 0;

protected:
    virtual std::unique_ptr<IPanel> createPanel() = 0;

    Context& context_;
};
