#include "sensors/core/sensorSettings.h"

#include <algorithm>

#include "foundation/text/strings.h"
#include "sensors/records/ISensorData.h"

static std::string getSourceKey(int type) { return "D" + convertToString(type); }

std::string getSensorSection(int sensor) { return "S" + convertToString(sensor); }

int getSensorCount(const IniFile& ini) {
    constexpr int mostSensors = 1000;  // a damaged number must not fill the memory
    return std::min(ini.getInt("", "SensorCount"), mostSensors);
}

void setSensorCount(IniFile& ini, int count) { ini.set("", "SensorCount", convertToString(count)); }

int getSource(const IniFile& ini, int type) { return ini.getInt("", getSourceKey(type)); }

void setSource(IniFile& ini, int type, int sensor) {
    ini.set("", getSourceKey(type), convertToString(sensor));
}

void setFactory(IniFile& ini, int sensor, int factoryIndex, const std::string& factoryName) {
    const std::string section = getSensorSection(sensor);
    ini.set(section, "FactoryIndex", convertToString(factoryIndex));
    ini.set(section, "FactoryName", factoryName);
}

bool areForSameSensor(const IniFile::Section& one, const IniFile::Section& other) {
    constexpr char factory[] = "FactoryIndex";
    return one.contains(factory) == other.contains(factory) &&
           std::ranges::all_of(one, [&](const auto& entry) {
               const auto found = other.find(entry.first);
               return found == other.end() || found->second == entry.second;
           });
}

/// Where the same sensor stands again; 0 when it doesn't.
static int findTwin(const IniFile& ini, int sensor, int count) {
    const IniFile::Section& settings = ini.getSection(getSensorSection(sensor));
    for (int other = 1; other < count; ++other)
        if (other != sensor && areForSameSensor(ini.getSection(getSensorSection(other)), settings))
            return other;
    return 0;
}

void removeSensor(IniFile& ini, int sensor, int count) {
    const int twin = findTwin(ini, sensor, count);
    ini.removeSection(getSensorSection(sensor));
    for (int i = sensor + 1; i < count; ++i) ini.moveSection(getSensorSection(i), getSensorSection(i - 1));
    setSensorCount(ini, count - 1);
    for (int type = 0; type < ISensorData::typeCount; ++type) {
        const int former = getSource(ini, type);
        const int source = former == sensor ? twin : former;
        if (former >= sensor) setSource(ini, type, source > sensor ? source - 1 : source);
    }
}

void keepOnlySensor(IniFile& ini, int sensor) {
    for (int i = 0; i < sensor; ++i) ini.removeSection(getSensorSection(i));
    if (sensor != 1) ini.moveSection(getSensorSection(sensor), getSensorSection(1));
    setSensorCount(ini, 2);
    for (int type = 0; type < ISensorData::typeCount; ++type) setSource(ini, type, 0);
}

void deleteAllSensorConfigs(IniFile& ini) {
    const int count = getSensorCount(ini);
    for (int i = 0; i < count; ++i) ini.removeSection(getSensorSection(i));
    setSensorCount(ini, 1);
}
