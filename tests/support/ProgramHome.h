#pragma once

#include <filesystem>
#include <string>

#include "foundation/IniFile.h"
#include "support/TemporaryFolder.h"

/// A fresh installation whose user has chosen to keep all data in it, so that no start asks for anything.
class ProgramHome : public TemporaryFolder {
public:
    ProgramHome() {
        std::filesystem::create_directory_symlink(AURILON_HOME "/media", path("media"));
        std::filesystem::create_symlink(AURILON_HOME "/aurilon", program);
        std::filesystem::create_directory(path("data"));
        IniFile places;
        for (const char* key : {"Backgrounds", "Terrain", "Data", "Logs"}) places.set("", key, path("/"));
        EXPECT_TRUE(places.save(path("data/data.ini")));
    }

    const std::string program = path("aurilon");
};
