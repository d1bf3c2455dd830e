/*
 * Loads a source into memory, packed or not, and converts between its text and the keys of chart
 * elements. Numbers and places that can't be used come back as nothing, and makePosition accepts
 * such a nothing, so a caller can hand it parsed coordinates without a test in between. On the way
 * out setPosition writes both coordinates through formatNumber.
 */
#include "packager/Source.h"

#include <zlib.h>

#include <algorithm>
#include <charconv>
#include <cmath>

#include "foundation/geo/earth.h"
#include "foundation/text/utf8.h"

std::optional<Source> Source::read(const std::string& path, std::ostream& report) {
    const gzFile file = gzopen(path.c_str(), "rb");  // also one that isn't packed
    if (!file) return std::nullopt;
    Source source{path, {}, report};
    char chunk[1 << 16];
    int size = 0;
    while ((size = gzread(file, chunk, sizeof chunk)) > 0) source.bytes.append(chunk, size);
    // The loop ends alike at the end of the file and on an error, which only a negative size tells
    // apart. gzclose reports a packed file that breaks off in the middle.
    if (gzclose(file) != Z_OK || size < 0) return std::nullopt;
    return source;
}

void Source::complain(int number, std::string_view what) const {
    report << path << ':' << number << ": " << what << '\n';
}

/// In code page 1252, which is Latin-1 but for these.
static wchar_t decodeLetter(unsigned char byte) {
    // One letter for each byte from 0x80 to 0x9F: 0x80 becomes €, while 0xE4 lies beyond the table
    // and stays ä.
    constexpr std::wstring_view letters = L"€\x81‚ƒ„…†‡ˆ‰Š‹Œ\x8DŽ\x8F\x90‘’“”•–—˜™š›œ\x9DžŸ";
    constexpr unsigned char first = 0x80;
    return byte >= first && byte < first + letters.size() ? letters[byte - first] : byte;
}

std::string convertToUtf8(std::string_view text) {
    std::string result;
    for (std::size_t size = 0; !text.empty(); text.remove_prefix(size)) {
        // Takes the line break along. Where none is left, find gives npos and the minimum picks
        // the rest of the text.
        size = std::min(text.find('\n'), text.size() - 1) + 1;
        const std::string_view line = text.substr(0, size);
        // Judged line by line, so one old line doesn't change how the others are read.
        const bool isUtf8 = convertWStringToUtf8String(convertUtf8ToWString(line)) == line;
        if (isUtf8)
            result += line;
        else
            for (const char byte : line)
                result += convertWStringToUtf8String(std::wstring(1, decodeLetter(byte)));
    }
    return result;
}

std::optional<double> parseNumber(std::string_view text) {
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // "12 ft" ends too early, and from_chars would also take "inf" and "nan".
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
    // Twelve significant digits drop the noise of binary fractions: 0.30000000000000004 becomes
    // 0.3.
    return {text, std::to_chars(text, text + sizeof text, value, std::chars_format::general, 12).ptr};
}

void setPosition(IniFile& element, std::string_view section, ChartPosition position,
                 const std::string& longitudeKey, const std::string& latitudeKey) {
    element.set(section, longitudeKey, formatNumber(position.longitude));
    element.set(section, latitudeKey, formatNumber(position.latitude));
}
