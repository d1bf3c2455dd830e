#pragma once

#include <optional>
#include <span>

#include "foundation/irrlicht.h"

class IniFile;

/// What kind of window the program opens.
struct StartUpChoices {
    irr::core::dimension2du size;
    bool fullscreen = false;
    bool mipmaps = true;
    /// Has no effect: Irrlicht 1.8 draws with desktop OpenGL whatever is asked for.
    bool desktopOpenGL = false;

    /// From width, height and perhaps a number that isn't 0 for full screen. Nothing for more or fewer words.
    static std::optional<StartUpChoices> fromArguments(std::span<const char* const> arguments);

    /// From "desktopConfig.ini". A window leaves some of the desktop free.
    static StartUpChoices fromSettings(const IniFile& settings, irr::core::dimension2du desktop);
};
