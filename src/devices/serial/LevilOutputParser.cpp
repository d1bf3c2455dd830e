#include "devices/serial/LevilOutputParser.h"

#include "foundation/text/strings.h"

/// Far more than the box sends. What is longer is dropped up to the next "$".
constexpr std::size_t longestSentence = 1024;

bool LevilOutputParser::parse(char c) {
    if (state_ == Waiting) {
        if (c != '$') return false;
        sentence_.clear();
        state_ = InName;
    } else if (state_ == InValues && c == '\n') {
        state_ = Waiting;
        splitSentence();
        return true;
    } else if (c == ',') {
        state_ = InValues;
    }
    sentence_ += c;
    if (sentence_.size() > longestSentence) state_ = Waiting;
    return false;
}

void LevilOutputParser::splitSentence() {
    const std::size_t comma = sentence_.find(',');
    name_.assign(sentence_, 0, comma);
    sentence_ += ',';  // so that an empty last value counts
    values_.clear();
    parseSeparatedString(values_, std::string_view(sentence_).substr(comma + 1), ',');
}
