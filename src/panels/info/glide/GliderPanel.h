#pragma once

#include "charts/chartElementId.h"
#include "panels/IPanelFactory.h"
#include "panels/PanelText.h"
#include "panels/info/glide/GlideComputer.h"

/// The glide computer, as a table of coloured cells.
class GliderPanel final : public IPanel {
public:
    using UNITS = GlideComputer::UNITS;

    GliderPanel(Context& context, UNITS units, int averageTimeSpanMs);

    std::string getName() const override { return "GliderPanel"; }
    void render(const irr::core::recti& area) override;
    bool processEvent(const irr::SEvent&) override { return true; }
    void OnPageChange() override {}
    void OnChartChanged() override { namedElementId_ = noChartElement; }

    const GlideComputer& getComputer() const { return computer_; }

private:
    void readSensors(GlideComputer::Inputs& inputs) const;
    void readDestination(GlideComputer::Inputs& inputs);
    void drawCell(const irr::core::recti& area, int row, int column);

    Context& context_;
    GlideComputer computer_;
    PanelText text_;
    int namedElementId_ = noChartElement;
    std::wstring elementName_;
};

class GliderPanelFactory final : public IPanelFactory {
public:
    explicit GliderPanelFactory(Context& context);

    std::string getName() const override { return "GliderPanel"; }
    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    /// Also asks for two colours, which layouts keep but the table doesn't use.
    bool setup(IniFile& ini, const std::string& section) override;
    void renderPreview(const irr::core::recti& area) override;

private:
    std::unique_ptr<IPanel> createPanel() override;

    irr::video::ITexture* const preview_;
    GliderPanel::UNITS units_ = GlideComputer::FeetAndKnots;
    int averageTimeSpanMs_ = 60000;
};
