/*
 * Shortens names without splitting a UTF-8 letter, and joins them to identifiers.
 */
#include "renderers/base/texts.h"

static bool isInsideLetter(char byte) { return (byte & 0xC0) == 0x80; }

std::string shortenName(const std::string& name) {
    constexpr std::size_t mostBytes = 15, fewestBytes = 4, bytesWithoutBlank = 5;
    if (name.size() <= mostBytes) return name;
    // A blank right after 15 bytes still counts: "Lake Washington Field" becomes "Lake
    // Washington". "St Maximilianskirchen" has its blank too early and becomes "St Ma".
    const std::size_t blank = name.rfind(' ', mostBytes);
    if (blank != std::string::npos && blank >= fewestBytes) return name.substr(0, blank);

    std::size_t end = bytesWithoutBlank;
    while (end > 0 && isInsideLetter(name[end])) --end;
    return name.substr(0, end);
}

std::string joinIdentifierAndName(const std::string& identifier, const std::string& name) {
    return identifier.empty() ? name : identifier + " " + name;
}
