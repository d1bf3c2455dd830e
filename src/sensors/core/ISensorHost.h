#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

class IniFile;
enum class GDL90Flavor;
struct GDL90Trim;

/// What the sensor manager and the sensors need of the application around them.
class ISensorHost {
public:
    /// How urgent a message is. The numbers are those of the message line.
    enum MessageLevel { GREEN, GREY, YELLOW, RED };

    struct OwnAircraft {
        std::int64_t icaoAddress = -1;  // -1: none
        std::string callsign;           // may be empty
    };

    virtual ~ISensorHost() = default;

    /// Shows a text until the time is over, for ever when it is negative. It replaces the owner's earlier
    /// one; the owner is any address of the caller's own.
    virtual void setMessage(const void* owner, const std::wstring& text, MessageLevel level,
                            int timeOutMs) = 0;
    virtual void removeMessage(const void* owner) = 0;

    /// Shows a box with the text, which the user has to close.
    virtual void showError(const std::wstring& text) = 0;
    /// The same for what is no error.
    virtual void showNotice(const std::wstring& text) = 0;

    /// Opens the window that controls the playback of recorded flights, and returns at once.
    virtual void showPlaybackGUI() = 0;

    /// Says what is wrong with the settings that the user wants, or nothing.
    using SettingsCheck = std::function<std::wstring(const IniFile& wanted)>;
    /// Lets the user edit a section in a form, for whose description see IniEntry::parse(). Its help button
    /// opens the page. False when cancelled.
    virtual bool editSettings(IniFile& ini, const std::string& section, std::wstring_view description,
                              const std::string& helpPage, const SettingsCheck& check) = 0;

    /// Lets the pilot choose a sensor profile, which changes the settings and stores them. False when he
    /// keeps his last ones.
    [[nodiscard]] virtual bool chooseSensorConfigOverride(IniFile& settings) = 0;

    /// Lets the pilot change what a GDL90 receiver's data are corrected by, or says that it isn't connected.
    virtual void trimReceiver(GDL90Trim& trim, GDL90Flavor flavor, bool isConnected) = 0;

    virtual OwnAircraft getOwnAircraft() const = 0;

    /// Called between sensors that may each take a while to start.
    virtual void keepWindowAlive() = 0;

    /// New sensors have been loaded, and the sources of all data with them.
    virtual void OnSensorChanged() = 0;

    /// The file of the settings.
    virtual std::string getConfigurationPath() const = 0;
};
