#include "gui/markup/attributes.h"

#include <algorithm>
#include <string>

#include "foundation/text/strings.h"

using namespace irr;

float getF32Value(std::string_view text, float defaultValue) {
    return text.empty() || text == "auto" ? defaultValue : convertStringTo<float>(text);
}

bool getBooleanValue(std::string_view text, bool defaultValue) {
    return text == "yes" || (text != "no" && defaultValue);
}

video::SColor getColorValue(std::string_view text, video::SColor defaultColor) {
    if (text.empty()) return defaultColor;
    std::string numbers(text);
    std::erase_if(numbers, [](char ch) { return ch == ' ' || ch == '\t'; });

    video::SColor color = defaultColor;
    std::size_t start = 0;
    for (int channel = 0; start <= numbers.size(); ++channel) {
        const std::size_t end = std::min(numbers.find(',', start), numbers.size());
        const u32 value = static_cast<u32>(convertStringTo<int>(numbers.substr(start, end - start))) & 0xFF;
        switch (channel) {
            case 0:
                color.setRed(value);
                break;
            case 1:
                color.setGreen(value);
                break;
            case 2:
                color.setBlue(value);
                break;
            default:
                color.setAlpha(value);
        }
        start = end + 1;
    }
    return color;
}
