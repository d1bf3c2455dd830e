#pragma once

#include <memory>
#include <string_view>
#include <utility>

#include "foundation/text/json/IRPCValue.h"

/// Text on its way through the parsers, each of which takes its characters off the front.
struct JSONInput {
    /// `following` is the character behind the text, 0 at the end of everything: a number looks at it to see
    /// whether it goes on.
    explicit JSONInput(std::string_view text, char following = 0)
        : at(text.data()), end(text.data() + text.size()), following(following) {}

    bool empty() const { return at == end; }
    char take() { return *at++; }
    char next() const { return empty() ? following : *at; }

    const char* at;
    const char* end;
    char following;
};

/// Reads one kind of JSON value. It may get its text in pieces of any size.
class IJSONParser {
public:
    enum Answer { ValueComplete = 0, MoreNeeded = 1, SyntaxError = 2 };

    virtual ~IJSONParser() = default;

    /// Needed before each new value. Forgets what was read and deletes a result that nobody took.
    virtual void reset() = 0;

    /// Takes characters until one of them completes the value or is an error; without such a one takes all of
    /// them and answers MoreNeeded.
    virtual Answer parse(JSONInput& input) = 0;

    /// The complete value, or null.
    virtual std::unique_ptr<IRPCValue> stealResult() = 0;

    /// The same, still the parser's. Valid until reset() or stealResult().
    virtual IRPCValue* getResult() const = 0;
};

class JSONParserWithResult : public IJSONParser {
public:
    void reset() override { result_.reset(); }
    std::unique_ptr<IRPCValue> stealResult() override { return std::move(result_); }
    IRPCValue* getResult() const override { return result_.get(); }

protected:
    std::unique_ptr<IRPCValue> result_;
};
