/*
 * Reads a JSON text of any kind by choosing a parser from the first character of the value and
 * passing the input on to it. Arrays and objects read what is inside them with a further
 * JSONParser, the nested one of their owner, so the depth of the text becomes a chain of parsers.
 * Each level keeps its own state, which lets the text stop at any character and continue with the
 * next call. A finished value moves from the nested parser into its container, and the nested
 * parser must be reset before it can read the next one.
 */
#include "foundation/text/json/JSONParser.h"

#include <string>
#include <utility>

#include "foundation/text/json/JSONNumberParser.h"
#include "foundation/text/json/JSONStringParser.h"

/// Of arrays and objects inside each other. A reply of many "[" must not use up the stack.
static constexpr int maxDepth = 256;

// The zero counts as blank, so it may also stand behind a complete value.
static bool isBlank(char ch) { return ch == ' ' || ch == '\n' || ch == '\r' || ch == '\t' || ch == '\0'; }

// Compares the input with a fixed word and makes the value at its last character. The word is
// matched from its first letter, which JSONParser::open() therefore leaves in the input.
class JSONSpecialTokenParser final : public JSONParserWithResult {
public:
    using Factory = std::unique_ptr<IRPCValue> (*)();

    JSONSpecialTokenParser(std::string_view token, Factory makeValue)
        : token_(token), makeValue_(makeValue) {}

    void reset() override {
        JSONParserWithResult::reset();
        matched_ = 0;
    }

    Answer parse(JSONInput& input) override {
        while (!input.empty()) {
            if (input.take() != token_[matched_]) return SyntaxError;
            if (++matched_ < token_.size()) continue;
            result_ = makeValue_();
            return ValueComplete;
        }
        return MoreNeeded;
    }

private:
    // Not a copy: the characters must outlive the parser, as string literals do.
    std::string_view token_;
    Factory makeValue_;
    std::size_t matched_ = 0;
};

/// Reads an array behind its "[".
class JSONArrayParser final : public JSONParserWithResult {
public:
    // Only keeps the reference, as the owner is still being constructed at this time.
    explicit JSONArrayParser(JSONParser& owner) : owner_(owner) {}

    void reset() override {
        JSONParserWithResult::reset();
        state_ = State::start;
        array_ = ArrayValue();
    }

    Answer parse(JSONInput& input) override {
        while (!input.empty()) {
            if (state_ == State::element) {
                JSONParser& element = owner_.nested();
                const Answer answer = element.parse(input);
                // With MoreNeeded the state stays at the element, so the next piece goes straight
                // to the nested parser.
                if (answer != ValueComplete) return answer;
                array_.append(element.stealResult());
                // Without this the nested parser would still be complete and take the next element
                // for surplus text.
                element.reset();
                state_ = State::afterElement;
                continue;
            }
            const char ch = input.next();
            // The character is only looked at, because it belongs to the element. A ']' is
            // accepted here for "[]", but after a comma the nested parser gets it and refuses it,
            // so "[1,]" is an error.
            if (state_ == State::start && ch != ']' && !isBlank(ch)) {
                state_ = State::element;
                continue;
            }
            input.take();
            if (isBlank(ch)) continue;
            if (ch == ']') {
                result_ = std::make_unique<ArrayValue>(std::move(array_));
                return ValueComplete;
            }
            if (ch != ',') return SyntaxError;
            state_ = State::element;
        }
        return MoreNeeded;
    }

private:
    enum class State { start, element, afterElement };

    JSONParser& owner_;
    State state_ = State::start;
    ArrayValue array_;
};

/// Reads an object behind its "{".
class JSONObjectParser final : public JSONParserWithResult {
public:
    explicit JSONObjectParser(JSONParser& owner) : owner_(owner) {}

    void reset() override {
        JSONParserWithResult::reset();
        state_ = State::start;
        name_.reset();
        object_ = ObjectValue();
    }

    Answer parse(JSONInput& input) override {
        while (!input.empty()) {
            if (state_ == State::name) {
                // The name's parser starts behind the quotation mark, which was taken when this
                // state was chosen.
                if (name_.parseText(input) == MoreNeeded) return MoreNeeded;
                state_ = State::afterName;
            } else if (state_ == State::value) {
                const Answer answer = owner_.nested().parse(input);
                if (answer != ValueComplete) return answer;
                // A second member of the same name makes the whole text an error.
                if (!addMember()) return SyntaxError;
                state_ = State::afterValue;
            } else {
                const char ch = input.take();
                if (isBlank(ch)) continue;
                if (!accepts(ch)) return SyntaxError;
                if (ch == '}') {
                    result_ = std::make_unique<ObjectValue>(std::move(object_));
                    return ValueComplete;
                }
                // The character alone is enough to choose the state, since accepts() has just
                // checked that it fits the present one.
                state_ = ch == '"' ? State::name : ch == ':' ? State::value : State::afterComma;
            }
        }
        return MoreNeeded;
    }

private:
    enum class State { start, name, afterName, value, afterValue, afterComma };

