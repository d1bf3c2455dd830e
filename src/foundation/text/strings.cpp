/*
 * Holds helpers for numbers in text, for search and replace, and for paths. Numbers are read by a
 * stream with the classic locale and written by std::to_chars(), so the global locale has no
 * influence. The wide conversions go through the narrow ones with convertAscii(), and both forms
 * of replaceString() share replaceAll(). Nothing here keeps state between calls.
 */
#include "foundation/text/strings.h"

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <limits>
#include <locale>
#include <sstream>
#include <type_traits>

namespace {

constexpr int defaultPrecision = 6;

bool isDigit(char c) { return c >= '0' && c <= '9'; }

/// The characters of numbers are ASCII; others end a number, as '?' does.
template <class To, class From>
std::basic_string<To> convertAscii(std::basic_string_view<From> text) {
    std::basic_string<To> result(text.size(), To('?'));
    std::transform(text.begin(), text.end(), result.begin(), [](From c) {
        // A negative char, as in UTF-8 where char is signed, becomes a huge value through the cast
        // and so gives '?' too.
        return static_cast<std::uint32_t>(c) < 0x80 ? static_cast<To>(c) : To('?');
    });
    return result;
}

template <class Char>
std::basic_string<Char> replaceAll(std::basic_string_view<Char> text, std::basic_string_view<Char> search,
                                   std::basic_string_view<Char> replacement) {
    std::basic_string<Char> result;
    std::size_t done = 0;
    // An empty search text would be found at `done` again and again, and the loop would never end.
    if (!search.empty()) {
        // `done` is where the text not yet copied starts. Replacements aren't searched again:
        // "aaa" with "aa" replaced by "b" gives "ba".
        for (std::size_t at; (at = text.find(search, done)) != text.npos; done = at + search.size())
            result.append(text, done, at - done).append(replacement);
    }
    return result.append(text, done);
}

}  // namespace

template <class T>
T convertStringTo(std::string_view text) {
    std::istringstream stream{std::string(text)};
    stream.imbue(std::locale::classic());
    // Has to start at 0: for an empty or blank text the stream fails before it stores anything.
    T value = 0;
    // A number out of range gives the nearest limit: "99999999999" read as a 32-bit int gives
    // 2147483647.
    stream >> value;
    return value;
}

template <class T>
T convertWStringTo(std::wstring_view text) {
    return convertStringTo<T>(convertAscii<char>(text));
}

template <class T>
std::string convertToString(T value) {
    // The longest texts are 64-bit integers with 20 characters.
    char text[32];
    std::to_chars_result end;
    // Widening a float is exact, and 6 digits hide its tail: 0.1f is about 0.1000000015 as a
    // double and still gives 0.1.
    if constexpr (std::is_floating_point_v<T>)
        end =
            std::to_chars(text, std::end(text), double{value}, std::chars_format::general, defaultPrecision);
    else
        end = std::to_chars(text, std::end(text), value);
    return {text, end.ptr};
}

template <class T>
std::wstring convertToWString(T value) {
    return convertAscii<wchar_t>(std::string_view(convertToString(value)));
}

// The templates are defined only here, so a type needs its line below before callers can link with
// it.
#define AURILON_CONVERT(T)                          \
    template T convertStringTo(std::string_view);   \
    template T convertWStringTo(std::wstring_view); \
    template std::string convertToString(T);        \
    template std::wstring convertToWString(T);
AURILON_CONVERT(int)
AURILON_CONVERT(unsigned int)
AURILON_CONVERT(long)
AURILON_CONVERT(unsigned long)
AURILON_CONVERT(long long)  // std::int64_t on 32-bit boards
AURILON_CONVERT(unsigned long long)
AURILON_CONVERT(float)
AURILON_CONVERT(double)
#undef AURILON_CONVERT

