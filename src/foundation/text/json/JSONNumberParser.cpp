/*
 * Collects the characters of a number in text_ and converts them once the number has ended.
 * Nothing in a number marks its end, so parse() looks at the character behind each one that it
 * takes and leaves that one in the input. accepts() checks the order of the parts, and the state
 * it has reached decides between integer and double.
 */
#include "foundation/text/json/JSONNumberParser.h"

#include <locale.h>
#include <stdlib.h>

#include <algorithm>
#include <charconv>
#include <limits>

static bool isDigit(char ch) { return ch >= '0' && ch <= '9'; }
static bool isExponentSign(char ch) { return ch == 'e' || ch == 'E'; }
// Wider than what accepts() allows at a given place: in "1-2" the '-' still belongs to the number
// and then makes it a syntax error.
static bool continuesNumber(char ch) {
    return isDigit(ch) || isExponentSign(ch) || ch == '+' || ch == '-' || ch == '.';
}

/// Beyond the range of the type: the nearest limit.
static long long toInteger(const std::string& text) {
    // Stays 0 for a lone "-", as from_chars() doesn't touch it when there are no digits.
    long long value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc::result_out_of_range) return value;
    return text.front() == '-' ? std::numeric_limits<long long>::min()
                               : std::numeric_limits<long long>::max();
}

static double toDouble(const std::string& text) {
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Conversion stopped early: of "1.5e" only "1.5" is read, so the result is 0.
    if (end != text.data() + text.size()) return 0;
    if (error != std::errc::result_out_of_range) return value;
    // Too large or too small: strtod() tells which, by an infinity or by (nearly) 0.
    static const locale_t classic = newlocale(LC_ALL_MASK, "C", nullptr);
    constexpr double limit = std::numeric_limits<double>::max();
    // 1e999 becomes the largest double instead of an infinity, and 1e-999 becomes 0.
    return std::clamp(strtod_l(text.c_str(), nullptr, classic), -limit, limit);
}

void JSONNumberParser::reset() {
    JSONParserWithResult::reset();
    state_ = State::start;
    text_.clear();
}

IJSONParser::Answer JSONNumberParser::parse(JSONInput& input) {
    while (!input.empty()) {
        const char ch = input.take();
        if (!accepts(ch)) return SyntaxError;
        text_ += ch;
        // At the end of a piece this is the `following` of the input. With 0 there, "12" is
        // complete; with '3' it waits for more.
        if (continuesNumber(input.next())) continue;
        if (state_ == State::integerPart) {
            result_ = std::make_unique<IntegerValue>(toInteger(text_));
        } else {
            result_ = std::make_unique<DoubleValue>(toDouble(text_));
        }
        return ValueComplete;
    }
    return MoreNeeded;
}

// Moves the state on even when it refuses the character, so reset() is needed after an error.
bool JSONNumberParser::accepts(char ch) {
    switch (state_) {
        case State::start:
            state_ = ch == '.' ? State::fraction : State::integerPart;
            return isDigit(ch) || ch == '-' || ch == '.';
        case State::integerPart:
            if (ch == '.') {
                state_ = State::fraction;
                return true;
            }
            // Digits leave the state alone, so "12" stays an integer, while "1e5" passes on to the
            // exponent and becomes a double.
            [[fallthrough]];
        case State::fraction:
            if (isDigit(ch)) return true;
            state_ = State::exponentSign;
            return isExponentSign(ch);
        case State::exponentSign:
            state_ = State::exponent;
            return isDigit(ch) || ch == '+' || ch == '-';
        case State::exponent:
            return isDigit(ch);
    }
    return false;
}
