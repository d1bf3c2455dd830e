#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "foundation/text/json/IJSONParser.h"

/// Reads a JSON value of any kind, or several in a row:
///
///     JSONInput reply(body);
///     while (!reply.empty()) {
///         const auto answer = parser.parse(reply);
///         if (answer == IJSONParser::ValueComplete) use(parser.stealResult());
///         if (answer != IJSONParser::MoreNeeded) parser.reset();
///     }
///
/// Until the reset() blanks may follow a complete value, and everything is an error after an error. A
/// character that can't start a value is an error too, but then the parser goes on waiting for one.
class JSONParser final : public IJSONParser {
public:
    JSONParser();
    ~JSONParser() override;

    void reset() override;
    Answer parse(JSONInput& input) override;
    std::unique_ptr<IRPCValue> stealResult() override;
    IRPCValue* getResult() const override;

    /// A single character; `next` follows it, 0 after the last one.
    Answer parse(char ch, char next);

    /// All of the text, whatever the answers on the way. Gives the last one.
    Answer parse(std::string_view text);

private:
    friend class JSONArrayParser;
    friend class JSONObjectParser;

    enum class State { waiting, reading, complete, error };

    /// The parser for the value that starts here, behind its bracket or quotation mark; null when none can.
    IJSONParser* open(JSONInput& input);

    /// For the values inside an array or object; both can share it, as only one of them is being read.
    JSONParser& nested();

    State state_ = State::waiting;
    std::array<std::unique_ptr<IJSONParser>, 7> parsers_;
    IJSONParser* current_ = nullptr;  // all others are as after their reset()
    int depth_ = 0;                   // arrays and objects around the value
    std::unique_ptr<JSONParser> nested_;
};
