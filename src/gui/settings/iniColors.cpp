#include "gui/settings/iniColors.h"

#include <array>

#include "foundation/text/IniFile.h"
#include "foundation/text/strings.h"
#include "gui/settings/IniEntry.h"

using namespace irr;

using Components = std::array<std::string, 4>;  // red, green, blue, alpha

constexpr const char* suffixes[] = {".R", ".G", ".B", ".A"};

static Components getDefault(const IniEntry& entry) {
    std::vector<std::string> fields = parseSeparatedString(entry.byDefault, ',');
    fields.resize(4);
    return {fields[0], fields[1], fields[2], fields[3]};
}

video::SColor readColor(const IniFile& file, std::string_view section, const IniEntry& entry) {
    const Components byDefault = getDefault(entry);
    const auto read = [&](int component) {
        const std::string& text = file.get(section, entry.key + suffixes[component], byDefault[component]);
        return static_cast<u32>(convertStringTo<long>(text)) & 0xFF;
    };
    return {read(3), read(0), read(1), read(2)};
}

void writeColor(IniFile& file, std::string_view section, const IniEntry& entry, video::SColor color) {
    const u32 components[] = {color.getRed(), color.getGreen(), color.getBlue(), color.getAlpha()};
    for (int i = 0; i < 4; ++i) file.set(section, entry.key + suffixes[i], convertToString(components[i]));
}

void writeMissingComponents(IniFile& file, std::string_view section, const IniEntry& entry) {
    const Components byDefault = getDefault(entry);
    const int count = entry.type == IniEntry::COLOR_RGBA ? 4 : 3;
    for (int i = 0; i < count; ++i) {
        const std::string key = entry.key + suffixes[i];
        if (!file.isAvailable(section, key)) file.set(section, key, byDefault[i]);
    }
}
