#pragma once

#include <string>

#include "foundation/text/IniFile.h"

// How the settings describe the sensors: each has a section of its own, "S1", "S2" and so on, that names its
// factory and holds what that factory has set up. The keys "D0" to "D20" say which sensor is the source of
// each type of data. Sensor 0 is the placeholder.

std::string getSensorSection(int sensor);

/// The placeholder counts. 0, too, means that there is no other one.
int getSensorCount(const IniFile& ini);
void setSensorCount(IniFile& ini, int count);

int getSource(const IniFile& ini, int type);
void setSource(IniFile& ini, int type, int sensor);

/// Makes the sensor one of the factory at that position. What the factory has set up stays.
void setFactory(IniFile& ini, int sensor, int factoryIndex, const std::string& factoryName);

/// Whether two sections stand for the same sensor. Keys may have come or gone when the settings were written
/// anew, but none has another value.
bool areForSameSensor(const IniFile::Section& one, const IniFile::Section& other);

/// Takes one of `count` sensors out. The later ones move up. What it was the source of comes from the same
/// sensor where that stands there twice; else it has none.
void removeSensor(IniFile& ini, int sensor, int count);

/// Leaves no other sensor. It gets the number 1 and is the source of nothing yet.
void keepOnlySensor(IniFile& ini, int sensor);

/// Leaves only the placeholder. The keys of the sources stay.
void deleteAllSensorConfigs(IniFile& ini);
