/*
 * Reads the text of a string piece by piece: the input may end at any character, even inside an
 * escape. escaped_ and hexDigitsLeft_ carry what is unfinished from one call to the next, and
 * parseText() looks at them before it takes another character. The text stays behind after a
 * complete string, so reset() has to come before the next one.
 */
#include "foundation/text/json/JSONStringParser.h"

#include <algorithm>
#include <cstdint>

#include "foundation/text/utf8.h"

void JSONStringParser::reset() {
    JSONParserWithResult::reset();
    text_.clear();
    escaped_ = false;
    hexDigitsLeft_ = 0;
}

IJSONParser::Answer JSONStringParser::parse(JSONInput& input) {
    const Answer answer = parseText(input);
    if (answer == ValueComplete) result_ = std::make_unique<StringValue>(text_);
    return answer;
}

IJSONParser::Answer JSONStringParser::parseText(JSONInput& input) {
    while (!input.empty()) {
        if (hexDigitsLeft_ > 0) {
            takeHexDigit(input.take());
        } else if (escaped_) {
            takeEscape(input.take());
        } else {
            // A run of plain characters is copied in one go.
            const char* const plainEnd =
                std::find_if(input.at, input.end, [](char ch) { return ch == '"' || ch == '\\'; });
            text_.append(input.at, plainEnd);
            input.at = plainEnd;
            // The piece ended inside the string, so there is no character to take yet.
            if (input.empty()) break;
            if (input.take() == '"') return ValueComplete;
            escaped_ = true;
        }
    }
    return MoreNeeded;
}

void JSONStringParser::takeEscape(char ch) {
    escaped_ = false;
    switch (ch) {
        case 'b':
            text_ += '\b';
            break;
        case 'f':
            text_ += '\f';
            break;
        case 'n':
            text_ += '\n';
            break;
        case 'r':
            text_ += '\r';
            break;
        case 't':
            text_ += '\t';
            break;
        case 'u':
            hexDigitsLeft_ = 4;
            codePoint_ = 0;
            break;
        // Also covers the quotation mark, backslash and slash, which stand for themselves.
        default:
            text_ += ch;
    }
}

static std::uint8_t hexValue(char ch) {
    if (ch >= '0' && ch <= '9') return static_cast<std::uint8_t>(ch - '0');
    if (ch >= 'a' && ch <= 'f') return static_cast<std::uint8_t>(ch - 'a' + 10);
    return static_cast<std::uint8_t>(ch - 'A' + 10);  // anything else gives some character, not an error
}

void JSONStringParser::takeHexDigit(char ch) {
    // The first digit ends up highest: 0, 0, e, 9 give 0x00E9, appended as the bytes C3 A9.
    codePoint_ = static_cast<wchar_t>(codePoint_ << 4 | hexValue(ch));
    // The halves of a surrogate pair stay apart, each in a sequence of its own.
    if (--hexDigitsLeft_ == 0) text_ += convertWStringToUtf8String({&codePoint_, 1});
}
