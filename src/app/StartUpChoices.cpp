#include "app/StartUpChoices.h"

#include <algorithm>

#include "foundation/math/rects.h"
#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"

using namespace irr;

std::optional<StartUpChoices> StartUpChoices::fromArguments(std::span<const char* const> arguments) {
    if (arguments.size() < 2 || arguments.size() > 3) return std::nullopt;
    StartUpChoices choices;
    const auto pixels = [](const char* word) {
        return static_cast<u32>(std::max(convertStringTo<int>(word), 0));
    };
    choices.size = {pixels(arguments[0]), pixels(arguments[1])};
    choices.fullscreen = arguments.size() == 3 && convertStringTo<int>(arguments[2]) != 0;
    return choices;
}

static core::dimension2du windowSizeFor(core::dimension2du desktop) {
    constexpr float ratio = 16.f / 9;
    const core::dimension2di space(static_cast<s32>(9 * desktop.Width / 10),
                                   static_cast<s32>(9 * desktop.Height / 10));
    return core::dimension2du(makeXic({{0, 0}, space}, ratio).getSize());
}

StartUpChoices StartUpChoices::fromSettings(const IniFile& settings, core::dimension2du desktop) {
    StartUpChoices choices;
    choices.fullscreen = settings.get("", "fullscreen") == "yes";
    choices.mipmaps = settings.get("", "mipmaps") != "no";
    choices.desktopOpenGL = settings.get("", "driver") == "gl";
    choices.size = choices.fullscreen ? desktop : windowSizeFor(desktop);
    return choices;
}
