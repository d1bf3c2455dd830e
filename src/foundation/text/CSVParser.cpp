/*
 * Splits separated text into fields with a state machine that takes one character per call. The
 * header only sets the size of the row; after it, parse() gathers a field in text_ and hands it to
 * endField() at each separator or line feed outside quotation marks. The strings of the row are
 * reused from line to line.
 */
#include "foundation/text/CSVParser.h"

#include <algorithm>
#include <utility>

bool CSVParser::parse(char ch) {
    switch (state_) {
        case State::header:
            parseHeader(ch);
            return false;
        case State::headerQuoted:
            if (ch == '"') state_ = State::header;
            return false;
        case State::quoted:
            if (ch == '"') {
                state_ = State::afterQuote;
            } else {
                text_ += ch;
            }
            return false;
        // Only the character behind a quotation mark tells whether it closed the field or was the
        // first of a pair. Any other character is then handled as outside quotation marks, hence
        // the break.
        case State::afterQuote:
            if (ch == '"') {
                text_ += '"';
                state_ = State::quoted;
                return false;
            }
            state_ = State::field;
            break;
        case State::field:
            break;
    }
    if (ch == separator_) {
        endField();
    } else if (ch == '\n') {
        endField();
        fieldCount_ = std::min(index_, fields_.size());
        index_ = 0;
        return true;
    } else if (ch == '"') {
        state_ = State::quoted;
    } else if (ch != '\r') {
        text_ += ch;
    }
    return false;
}

void CSVParser::parseHeader(char ch) {
    if (ch == separator_) {
        ++headerSeparators_;
    } else if (ch == '\n') {
        // Two separators mean three columns, and one field more makes four.
        fields_.resize(headerSeparators_ + 2);
        state_ = State::field;
    } else if (ch == '"') {
        state_ = State::headerQuoted;
    }
}

void CSVParser::endField() {
    // The swap hands the old string's memory to the next field. index_ counts on past the end of
    // the row, so parse() has to cap it.
    if (index_ < fields_.size()) std::swap(fields_[index_], text_);
    text_.clear();
    ++index_;
}
