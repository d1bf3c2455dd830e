#pragma once

#include "foundation/IniFile.h"

// The settings of a new installation, by the file below data/ that they are written to.

/// config.ini: general settings, and the panels of both screen orientations.
IniFile getStandardConfig();

extern const char* const standardCalibrationINI;      ///< calibration.ini
extern const char* const standardExtSensorConfigINI;  ///< extSensorConfig.ini
extern const char* const standardHotspotINI;          ///< hotspot.ini
extern const char* const standardAircraftsINI;        ///< aircrafts.ini
