#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "aircraft/Aircraft.h"

class AircraftSetupWindow;
namespace irr {
struct SEvent;
}

/// The pilot's aircraft, one of which is the current one. Whoever needs its values asks for
/// getAircraft(getCurrentAircraftIndex()) each time, keeps no pointer and copes with null. Main thread only.
class AircraftManager {
public:
    /// Called after the setup window's OK, a Cancel that takes something back, and an import, for those who
    /// have copied values. `saved` is false when the file couldn't be written.
    using ChangeCallback = std::function<void(bool saved)>;

    /// `path` is the file that keeps the aircraft. Without it there are none.
    explicit AircraftManager(std::string path, ChangeCallback onChanged = ignoreChange);
    ~AircraftManager();

    int getAircraftCount() const { return static_cast<int>(aircrafts_.size()); }
    /// Null when there is none with that index.
    Aircraft* getAircraft(int index) const;
    /// As the file has it: there may be no such aircraft.
    int getCurrentAircraftIndex() const { return current_; }
    void setCurrentAircraftIndex(int index) { current_ = index; }

    /// Adds it at the end, makes it the current one and returns its index.
    int addAircraft(std::unique_ptr<Aircraft> aircraft);
    /// Makes the first of the others the current one.
    void removeAircraft(int index);

    /// Writes the file, which the changes above and those of an aircraft don't. After a failure it is as it
    /// was.
    [[nodiscard]] bool saveAircrafts() const;

    // All aircraft as one text, that of the file

    std::string exportData() const;
    /// Replaces all aircraft, or with `merge` adds the aircraft and checklists whose names are new. Saves
    /// them. False when that failed. Not while an aircraft is being edited.
    bool importData(std::string_view text, bool merge);

    // The setup window

    void setSetupVisible(Context& context);
    /// Meanwhile the aircraft are what its Cancel may take back: leave them alone.
    bool isSetupVisible() const { return setupWindow_ != nullptr; }
    /// For every event of the main loop. May wait for the user.
    void processEvent(const irr::SEvent& event);
    void OnScreenChanged() { rebuildSetupWindow(); }
    void OnLanguageChanged() { rebuildSetupWindow(); }

private:
    static void ignoreChange(bool) {}
    void extractIniValues(const IniFile& ini);
    std::string toText() const;
    void mergeAircraft(std::unique_ptr<Aircraft> received);
    void rebuildSetupWindow();

    const std::string path_;
    const ChangeCallback onChanged_;
    std::vector<std::unique_ptr<Aircraft>> aircrafts_;
    int current_ = -1;
    std::unique_ptr<AircraftSetupWindow> setupWindow_;  // null while it is closed
};
