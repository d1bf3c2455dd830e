#pragma once

#include <string>

#include "foundation/text/IniFile.h"

// The settings of a new installation, by the file below data/ that they are written to.

/// config.ini: general settings, and the panels of both screen orientations.
IniFile getStandardConfig();

/// Whether it has a version and the panels that it counts. A file that was cut off lacks many.
bool isWholeConfig(const IniFile& settings);

/// The version of config.ini, such as "3.1". Settings of any other one are not used.
std::string getSettingsVersion();
bool isCurrent(const IniFile& settings);

extern const char* const standardCalibrationINI;      ///< calibration.ini
extern const char* const standardExtSensorConfigINI;  ///< extSensorConfig.ini
extern const char* const standardHotspotINI;          ///< hotspot.ini
extern const char* const standardAircraftsINI;        ///< aircrafts.ini
