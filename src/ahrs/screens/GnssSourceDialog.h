#pragma once

#include <vector>

#include "ahrs/fusion/IFusionScreens.h"
#include "ahrs/screens/CoverWindow.h"
#include "foundation/text/IniFile.h"

/// Asks whether GNSS comes from the computer itself or from a receiver on Bluetooth.
class GnssSourceDialog {
public:
    /// Starts with the choice in that file.
    GnssSourceDialog(Context& context, std::string configPath);

    /// Waits for a choice that works, and stores it. Nothing when the dialog had to close before.
    std::optional<IFusionScreens::GnssSource> run();

private:
    enum Mode { Internal, Bluetooth, Neither };  // as in the file

    void processEvent(const irr::SEvent& event);
    void confirm();
    Mode getMode() const;
    void store();

    Context& context_;
    const std::string configPath_;
    IniFile config_;
    const CoverWindow cover_;
    LayoutWindow layout_;
    irr::gui::IGUIListBox& list_;
    std::vector<BluetoothDevice> devices_;
    std::optional<IFusionScreens::GnssSource> choice_;
};
