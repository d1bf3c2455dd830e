#pragma once

#include <optional>
#include <string>

#include "net/bluetooth/BluetoothDevice.h"

/// What the fusion engine shows and asks, on the main thread.
class IFusionScreens {
public:
    struct GnssSource {
        std::optional<BluetoothDevice> receiver;  // none for the internal one
    };

    virtual ~IFusionScreens() = default;

    /// Asks the user and keeps the answer in the file. Nothing when the dialog had to close without one.
    virtual std::optional<GnssSource> askForGnssSource(const std::string& extSensorConfigPath) = 0;

    /// One frame with nothing but the text.
    virtual void printMessage(const std::wstring& text) = 0;
    virtual void keepWindowAlive() = 0;

    /// A box that the user has to close.
    virtual void showError(const std::wstring& text) = 0;
};
