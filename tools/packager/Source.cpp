#include "packager/Source.h"

#include <zlib.h>

#include <charconv>
#include <cmath>

#include "foundation/geo/earth.h"

std::optional<Source> Source::read(const std::string& path, std::ostream& report) {
    const gzFile file = gzopen(path.c_str(), "rb");  // also one that isn't packed
    if (!file) return std::nullopt;
    Source source{path, {}, report};
    char chunk[1 << 16];
    int size = 0;
    while ((size = gzread(file, chunk, sizeof chunk)) > 0) source.bytes.append(chunk, size);
    if (gzclose(file) != Z_OK || size < 0) return std::nullopt;
    return source;
}

void Source::complain(int number, std::string_view what) const {
    report << path << ':' << number << ": " << what << '\n';
}

std::optional<double> parseNumber(std::string_view text) {
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value))
        return std::nullopt;
    return value;
}

std::optional<ChartPosition> makePosition(std::optional<double> longitude, std::optional<double> latitude) {
    if (!longitude || !latitude || !isOnEarth({*longitude, *latitude})) return std::nullopt;
    return ChartPosition{*longitude, *latitude};
}

std::string formatNumber(double value) {
    char text[32];
    return {text, std::to_chars(text, text + sizeof text, value, std::chars_format::general, 12).ptr};
}

void setPosition(IniFile& element, std::string_view section, ChartPosition position,
                 const std::string& longitudeKey, const std::string& latitudeKey) {
    element.set(section, longitudeKey, formatNumber(position.longitude));
    element.set(section, latitudeKey, formatNumber(position.latitude));
}
