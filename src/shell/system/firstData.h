#pragma once

#include <functional>
#include <string>

class IniFile;

// What the first start writes into the program's folder, `appHome`, which ends in '/'.

bool hasFirstData(const std::string& appHome);

/// Replaces all settings of an earlier version but the aircraft and the places of the data. When those aren't
/// known, `chooseLocations` has to write them to data/data.ini. False when anything failed; the next start
/// then tries again.
bool createFirstData(const std::string& appHome, const IniFile& configuration,
                     const std::function<bool()>& chooseLocations);
