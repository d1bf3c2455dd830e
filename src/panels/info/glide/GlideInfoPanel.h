#pragma once

#include "graphics/skin/ButtonTexture.h"
#include "gui/dialogs/inputWindow.h"
#include "panels/IPanelFactory.h"
#include "panels/PanelText.h"
#include "panels/info/glide/GlideInfo.h"

/// A coloured box that tells how high the aircraft would arrive at its target: at the glide ratio on the
/// button, which the pilot may change, and at the one measured.
class GlideInfoPanel final : public IPanel {
public:
    GlideInfoPanel(Context& context, irr::video::SColor colour);
    ~GlideInfoPanel() override;

    std::string getName() const override { return "GlideInfo"; }
    void render(const irr::core::recti& area) override;
    bool processEvent(const irr::SEvent& event) override;
    void OnPageChange() override { OnHideGUI(); }
    void OnHideGUI() override;

    /// As of the last frame.
    const GlideInfo::Texts& getTexts() const { return info_.getTexts(); }

private:
    void drawArrival(const GlideInfo::Arrival& arrival, const irr::core::recti& box);
    GlideInfo::Inputs readInputs() const;
    int getInverseGlideRatio() const;
    void showInputWindow();
    void hideInputWindow();

    Context& context_;
    irr::gui::IGUIEnvironment& gui_;
    const irr::video::SColor colour_;
    const ButtonTexture box_;
    PanelText text_;
    GlideInfo info_;
    int userRatio_ = 0;  // 0: the aircraft's

    // They belong to the user interface
    irr::gui::IGUIButton* const ratioButton_;
    const InputWindow input_;
};

class GlideInfoPanelFactory final : public IPanelFactory {
public:
    explicit GlideInfoPanelFactory(Context& context);

    std::string getName() const override { return "GlideInfoPanel"; }
    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool setup(IniFile& ini, const std::string& section) override;
    void renderPreview(const irr::core::recti& area) override;

private:
    std::unique_ptr<IPanel> createPanel() override;

    irr::video::ITexture* const preview_;
    irr::video::SColor colour_{255, 0, 0, 128};
};
