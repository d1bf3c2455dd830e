#pragma once

#include <cstddef>
#include <string>
#include <vector>

/// Reads separated text character by character. The first line is a header, of which only the number of
/// columns counts. Fields may stand in quotation marks, and then hold separators, line ends and doubled
/// quotation marks.
class CSVParser {
public:
    explicit CSVParser(char separator) : separator_(separator) {}

    /// True when a line behind the header has just ended, at its line feed.
    bool parse(char ch);

    /// One field more than the header has columns; surplus fields of the line are dropped. Those that the
    /// line didn't reach hold the text of an earlier line. Valid until the next parse().
    const std::vector<std::string>& getCurrentCSVLine() const { return fields_; }

    /// How many of them the line just ended has filled.
    std::size_t getFieldCount() const { return fieldCount_; }

private:
    enum class State { header, headerQuoted, field, quoted, afterQuote };

    void parseHeader(char ch);
    void endField();

    State state_ = State::header;
    char separator_;
    std::size_t headerSeparators_ = 0;
    std::size_t index_ = 0;  // of the field being read
    std::string text_;       // what it holds so far
    std::vector<std::string> fields_;
    std::size_t fieldCount_ = 0;
};
