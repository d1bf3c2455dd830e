#pragma once

#include <string>
#include <string_view>

/// Reads ini text line by line: "[section]", "key = value", and comments behind '#' or ';'.
/// Names and values come as they are written; unescapeIniStrings() gives what they mean.
class IniParser {
public:
    /// True when the byte has completed a key line.
    bool doStep(char byte) {
        std::string_view text(&byte, 1);
        return readLine(text);
    }

    /// Takes bytes from the front of the text until a key line is complete. False when the text ends before;
    /// the next text then goes on in the same line.
    bool readLine(std::string_view& text);

    const std::string& getSection() const { return section_; }
    const std::string& getKey() const { return key_; }
    const std::string& getValue() const { return value_; }

private:
    enum class State { lineStart, comment, section, key, afterEquals, value };

    State state_ = State::lineStart;
    std::string section_;
    std::string key_;
    std::string value_;
};

/// Any text becomes one that can be a section, a key or a value.
std::string escapeIniStrings(std::string_view text);

/// A text with an unknown escape, such as a Windows path, stays as it is as a whole.
std::string unescapeIniStrings(std::string_view text);

/// Leaves out the lines that would run on into the next ones and so take those with them, and lines with a
/// byte 0. With a damaged section name goes the whole section.
std::string dropDamagedIniLines(std::string_view text);
