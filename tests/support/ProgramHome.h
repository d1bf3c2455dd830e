#pragma once

#include <filesystem>
#include <string>

#include "shell/system/defaultSettings.h"
#include "support/TemporaryFolder.h"

/// A fresh installation whose user has chosen what a first start asks for: no sensors, and all data in it.
class ProgramHome : public TemporaryFolder {
public:
    ProgramHome() {
        std::filesystem::create_directory_symlink(AURILON_HOME "/media", path("media"));
        std::filesystem::create_symlink(AURILON_HOME "/aurilon", program);
        for (const char* folder :
             {"data", ".Aurilon/Images", ".Aurilon/Terrain", ".Aurilon/ChartData", ".Aurilon/Logs"})
            std::filesystem::create_directories(path(folder));
        IniFile places;
        for (const char* key : {"Backgrounds", "Terrain", "Data", "Logs"}) places.set("", key, path("/"));
        EXPECT_TRUE(places.save(path("data/data.ini")));
        writeBytes(path("data/preferences.ini"), "settings = 0\nstyle = 0\n");
        writeBytes(path("data/builtInConfig.ini"), "autoSensors = 1\n");
        writeBytes(path("data/aircrafts.ini"), standardAircraftsINI);
        IniFile settings = getStandardConfig();
        settings.set("", "SensorCount", "0");  // 1 is the standard, which has the program ask
        EXPECT_TRUE(settings.save(path("data/config.ini")));
        writeBytes(path("data/3.1_data_created"), "");
    }

    const std::string program = path("aurilon");
};
