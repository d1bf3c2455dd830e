#include "aircraft/AircraftManager.h"

#include <algorithm>
#include <utility>

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"

static std::string getSection(std::size_t index) { return "A" + std::to_string(index); }

AircraftManager::AircraftManager(std::string path) : path_(std::move(path)) {
    extractIniValues(IniFile(path_));
}

void AircraftManager::extractIniValues(const IniFile& ini) {
    constexpr int mostAircraft = 1000;  // a damaged number must not fill the memory
    const int count = std::min(convertStringTo<int>(ini.get("", "aircraftCount")), mostAircraft);
    aircrafts_.clear();
    for (int i = 0; i < count; ++i) aircrafts_.push_back(std::make_unique<Aircraft>(ini, getSection(i)));
    current_ = convertStringTo<int>(ini.get("", "currentAircraft"));
}

Aircraft* AircraftManager::getAircraft(int index) const {
    return index >= 0 && index < getAircraftCount() ? aircrafts_[index].get() : nullptr;
}

int AircraftManager::addAircraft(std::unique_ptr<Aircraft> aircraft) {
    aircrafts_.push_back(std::move(aircraft));
    current_ = getAircraftCount() - 1;
    return current_;
}

void AircraftManager::removeAircraft(int index) {
    if (!getAircraft(index)) return;
    aircrafts_.erase(aircrafts_.begin() + index);
    current_ = 0;
}

void AircraftManager::saveAircrafts() const {
    IniFile ini;
    ini.set("", "aircraftCount", std::to_string(aircrafts_.size()));
    ini.set("", "currentAircraft", std::to_string(current_));
    for (std::size_t i = 0; i < aircrafts_.size(); ++i) aircrafts_[i]->writeToIni(ini, getSection(i));
    std::ignore = ini.save(path_);
}
