/*
 * Writes a tree of RPC values as text without blanks. All writers append to one string that is
 * handed down: appendValue() picks the writer by type, and those for arrays and objects call it
 * again for what they hold, so the recursion is as deep as the tree. Names, string values and
 * separately quoted texts all go through appendString() and are escaped alike.
 */
#include "foundation/text/json/json.h"

#include <algorithm>
#include <charconv>
#include <cmath>

static void appendString(std::string& out, std::string_view text, bool escapeControl) {
    const auto isSpecial = [escapeControl](char ch) {
        // Where char is signed, the bytes of UTF-8 letters are negative; without the cast they
        // would count as control characters.
        return ch == '"' || ch == '\\' || (escapeControl && static_cast<unsigned char>(ch) < 0x20);
    };
    out += '"';
    // Copies up to the next special character, escapes that one and goes on behind it. The last
    // round copies the rest, which may be empty.
    for (auto at = text.begin();;) {
        const auto special = std::find_if(at, text.end(), isSpecial);
        out.append(at, special);
        if (special == text.end()) break;
        if (*special == '"' || *special == '\\') {
            out += '\\';
            out += *special;
        } else {
            out += *special < 0x10 ? "\\u000" : "\\u001";
            out += "0123456789abcdef"[*special & 0xF];
        }
        at = special + 1;
    }
    out += '"';
}

static void appendInteger(std::string& out, long long value) {
    // Room enough: the longest 64-bit value, -9223372036854775808, has 20 characters.
    char digits[24];
    out.append(digits, std::to_chars(digits, std::end(digits), value).ptr);
}

static void appendDouble(std::string& out, double value) {
    char digits[24];
    char* const end = std::to_chars(digits, std::end(digits), value, std::chars_format::general, 6).ptr;
    // to_chars() spells these as inf or nan, which are no JSON numbers.
    const bool quoted = !std::isfinite(value);
    if (quoted) out += '"';
    out.append(digits, end);
    if (quoted) out += '"';
}

static void appendValue(std::string& out, const IRPCValue& value, bool escapeControl);

static void appendArray(std::string& out, const ArrayValue& array, bool escapeControl) {
    out += '[';
    for (std::size_t i = 0; i < array.size(); ++i) {
        if (i > 0) out += ',';
        // Each element has to point to a value, as it is dereferenced at once.
        appendValue(out, *array[i], escapeControl);
    }
    out += ']';
}

static void appendObject(std::string& out, const ObjectValue& object, bool escapeControl) {
    out += '{';
    bool first = true;
    for (const auto& [name, value] : object) {
        if (!first) out += ',';
        first = false;
        appendString(out, name, escapeControl);
        out += ':';
        appendValue(out, *value, escapeControl);
    }
    out += '}';
}

static void appendValue(std::string& out, const IRPCValue& value, bool escapeControl) {
    // The casts rely on getType() matching the actual class.
    switch (value.getType()) {
        case IRPCValue::Boolean:
            out += static_cast<const BooleanValue&>(value).value ? "true" : "false";
            break;
        case IRPCValue::Double:
            appendDouble(out, static_cast<const DoubleValue&>(value).value);
            break;
        case IRPCValue::Integer:
            appendInteger(out, static_cast<const IntegerValue&>(value).value);
            break;
        case IRPCValue::String:
            appendString(out, static_cast<const StringValue&>(value).value, escapeControl);
            break;
        case IRPCValue::Array:
            appendArray(out, static_cast<const ArrayValue&>(value), escapeControl);
            break;
        case IRPCValue::Object:
            appendObject(out, static_cast<const ObjectValue&>(value), escapeControl);
            break;
        default:
            out += "null";
    }
}

std::string convertRPCValueToJSONString(const IRPCValue& value, bool escapeControl) {
    std::string out;
    appendValue(out, value, escapeControl);
    return out;
}

std::string escapeAndQuoteJSONString(std::string_view text, bool escapeControl) {
    std::string out;
    appendString(out, text, escapeControl);
    return out;
}