std::string roundToString(double value, int digits) {
    // A negative count is taken as 0.
    digits = std::max(digits, 0);
    // Fixed notation writes out the whole part: the largest double has 309 digits, which makes 311
    // characters with sign and point.
    constexpr std::size_t longestWhole = std::numeric_limits<double>::max_exponent10 + 3;  // with '-' and '.'
    std::string text(longestWhole + digits, '\0');
    const auto end =
        std::to_chars(text.data(), text.data() + text.size(), value, std::chars_format::fixed, digits);
    text.resize(end.ptr - text.data());
    // -0.004 with 2 digits is written as -0.00 and loses its sign; -0.006 gives -0.01 and keeps
    // it.
    const bool isZero = text.find_first_not_of("-0.") == std::string::npos;
    if (isZero && text.starts_with('-')) text.erase(0, 1);
    return text;
}

bool isADouble(std::string_view text) {
    // Only one sign is taken off, so "--1" fails at the second.
    if (text.starts_with('-')) text.remove_prefix(1);
    return std::ranges::all_of(text, [](char c) { return isDigit(c) || c == '.'; }) &&
           std::ranges::count(text, '.') <= 1;
}

bool isAnInteger(std::string_view text) {
    if (text.starts_with('-')) text.remove_prefix(1);
    return isPositiveInteger(text);
}

// all_of() is true of an empty range, so "" passes here, and "-" passes in isAnInteger() once its
// sign is off.
bool isPositiveInteger(std::string_view text) { return std::ranges::all_of(text, isDigit); }

std::string replaceString(std::string_view text, std::string_view search, std::string_view replacement) {
    return replaceAll(text, search, replacement);
}

std::wstring replaceString(std::wstring_view text, std::wstring_view search, std::wstring_view replacement) {
    return replaceAll(text, search, replacement);
}

bool isStringPrefixEqual(std::string_view text, std::string_view prefix) { return text.starts_with(prefix); }
bool isStringSuffixEqual(std::string_view text, std::string_view suffix) { return text.ends_with(suffix); }

std::string stripSpaces(std::string_view text) {
    const std::size_t first = text.find_first_not_of(' ');
    if (first == text.npos) return {};
    // The second search can't fail, as the first one has found a character.
    return std::string(text.substr(first, text.find_last_not_of(' ') + 1 - first));
}

std::string convertStringToUpper(std::string_view text) {
    std::string result(text);
    for (char& c : result) {
        if (c >= 'a' && c <= 'z') c += 'A' - 'a';
    }
    return result;
}

std::vector<std::string> parseSeparatedString(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    parseSeparatedString(pieces, text, separator);
    return pieces;
}

std::wstring convertStringToWString(std::string_view text) { return convertAscii<wchar_t>(text); }

std::string stripDir(std::string_view path) {
    const std::size_t separator = path.find_last_of("/\\");
    if (separator == path.npos) return std::string(path);
    // "maps/a.txt" gives "a.txt", while "maps/" gives "/".
    return std::string(path.substr(separator + 1 == path.size() ? separator : separator + 1));
}

std::string stripFile(std::string_view path) {
    return std::string(path.substr(0, path.find_last_of("/\\") + 1));  // npos + 1 is 0
}

// Without a dot rfind() gives npos, and substr() keeps the whole text.
std::string stripExt(std::string_view path) { return std::string(path.substr(0, path.rfind('.'))); }

std::string getExt(std::string_view path) {
    const std::size_t dot = path.rfind('.');
    if (dot == path.npos) return {};
    return std::string(path.substr(dot + 1 == path.size() ? dot : dot + 1));
}

std::string cleanPath(std::string_view path) {
    std::string result(path);
    const auto end =
        std::unique(result.begin(), result.end(), [](char a, char b) { return a == '/' && b == '/'; });
    // unique() merely moves the kept characters forward; the leftover tail has to be cut off.
    result.erase(end, result.end());
    return result;
}

std::string appendMissingPathDelimeter(std::string_view path) {
    std::string result(path);
    // An empty path becomes "/".
    if (!result.ends_with('/')) result += '/';
    return result;
}
