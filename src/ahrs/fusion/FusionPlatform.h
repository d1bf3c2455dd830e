#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "ahrs/FusionSettings.h"
#include "ahrs/fusion/IFusionScreens.h"
#include "ahrs/sources/RawSources.h"
#include "foundation/clock.h"
#include "foundation/threads/threads.h"

/// The sensors of this computer, behind a receiver on Bluetooth if there is one.
RawSources openRawSources(const FusionSettings& settings, const std::optional<BluetoothDevice>& receiver);

/// What the fusion engine needs from outside; by default this computer's clock, sensors and threads.
struct FusionPlatform {
    /// Shows a text on the screen, or on the console when there is none.
    void printMessage(const std::wstring& text) const;
    void notifyConfigSaved() const;

    std::string calibrationPath;
    std::string extSensorConfigPath;
    double screenOrientationRoll = 0;  // radians

    std::unique_ptr<IFusionScreens> screens;  // may be null
    std::function<void()> OnConfigSaved;      // may be null

    // Called by both threads.
    std::function<double()> getSecs = ::getSecs;
    std::function<void(std::uint32_t ms)> delay = ::delay;

    std::function<decltype(openRawSources)> openSources = openRawSources;
    std::function<decltype(::createThread)> createThread = ::createThread;
};
