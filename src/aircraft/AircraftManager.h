#pragma once

#include <memory>
#include <string>
#include <vector>

#include "aircraft/Aircraft.h"

/// The pilot's aircraft, one of which is the current one. Whoever needs its values asks for
/// getAircraft(getCurrentAircraftIndex()) each time, keeps no pointer and copes with null. Main thread only.
class AircraftManager {
public:
    /// `path` is the file that keeps the aircraft. Without it there are none.
    explicit AircraftManager(std::string path);

    int getAircraftCount() const { return static_cast<int>(aircrafts_.size()); }
    /// Null when there is none with that index.
    Aircraft* getAircraft(int index) const;
    /// As the file has it: there may be no such aircraft.
    int getCurrentAircraftIndex() const { return current_; }

    /// Adds it at the end, makes it the current one and returns its index.
    int addAircraft(std::unique_ptr<Aircraft> aircraft);
    /// Makes the first of the others the current one.
    void removeAircraft(int index);

    /// Writes the file. Nobody else does after a change of an aircraft.
    void saveAircrafts() const;

private:
    void extractIniValues(const IniFile& ini);

    const std::string path_;
    std::vector<std::unique_ptr<Aircraft>> aircrafts_;
    int current_ = -1;
};
