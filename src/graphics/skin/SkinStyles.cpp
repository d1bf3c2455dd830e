// All looks of buttons.

#include <string_view>

#include "graphics/skin/Skin.h"
#include "graphics/skin/looks.h"

using namespace irr;

namespace {

constexpr u32 None = 0;
constexpr u32 White = 0xFFFFFFFF;
constexpr u32 Black = 0xFF000000;
constexpr u32 Grey = 0xFFA9A9A9;
constexpr u32 Magenta = 0xFFFF00FF;

struct ModeColors {
    constexpr ModeColors(u32 both) : ModeColors(both, both) {}
    constexpr ModeColors(u32 dark, u32 light) : dark(dark), light(light) {}
    u32 dark;
    u32 light;
};

struct NamedStyle {
    const char* name;
    ButtonStyle::Style style;
    ModeColors color;         // of the upper left and the lower right corner
    ModeColors otherCorners;  // of the other two
    ModeColors text;
    const char* icon;
};

constexpr NamedStyle box(const char* name, ModeColors color, ModeColors text = None,
                         const char* icon = nullptr) {
    return {name, ButtonStyle::NinePatch, color, color, text, icon};
}

constexpr NamedStyle row(const char* name, u32 color, u32 otherCorners, u32 text = Black,
                         const char* icon = nullptr) {
    return {name, ButtonStyle::Stretched, color, otherCorners, text, icon};
}

constexpr ModeColors Standard{0xFF606060, White};

// The place in this list is the number that elements have as their id. Of two looks with the same name the
// later one is found.
constexpr NamedStyle namedStyles[] = {
    box("blueVis", {0xFF48A4FF, 0xFFDAE6FB}, {Black, None}),
    row("blueRow", White, 0xFF6464FF),
    box("blueNormal", 0xFF388FFF),
    box("confirmation", {0xFF388FFF, 0xFF7AB4FF}),
    box("greenNormal", {0xFF5CB700, 0xFF83FF05}),
    row("greenRow", White, 0xFF00FF00),
    box("redNormal", {0xFFFF2D1C, 0xFFFF7166}),
    box("cancellation", {0xFFFF2D1C, 0xFFFF7166}),
    row("redRow", White, 0xFFFF2D1C),
    box("yellowVis", 0xFFE3E336, Black),
    row("yellowRow", White, 0xFFE3E336),
    box("magentaVis", Magenta, Black),
    row("magentaRow", White, Magenta),
    box("brownVis", 0xFFAF9240, Black),
    row("brownRow", White, 0xFFAF9240),
    box("yellowVis", 0xFFFFFF00, Black),
    row("yellowRow", White, 0xFFFFFF00),
    box("orangeVis", 0xFFFF8000, Black),
    row("orangeRow", White, 0xFFFF8000),
    box("cyanVis", 0xFF00FFFF, Black),
    row("cyanRow", 0xFF00FFFF, 0xFF00FFFF),
    row("greyRow", White, White),
    box("greyVis", {0xFF808080, 0xFFC8C8C8}, {White, None}),
    box("stdVis", {0xFF40607D, White}, {White, None}),
    row("stdRow", 0xFF2A4053, 0xFF2A4053, White),
    box("lightNormal", White),
    box("stdNormal", Standard),
    box("sensorsNormal", Standard, None, "sensorsIcon"),
    box("gearNormal", Standard, None, "gearIcon"),
    box("altimeterNormal", Standard, None, "altimeterIcon"),
    box("weatherNormal", Standard, None, "weatherIcon"),
    box("downloadChartNormal", Standard, None, "downloadChartIcon"),
    box("syncNormal", Standard, None, "syncIcon"),
    box("logbookNormal", Standard, None, "logbook"),
    box("helpNormal", Standard, None, "helpIcon"),
    box("eyeNormal", Standard, None, "eyeIcon"),
    box("eyeCrossedNormal", Standard, None, "eyeIconCrossed"),
    box("upNormal", Standard, None, "procArrowUp"),
    box("downNormal", Standard, None, "procArrowDown"),
    box("roll_leftNormal", Standard, None, "roll_left"),
    box("roll_rightNormal", Standard, None, "roll_right"),
    box("yaw_leftNormal", Standard, None, "yaw_left"),
    box("yaw_rightNormal", Standard, None, "yaw_right"),
    box("pitch_upNormal", Standard, None, "pitch_up"),
    box("pitch_downNormal", Standard, None, "pitch_down"),
    box("directNormal", Magenta, None, "direct"),
    box("procNormal", Magenta, None, "proc"),
    box("direct2Normal", Magenta, None, "direct2"),
    box("proc2Normal", Magenta, None, "proc2"),
    box("intermediateNormal", Magenta, Black),
    row("directRow", White, Magenta, None, "direct"),
    row("procRow", White, Magenta, None, "proc"),
    row("procStdRow", Grey, Grey, None, "proc"),
    row("menuRow", Grey, 0xFFAF9240, None, "menu"),
    row("menuStdRow", Grey, Grey, None, "menu"),
    box("binTransparent", 0x80808080, White, "bin"),
    box("renameTransparent", 0x80808080, White, "rename"),
};
static_assert(namedStyles[looks::Confirmation].name == std::string_view("confirmation"));
static_assert(namedStyles[looks::Cancellation].name == std::string_view("cancellation"));

}  // namespace

void Skin::addButtonStyles() {
    for (const NamedStyle& named : namedStyles) {
        video::ITexture* icon = named.icon ? loadTexture(named.icon) : nullptr;
        const auto style = [&](u32 color, u32 otherCorners, u32 text) {
            ButtonStyle result{named.style, {color, otherCorners, otherCorners, color}, icon, {}};
            if (text != None) result.textColor = text;
            return result;
        };
        styleIndexByName_[named.name] = static_cast<int>(styles_.size());
        styles_.push_back({style(named.color.dark, named.otherCorners.dark, named.text.dark),
                           style(named.color.light, named.otherCorners.light, named.text.light)});
    }
    defaultStyle_ = static_cast<u32>(getButtonStyle("stdNormal"));
}
