/*
 * Reads a scene from text, line by line, into a structure that already holds the defaults. A table
 * leads from each name to the member it sets, and the type of that member picks the parse for a
 * number or a colour. The first line that cannot be read ends the work, but values from the lines
 * before it stay in the scene.
 */
#include "Scene.h"

#include <charconv>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <map>
#include <sstream>
#include <string_view>
#include <variant>

namespace {

bool parse(std::string_view text, float& number) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The number has to fill the whole text, so "12m" and an empty value are refused.
    return error == std::errc() && end == text.data() + text.size();
}

/// #RRGGBB, as on a screen
bool parse(std::string_view text, Light& light) {
    unsigned bits = 0;
    if (text.size() != 7 || text[0] != '#') return false;
    if (std::from_chars(text.data() + 1, text.data() + 7, bits, 16).ptr != text.data() + 7) return false;
    const auto linear = [](unsigned byte) { return std::pow(float(byte & 255) / 255, 2.2F); };
    // The mask in linear drops the higher channels: #FF8000 shifted by 8 leaves 0x80 for green,
    // which becomes about 0.22.
    light = {linear(bits >> 16), linear(bits >> 8), linear(bits)};
    return true;
}

}  // namespace

bool readScene(const std::string& path, Scene& scene) {
    const std::map<std::string, std::variant<float*, Light*>> values = {
        {"land", &scene.land},           {"water", &scene.water},
        {"peaks", &scene.peaks},         {"trees", &scene.trees},
        {"snow", &scene.snow},           {"fields", &scene.fields},
        {"towns", &scene.towns},         {"east", &scene.east},
        {"north", &scene.north},         {"altitude", &scene.altitude},
        {"bearing", &scene.bearing},     {"view", &scene.view},
        {"horizon", &scene.horizon},     {"sunBearing", &scene.sunBearing},
        {"sunHeight", &scene.sunHeight}, {"sun", &scene.sun},
        {"zenith", &scene.zenith},       {"haze", &scene.haze},
        {"glow", &scene.glow},           {"sight", &scene.sight},
        {"clouds", &scene.clouds},       {"mist", &scene.mist},
        {"mistDepth", &scene.mistDepth}, {"stars", &scene.stars},
        {"exposure", &scene.exposure},
    };
    std::ifstream file(path);
    std::string line;
    while (std::getline(file, line)) {
        if (line.empty() || line.starts_with("# ")) continue;
        std::istringstream words(line);
        std::string name;
        std::string equals;
        std::string value;
        // Words are split at spaces, so "peaks=2800" is refused, while anything after the value is
        // ignored. A name given twice keeps its last value.
        words >> name >> equals >> value;
        const auto found = values.find(name);
        if (found == values.end() || equals != "=" ||
            !std::visit([&value](auto* target) { return parse(value, *target); }, found->second)) {
            std::fprintf(stderr, "%s: cannot read the line %s\n", path.c_str(), line.c_str());
            return false;
        }
    }
    // A file that could not be opened never reaches its end and gives false; an empty one gives
    // true and leaves the defaults.
    return file.eof();
}
