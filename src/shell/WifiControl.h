#pragma once

#include <string>

#include "foundation/irrlicht.h"

/// The wireless network, as far as a program may touch it: a desktop's user controls it himself.
class WifiControl {
public:
    explicit WifiControl(irr::IrrlichtDevice& device) : device_(device) {}

    /// Shows a box that sends the user to the system's own settings.
    void gotoWifiSettings();

    /// Reaches everybody on the network.
    std::string getIpv4WifiBroadcastAddress() const { return "255.255.255.255"; }

private:
    irr::IrrlichtDevice& device_;
};
