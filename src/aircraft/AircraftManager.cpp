/*
 * Keeps the pilot's aircraft and the index of the current one in memory and in an ini file, with
 * the counts outside the sections and a section A0, A1 and so on for each aircraft. While the
 * setup window is open, the list in memory holds its unconfirmed changes and the file the
 * confirmed state. OK writes the list to the file; closing it otherwise reads the file back.
 * Import and export respect that split, and onChanged_ hears whether saving worked.
 */
#include "aircraft/AircraftManager.h"

#include <algorithm>
#include <utility>

#include "aircraft/windows/AircraftSetupWindow.h"
#include "foundation/files/keptFiles.h"
#include "foundation/files/replaceFile.h"
#include "foundation/text/IniFile.h"

static std::string getSection(std::size_t index) { return "A" + std::to_string(index); }

static std::vector<std::unique_ptr<Aircraft>> readAircrafts(const IniFile& ini) {
    constexpr int mostAircraft = 1000;  // a damaged number must not fill the memory
    const int count = std::min(ini.getInt("", "aircraftCount"), mostAircraft);
    std::vector<std::unique_ptr<Aircraft>> aircrafts;
    for (int i = 0; i < count; ++i) aircrafts.push_back(std::make_unique<Aircraft>(ini, getSection(i)));
    return aircrafts;
}

AircraftManager::AircraftManager(std::string path, ChangeCallback onChanged)
    : path_(std::move(path)), onChanged_(std::move(onChanged)) {
    const IniFile ini(path_);
    extractIniValues(ini);
    // A count that promises more sections than there are shows the damage. Such an aircraft stays
    // in the list, with zeros and empty texts.
    for (int i = 0; i < getAircraftCount(); ++i)
        if (!ini.isSectionAvailable(getSection(i))) reportDamagedFile(path_);
}

AircraftManager::~AircraftManager() = default;

void AircraftManager::extractIniValues(const IniFile& ini) {
    // Destroys the aircraft held so far, so pointers from getAircraft() end here.
    aircrafts_ = readAircrafts(ini);
    // Not checked against the count; getAircraft() returns null for an index that doesn't fit.
    current_ = ini.getInt("", "currentAircraft");
}

Aircraft* AircraftManager::getAircraft(int index) const {
    return index >= 0 && index < getAircraftCount() ? aircrafts_[index].get() : nullptr;
}

// Makes the new one current, but leaves saving to the caller, as removeAircraft() does.
int AircraftManager::addAircraft(std::unique_ptr<Aircraft> aircraft) {
    aircrafts_.push_back(std::move(aircraft));
    current_ = getAircraftCount() - 1;
    return current_;
}

void AircraftManager::removeAircraft(int index) {
    if (!getAircraft(index)) return;
    aircrafts_.erase(aircrafts_.begin() + index);
    // The indices behind the removed one have shifted, so the first becomes current. If none is
    // left, getAircraft(0) gives null.
    current_ = 0;
}

bool AircraftManager::saveAircrafts() const { return replaceFile(path_, toText()); }

/// What the setup window has changed is nobody else's before its OK.
std::string AircraftManager::exportData() const {
    return setupWindow_ ? AircraftManager(path_).toText() : toText();
}

std::string AircraftManager::toText() const {
    // Starts empty, so sections of removed aircraft don't survive a save.
    IniFile ini;
    ini.set("", "aircraftCount", std::to_string(aircrafts_.size()));
    ini.set("", "currentAircraft", std::to_string(current_));
    for (std::size_t i = 0; i < aircrafts_.size(); ++i) aircrafts_[i]->writeToIni(ini, getSection(i));
    return ini.toString();
}

// With the window open a merge happens twice: in the list with the pilot's changes, and in a
// second manager that loads the file, merges and saves. A later cancel then still finds the
// received aircraft in the file. Replacing discards the window's changes anyway and is saved
// directly.
bool AircraftManager::importData(std::string_view text, bool merge) {
    IniFile received;
    received.setFromString(text);
    if (merge)
        for (auto& aircraft : readAircrafts(received)) mergeAircraft(std::move(aircraft));
    else
        extractIniValues(received);
    // Has to follow the change of the list, which the window is rebuilt from.
    rebuildSetupWindow();
    // What the setup window has changed isn't saved before its OK.
    const bool saved =
        merge && setupWindow_ ? AircraftManager(path_).importData(text, merge) : saveAircrafts();
    onChanged_(saved);
    return saved;
}

void AircraftManager::mergeAircraft(std::unique_ptr<Aircraft> received) {
    const auto namesake =
        std::ranges::find(aircrafts_, received->Name, [](const auto& aircraft) { return aircraft->Name; });
    // For a known name only new checklists are taken; speeds and other values stay the pilot's
    // own.
    if (namesake == aircrafts_.end())
        aircrafts_.push_back(std::move(received));
    else
        (*namesake)->mergeCheckLists(*received);
}

// The setup window

void AircraftManager::setSetupVisible(Context& context) {
    setupWindow_ = std::make_unique<AircraftSetupWindow>(context, *this);
}

void AircraftManager::rebuildSetupWindow() {
    if (setupWindow_) setupWindow_->initScreenRelated();
}

void AircraftManager::processEvent(const irr::SEvent& event) {
    if (!setupWindow_) return;
    using enum AircraftSetupWindow::State;
    const auto state = setupWindow_->processEvent(event);
    if (state == Open) return;
    // Closed before the list is read again, which destroys the aircraft the window was working on.
    setupWindow_.reset();
    if (state == Confirmed) return onChanged_(saveAircrafts());
    // Taken before the file replaces the list. If the texts differ, the changes tried in the
    // window are gone now, and listeners must hear of it.
    const std::string tried = toText();
    extractIniValues(IniFile(path_));
    if (toText() != tried) onChanged_(true);
}
