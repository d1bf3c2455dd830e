/*
 * Maps letters with a locale object of its own, handed to each call, so the locale that the
 * program has set plays no part.
 */
#include "foundation/text/letterCase.h"

#include <locale.h>
#include <wctype.h>

#include <algorithm>

#include "foundation/text/utf8.h"

/// Without Unicode's locale only A to Z have two cases.
static locale_t getLetters() {
    // Made by the first call and then kept, as the later calls use it too.
    static const locale_t letters = [] {
        const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        return unicode ? unicode : newlocale(LC_CTYPE_MASK, "C", nullptr);
    }();
    return letters;
}

wchar_t toUpperCase(wchar_t letter) { return static_cast<wchar_t>(towupper_l(letter, getLetters())); }
wchar_t toLowerCase(wchar_t letter) { return static_cast<wchar_t>(towlower_l(letter, getLetters())); }

std::string convertNameToUpper(std::string_view utf8) {
    // Widened first, since ü takes two bytes.
    std::wstring text = convertUtf8ToWString(utf8);
    std::ranges::transform(text, text.begin(), toUpperCase);
    return convertWStringToUtf8String(text);
}
