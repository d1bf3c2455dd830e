/*
 * Converts between UTF-8 and wide strings one character at a time. decode() removes what it has
 * read from the front of the view, encode() appends to the result, and the public functions loop
 * over them. Both directions refuse the same values through isRefused(), and a bad character costs
 * a '?' but doesn't stop the conversion.
 */
#include "foundation/text/utf8.h"

#include <algorithm>
#include <cstdint>

namespace {

constexpr wchar_t unusable = L'?';

/// The ends of the surrogate ranges and the two non-characters. Stored texts may hold the other surrogates.
bool isRefused(std::uint32_t value) {
    constexpr std::uint32_t refused[] = {0xD800, 0xDB7F, 0xDB80, 0xDBFF, 0xDC00,
                                         0xDF80, 0xDFFF, 0xFFFE, 0xFFFF};
    return value > 0x10FFFF || std::ranges::find(refused, value) != std::end(refused);
}

bool isContinuation(char byte) { return (byte & 0xC0) == 0x80; }

/// How many continuation bytes the lead byte announces.
std::size_t continuationCount(unsigned char lead) {
    // Covers ASCII and stray continuation bytes; decode() tells them apart.
    if (lead < 0xC0) return 0;
    if (lead < 0xE0) return 1;
    if (lead < 0xF0) return 2;
    if (lead < 0xF8) return 3;
    // These lengths are never valid, but counting them lets decode() skip a whole sequence for one
    // '?'.
    return lead < 0xFC ? 4 : 5;
}

/// Takes one character from the front of the text, which isn't empty.
wchar_t decode(std::string_view& text) {
    const auto lead = static_cast<unsigned char>(text.front());
    const std::size_t count = continuationCount(lead);
    // The lead byte goes in any case, so the caller's loop moves on. After a broken sequence the
    // next byte is read afresh: E2 41 gives '?' and then A.
    text.remove_prefix(1);
    if (lead < 0x80) return lead;
    if (count == 0 || text.size() < count || !std::all_of(text.begin(), text.begin() + count, isContinuation))
        return unusable;

    // The mask leaves the lead's payload: 0x1F, 0x0F or 0x07 for 1, 2 or 3 further bytes. C3 BC
    // gives 3, then 3 << 6 | 0x3C, which is 0xFC, ü.
    std::uint32_t value = lead & (0x3F >> count);
    for (char byte : text.substr(0, count)) value = value << 6 | (byte & 0x3F);
    text.remove_prefix(count);

    constexpr std::uint32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    // The count is tested first because the table ends at 3. A value below the smallest was
    // written longer than needed, such as C0 80 for 0.
    return count > 3 || value < smallest[count] || isRefused(value) ? unusable : static_cast<wchar_t>(value);
}

void encode(std::uint32_t value, std::string& to) {
    const auto append = [&to](std::uint32_t byte) { to += static_cast<char>(byte); };
    const auto continuation = [&](int shift) { append(0x80 | (value >> shift & 0x3F)); };
    if (isRefused(value)) {
        to += '?';
    } else if (value < 0x80) {
        append(value);
    } else if (value < 0x800) {
        append(0xC0 | value >> 6);
        continuation(0);
    } else if (value < 0x10000) {
        // 0x20AC becomes E2 82 AC: the top four bits, then six and six.
        append(0xE0 | value >> 12);
        continuation(6);
        continuation(0);
    } else {
        append(0xF0 | value >> 18);
        continuation(12);
        continuation(6);
        continuation(0);
    }
}

}  // namespace

std::wstring convertUtf8ToWString(std::string_view text) {
    text = text.substr(0, text.find('\0'));
    std::wstring result;
    result.reserve(text.size());
    while (!text.empty()) result += decode(text);
    return result;
}

std::string convertWStringToUtf8String(std::wstring_view text) {
    std::string result;
    result.reserve(text.size());
    // A negative wchar_t turns into a huge value through the cast and is refused.
    for (wchar_t character : text.substr(0, text.find(L'\0')))
        encode(static_cast<std::uint32_t>(character), result);
    return result;
}
