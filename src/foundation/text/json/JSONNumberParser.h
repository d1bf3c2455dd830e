#pragma once

#include <string>

#include "foundation/text/json/IJSONParser.h"

/// Reads an integer, or a double when there is a point or an exponent. More tolerant than the standard: 007
/// is 7, .5 and 1. are numbers, and what makes no sense as a whole (a lone "-", "1.5e") is 0.
class JSONNumberParser final : public JSONParserWithResult {
public:
    void reset() override;
    Answer parse(JSONInput& input) override;

private:
    enum class State { start, integerPart, fraction, exponentSign, exponent };

    bool accepts(char ch);

    State state_ = State::start;
    std::string text_;
};
