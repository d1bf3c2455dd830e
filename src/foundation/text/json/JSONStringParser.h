#pragma once

#include <string>

#include "foundation/text/json/IJSONParser.h"

/// Reads a string behind its opening quotation mark. Any byte may stand in it as it is, and a backslash
/// before a character that needs none is dropped.
class JSONStringParser final : public JSONParserWithResult {
public:
    void reset() override;
    Answer parse(JSONInput& input) override;

    /// Like parse(), but leaves the string in getText() instead of making a value of it.
    Answer parseText(JSONInput& input);
    const std::string& getText() const { return text_; }

private:
    void takeEscape(char ch);
    void takeHexDigit(char ch);

    std::string text_;
    bool escaped_ = false;
    int hexDigitsLeft_ = 0;
    wchar_t codePoint_ = 0;
};
