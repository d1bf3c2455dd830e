#include "shell/system/firstData.h"

#include <sys/stat.h>

#include <cstdio>

#include "foundation/files/files.h"
#include "foundation/files/keptFiles.h"
#include "foundation/files/replaceFile.h"
#include "shell/system/defaultSettings.h"

/// The name of this file holds the version of the first data: a later one writes its data again.
constexpr char firstDataMarker[] = "data/3.1_data_created";

bool hasFirstData(const std::string& appHome) {
    const std::string marker = appHome + firstDataMarker;
    std::printf("apphome: %s ss: %s\n", appHome.c_str(), marker.c_str());
    return fileExist(marker);
}

bool createFirstData(const std::string& appHome, const IniFile& configuration,
                     const std::function<bool()>& chooseLocations) {
    for (const char* folder : {"data", "customElements", "Screenshots", "data/Packages"})
        mkdir((appHome + folder).c_str(), 0770);
    const std::string data = appHome + "data/";
    std::remove((data + "recent").c_str());

    if (IniFile(data + "config.ini").toString() != configuration.toString()) keepFile(data + "config.ini");

    // The marker comes last, so that after any failure the next start tries again.
    return replaceFile(data + "calibration.ini", standardCalibrationINI) &&
           configuration.save(data + "config.ini") &&
           replaceFile(data + "extSensorConfig.ini", standardExtSensorConfigINI) &&
           replaceFile(data + "hotspot.ini", standardHotspotINI) &&
           (fileExist(data + "aircrafts.ini") || replaceFile(data + "aircrafts.ini", standardAircraftsINI)) &&
           (fileExist(data + "data.ini") || chooseLocations()) && replaceFile(appHome + firstDataMarker, "");
}
