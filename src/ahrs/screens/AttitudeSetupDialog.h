#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "ahrs/estimators/IRotationEstimationFactory.h"
#include "ahrs/screens/CoverWindow.h"

class IniFile;

/// Fills the screen with the settings of the fusion engine.
class AttitudeSetupDialog {
public:
    AttitudeSetupDialog(Context& context, const RotationEstimationFactories& estimators);

    /// Waits for the user. True when he has confirmed: then the section has the new values.
    bool run(IniFile& ini, const std::string& section);

private:
    /// Between two x in pixels; row 1 is the first below the title.
    irr::core::recti getPlace(int row, double left, double right) const;
    void addLabel(const wchar_t* text, const irr::core::recti& place, irr::gui::EGUI_ALIGNMENT alignment);
    void addField(std::string_view key, const irr::core::recti& place);
    void addControls();
    void addModes(const RotationEstimationFactories& estimators);
    irr::gui::IGUIButton* addButton(const wchar_t* caption, int column, int style);

    void load(const IniFile& ini, const std::string& section);
    void store(IniFile& ini, const std::string& section) const;
    void processEvent(const irr::SEvent& event);
    void followFilterBox();

    Context& context_;
    irr::gui::IGUIEnvironment& gui_;
    const CoverWindow window_;
    const int rowHeight_;

    // The window's
    std::map<std::string_view, irr::gui::IGUIEditBox*> fields_;  // by their keys
    irr::gui::IGUIComboBox* modes_ = nullptr;
    irr::gui::IGUICheckBox* useFilter_ = nullptr;
    irr::gui::IGUIButton* cancel_ = nullptr;
    irr::gui::IGUIButton* help_ = nullptr;
    irr::gui::IGUIButton* ok_ = nullptr;

    std::optional<bool> isConfirmed_;
};