    bool accepts(char ch) const {
        switch (state_) {
            case State::start:
                return ch == '"' || ch == '}';
            case State::afterName:
                return ch == ':';
            case State::afterValue:
                return ch == ',' || ch == '}';
            // Behind a comma, where a '}' is refused: {"a":1,} is an error.
            default:
                return ch == '"';
        }
    }

    /// False when there is one of that name.
    bool addMember() {
        // After a failure the name and the nested parser are left as they are; the reset() that
        // follows a syntax error in JSONParser::parse() clears them.
        if (!object_.insert(name_.getText(), owner_.nested().stealResult())) return false;
        name_.reset();
        owner_.nested().reset();
        return true;
    }

    JSONParser& owner_;
    State state_ = State::start;
    JSONStringParser name_;
    ObjectValue object_;
};

static std::unique_ptr<IRPCValue> createNull() { return std::make_unique<NULLValue>(); }
static std::unique_ptr<IRPCValue> createTrue() { return createRPCValue(true); }
static std::unique_ptr<IRPCValue> createFalse() { return createRPCValue(false); }

/// The first character of each value, in the order of the parsers. Numbers have more of them.
static constexpr std::string_view firstCharacters = "\"tfn-[{";

// The order must match firstCharacters, whose positions are the indices here. The nested parser
// isn't made here, as each one would then make another without end.
JSONParser::JSONParser()
    : parsers_{std::make_unique<JSONStringParser>(),
               std::make_unique<JSONSpecialTokenParser>("true", createTrue),
               std::make_unique<JSONSpecialTokenParser>("false", createFalse),
               std::make_unique<JSONSpecialTokenParser>("null", createNull),
               std::make_unique<JSONNumberParser>(),
               std::make_unique<JSONArrayParser>(*this),
               std::make_unique<JSONObjectParser>(*this)} {}

JSONParser::~JSONParser() = default;

void JSONParser::reset() {
    // In any other state current_ is set, as parse() leaves State::waiting only with a parser at
    // hand. The early return also ends the walk down the nested parsers at the first idle one.
    if (state_ == State::waiting) return;
    state_ = State::waiting;
    current_->reset();
    if (nested_) nested_->reset();
}

IJSONParser::Answer JSONParser::parse(JSONInput& input) {
    // Blanks are skipped with a check for the end, because next() gives the `following` character
    // there, and its usual 0 is a blank too.
    if (state_ == State::waiting) {
        while (isBlank(input.next()) && !input.empty()) input.take();
        if (input.empty()) return MoreNeeded;
        current_ = open(input);
        if (!current_) return SyntaxError;
        state_ = State::reading;
    }
    if (state_ == State::reading) {
        const Answer answer = current_->parse(input);
        if (answer == ValueComplete) state_ = State::complete;
        if (answer == SyntaxError) {
            // Deletes the half-read value on all levels. It has to come before the new state,
            // which it would otherwise set back to waiting; State::error then refuses further text
            // until the next reset().
            reset();
            state_ = State::error;
        }
        return answer;
    }
    // Behind a complete value only blanks may follow. One character is taken for each call, so the
    // loop over a whole text gets on.
    if (!input.empty() && !isBlank(input.take())) state_ = State::error;
    return state_ == State::complete ? ValueComplete : SyntaxError;
}

// `next` lets a number see its end: for "12," the call with '1' and '2' needs more, and the one
// with '2' and ',' completes it.
IJSONParser::Answer JSONParser::parse(char ch, char next) {
    JSONInput input({&ch, 1}, next);
    return parse(input);
}

IJSONParser::Answer JSONParser::parse(std::string_view text) {
    JSONInput input(text);
    Answer answer = ValueComplete;
    while (!input.empty()) answer = parse(input);
    return answer;
}

// The parser was last chosen by open(), so there is none before the first value. Taking the result
// doesn't make this parser ready for another value; reset() does.
std::unique_ptr<IRPCValue> JSONParser::stealResult() { return current_ ? current_->stealResult() : nullptr; }

IRPCValue* JSONParser::getResult() const { return current_ ? current_->getResult() : nullptr; }

// Gives the parser for the value, or null when no value starts like this or the nesting is too
// deep. At depth 256 strings, numbers and words can still be read, but no array or object.
IJSONParser* JSONParser::open(JSONInput& input) {
    const char first = input.next();
    const bool isNumber = (first >= '0' && first <= '9') || first == '.';
    // All beginnings of a number share the place of '-': for '7' or '.' the index is 4, that of
    // the number parser.
    const std::size_t index = firstCharacters.find(isNumber ? '-' : first);
    const bool nests = first == '[' || first == '{';
    if (index == std::string_view::npos || (nests && depth_ == maxDepth)) {
        // Takes the refused character, so that a caller's loop comes to an end.
        input.take();
        return nullptr;
    }
    // The parsers of strings, arrays and objects start behind the opening character; the others
    // need it as part of the value.
    if (nests || first == '"') input.take();
    return parsers_[index].get();
}

// Made at the first use and then kept for later values. The array and the object parser of a level
// can share it, as only one of them is current at a time.
JSONParser& JSONParser::nested() {
    if (!nested_) {
        nested_ = std::make_unique<JSONParser>();
        nested_->depth_ = depth_ + 1;
    }
    return *nested_;
}
