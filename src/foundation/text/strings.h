#pragma once

#include <string>
#include <string_view>
#include <vector>

// Text and numbers look the same under every locale: '.' is the decimal point, digits are never grouped.

/// The number at the start of the text, after white space; what follows it is ignored. 0 when there is none.
/// T, here and below: int, unsigned int, std::int64_t, std::uint64_t, float or double. long may have 32 bits.
template <class T>
T convertStringTo(std::string_view text);
template <class T>
T convertWStringTo(std::wstring_view text);

/// At most 6 significant digits: 0.1, 1.23457e+06.
template <class T>
std::string convertToString(T value);
template <class T>
std::wstring convertToWString(T value);

/// Exactly `digits` digits after the decimal point. What is rounded to zero has no sign.
std::string roundToString(double value, int digits);

// True for the empty text and for what a user may have typed so far: "-", "." or "1.". No exponent, no '+'.
bool isADouble(std::string_view text);
bool isAnInteger(std::string_view text);
bool isPositiveInteger(std::string_view text);

/// Replaces every occurrence, from the left; an empty search text changes nothing.
std::string replaceString(std::string_view text, std::string_view search, std::string_view replacement);
std::wstring replaceString(std::wstring_view text, std::wstring_view search, std::wstring_view replacement);

bool isStringPrefixEqual(std::string_view text, std::string_view prefix);
bool isStringSuffixEqual(std::string_view text, std::string_view suffix);

/// Removes spaces from both ends; tabs and line ends stay.
std::string stripSpaces(std::string_view text);

/// ASCII letters only: UTF-8 text stays valid.
std::string convertStringToUpper(std::string_view text);

/// Appends the pieces between the separators to the container. Only an empty last piece is left out.
template <class Container>
void parseSeparatedString(Container& pieces, std::string_view text, char separator) {
    while (!text.empty()) {
        const std::string_view piece = text.substr(0, text.find(separator));
        pieces.emplace_back(piece);
        text.remove_prefix(piece.size() == text.size() ? piece.size() : piece.size() + 1);
    }
}
std::vector<std::string> parseSeparatedString(std::string_view text, char separator);

/// One character for each byte, '?' for those outside ASCII. For UTF-8 see utf8.h.
std::wstring convertStringToWString(std::string_view text);

// Parts of a path. Where the separator that is looked for ends the path, stripDir() and getExt() answer it
// alone.

std::string stripDir(std::string_view path);   ///< Behind the last '/' or '\'.
std::string stripFile(std::string_view path);  ///< Up to the last '/' or '\', which stays.
std::string stripExt(std::string_view path);   ///< Before the last '.', even when a folder holds it.
std::string getExt(std::string_view path);     ///< Behind the last '.'.

/// Makes one '/' of several in a row.
std::string cleanPath(std::string_view path);
std::string appendMissingPathDelimeter(std::string_view path);
