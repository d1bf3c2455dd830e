/*
 * Replaces the application in tests of the sensor manager. Calls that tell something are kept as
 * texts or counters, which the tests read and clear directly. Calls that ask the user something
 * are answered by onEdit and onChoose, which a test sets beforehand.
 */
#pragma once

#include <functional>
#include <map>
#include <vector>

#include "sensors/core/ISensorHost.h"

/// An application that only remembers what the sensor manager tells it.
class RecordingHost : public ISensorHost {
public:
    struct Message {
        std::wstring text;
        MessageLevel level;
        int timeOutMs;
    };

    // An owner has one message at a time, so a second call replaces the first. messagesSet counts
    // both and does not go down when a message is removed.
    void setMessage(const void* owner, const std::wstring& text, MessageLevel level, int timeOutMs) override {
        messages[owner] = {text, level, timeOutMs};
        ++messagesSet;
    }
    void removeMessage(const void* owner) override { messages.erase(owner); }
    void showError(const std::wstring& text) override { errors.push_back(text); }
    void showNotice(const std::wstring& text) override { notices.push_back(text); }
    void showPlaybackGUI() override { ++playbackWindows; }
    bool editSettings(IniFile& ini, const std::string& section, std::wstring_view description,
                      const std::string&, const SettingsCheck& check) override {
        // Without onEdit, or when it returns false, the user has cancelled and the check is not
        // run. A fault found by the check is recorded as an error and makes the result false, but
        // the changes stay in ini.
        if (!onEdit || !onEdit(ini, section, description)) return false;
        const std::wstring fault = check ? check(ini) : L"";
        if (!fault.empty()) errors.push_back(fault);
        return fault.empty();
    }
    bool chooseSensorConfigOverride(IniFile& settings) override { return onChoose(settings); }
    void trimReceiver(GDL90Trim&, GDL90Flavor, bool isConnected) override {
        ++(isConnected ? trims : refusedTrims);
    }
    OwnAircraft getOwnAircraft() const override { return aircraft; }
    void keepWindowAlive() override {}
    void OnSensorChanged() override { ++sensorChanges; }
    std::string getConfigurationPath() const override { return configurationPath; }

    /// All texts in use, one after the other.
    std::wstring getText() const {
        // The order is that of the owners' addresses, so a text can only be compared as a whole
        // while there is one owner.
        std::wstring all;
        for (const auto& [owner, message] : messages) all += message.text;
        return all;
    }

    std::map<const void*, Message> messages;
    int messagesSet = 0;
    std::vector<std::wstring> errors;
    std::vector<std::wstring> notices;
    int playbackWindows = 0;
    int sensorChanges = 0;
    std::function<bool(IniFile&, const std::string&, std::wstring_view)> onEdit;
    // Declines unless a test sets it. It is called without a test for empty, unlike onEdit, so it
    // must not be set to nullptr.
    std::function<bool(IniFile&)> onChoose = [](IniFile&) { return false; };
    int trims = 0;
    int refusedTrims = 0;
    OwnAircraft aircraft;
    std::string configurationPath;
};
