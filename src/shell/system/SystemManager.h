#pragma once

#include <cstdint>
#include <string>

#include "foundation/Counted.h"
#include "foundation/irrlicht.h"
#include "shell/system/DataLocations.h"
#include "shell/system/LocationDialog.h"

class FlexibleFontManager;
class ICommonAppContext;
class Skin;

/// Makes computer and folders fit for all that comes after: checks the memory, installs the skin, writes what
/// the first start finds missing, and knows which device this is.
class SystemManager : public DataLocations {
public:
    /// Finds the program's folder and installs the skin. `programPath` is how the program was called, or
    /// null. The context keeps both before it calls start(), whose dialogs ask it for paths.
    SystemManager(ICommonAppContext& context, FlexibleFontManager& fonts, const char* programPath);
    ~SystemManager();

    /// Returns when all is well. Otherwise shows what is missing until the user closes the window, and ends
    /// the program.
    void start();

    Skin& getSkin() const { return *skin_; }

    /// 128 hexadecimal digits that no other device has.
    const std::string& getDeviceId() const { return deviceId_; }

    /// How the user wants to hold the screen. On a desktop only its own settings turn it: the user is told
    /// so.
    enum ScreenModePreference { Automatic, Landscape, Portrait, Dynamic };
    void setScreenModePreference(ScreenModePreference preference) const;

    /// Replaces data/config.ini by the default configuration. False when it couldn't be written.
    bool writeStandardConfig() const;

    static std::uint64_t getSystemMemory();  // bytes
    /// What to tell the user of a computer with so much memory. Empty when it is enough.
    static std::wstring getMemoryError(std::uint64_t bytes);
    /// What to tell the user when nothing could be saved in the program's folder.
    static std::wstring getSavingError(const std::string& home);
    static int getCPUCoreCount();

private:
    bool createFirstData();
    bool chooseLocations(bool areLost);
    LocationDialog::Choice askForLocations(bool areLost);
    LocationDialog::Choice findKnownPlaces(std::vector<MountPoint>& places) const;
    /// Some boards have theirs only after the login. Ends the program when the user closes the window.
    void waitForNetworkHardware();
    [[noreturn]] void abortInitWithError(const std::wstring& message);

    ICommonAppContext& context_;
    FlexibleFontManager& fonts_;
    irr::IrrlichtDevice& device_;
    const Counted<Skin> skin_;
    std::string deviceId_;
};
