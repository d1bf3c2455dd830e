/*
 * The factory holds the settings, and each panel gets its own copy of colour and type at creation,
 * while both refer to the same context and navigation. From then on the panel depends only on its
 * SegmentValue for what it shows, and it takes no part in events.
 */
#pragma once

#include "graphics/skin/ButtonTexture.h"
#include "panels/IPanelFactory.h"
#include "panels/info/SegmentValue.h"
#include "panels/instruments/DialText.h"

/// A coloured box with one value in large type, and what it is.
class OneSegmentPanel final : public IPanel {
public:
    using SegmentType = SegmentValue::Type;

    OneSegmentPanel(Context& context, const INavigation& navigation, irr::video::SColor colour,
                    SegmentType type);

    std::string getName() const override { return "OneSegmentPanel"; }
    void render(const irr::core::recti& area) override;
    bool processEvent(const irr::SEvent&) override { return true; }
    void OnPageChange() override {}

private:
    Context& context_;
    // Fixed for the panel's life: a setup loaded later affects only panels created after it.
    const irr::video::SColor colour_;
    const ButtonTexture box_;
    irr::video::ITexture* const cross_;
    SegmentValue segment_;
    DialText label_;
    DialText value_;
};

class OneSegmentPanelFactory final : public IPanelFactory {
public:
    /// `navigation` outlives the panels.
    OneSegmentPanelFactory(Context& context, const INavigation& navigation);

    std::string getName() const override { return "OneSegmentPanel"; }
    void loadSetupFromIni(const IniFile& ini, const std::string& section) override;
    bool setup(IniFile& ini, const std::string& section) override;
    void renderPreview(const irr::core::recti& area) override;

private:
    std::unique_ptr<IPanel> createPanel() override;

    const INavigation& navigation_;
    irr::video::ITexture* const preview_;
    // Opaque dark blue, in the order alpha, red, green, blue, until loadSetupFromIni replaces it.
    irr::video::SColor colour_{255, 0, 0, 128};
    OneSegmentPanel::SegmentType type_ = SegmentValue::HEADING;
};
