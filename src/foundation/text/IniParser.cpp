/*
 * Recognises ini lines with a state machine that keeps its place when the input ends, so text may
 * come in pieces of any size. readLine() collects section, key and value as written, and the two
 * escape functions translate between that form and the meaning by one shared table.
 * dropDamagedIniLines() filters a whole text before it is parsed, by the same rules for where a
 * name or key ends.
 */
#include "foundation/text/IniParser.h"

#include <algorithm>
#include <array>

#include "foundation/text/byteOrderMark.h"
#include "foundation/text/strings.h"

namespace {

struct Escape {
    char plain;
    char escaped;  // behind a backslash
};
// takeUntil() stops at ']' and '=' even behind a backslash, so their escaped forms must not
// contain these bytes: "a=b" is written as "a\2b".
constexpr Escape escapes[] = {{'\t', 't'}, {'\n', 'n'}, {'\r', 'r'},  {' ', ' '}, {'#', '#'},
                              {';', ';'},  {'[', '0'},  {'\\', '\\'}, {']', '1'}, {'=', '2'}};

/// By the plain byte; 0 for those that stay as they are.
constexpr auto escapedForms = [] {
    std::array<char, 256> forms{};
    for (const Escape& escape : escapes) forms[static_cast<unsigned char>(escape.plain)] = escape.escaped;
    return forms;
}();

bool isBlank(char c) { return c == ' ' || c == '\t' || c == '\n' || c == '\r'; }

/// Takes the text up to the mark, or all of it. True when the mark was there; then it is taken as well.
bool takeUntil(char mark, std::string_view& text, std::string_view& piece) {
    const std::size_t length = text.find(mark);
    // Without the mark, length is npos and substr() gives the whole rest. With it, one byte more
    // is removed: "key=1" leaves "1".
    piece = text.substr(0, length);
    const bool found = length != text.npos;
    text.remove_prefix(piece.size() + found);
    return found;
}

/// Blanks in front of the '=' don't belong to the key, but an escaped one does.
void trimKey(std::string& key) {
    while (key.ends_with(' ') || key.ends_with('\t')) {
        // An odd number of backslashes in front means that the last one escapes the blank; an even
        // number is made of escaped backslashes. With one, size 3 and 'a' at 0 give 3 - 2 - 0 = 1
        // and the blank stays; with two it is 4 - 2 - 0 = 2 and it goes. A key never starts with a
        // blank, so the size is at least 2 here.
        const std::size_t beforeBackslashes = key.find_last_not_of('\\', key.size() - 2);
        const std::size_t backslashes = key.size() - 2 - beforeBackslashes;  // npos is -1
        if (backslashes % 2 == 1) break;
        key.pop_back();
    }
}

}  // namespace

bool IniParser::readLine(std::string_view& text) {
    std::string_view piece;
    while (!text.empty()) {
        const char byte = text.front();
        switch (state_) {
            case State::lineStart:
                // Cleared only when the next line starts, so that key and value can still be read
                // after readLine() has returned true.
                key_.clear();
                value_.clear();
                text.remove_prefix(1);
                if (byte == '#' || byte == ';') {
                    state_ = State::comment;
                } else if (byte == '[') {
                    section_.clear();
                    state_ = State::section;
                } else if (!isBlank(byte)) {
                    key_ = byte;  // even a '='
                    state_ = State::key;
                }
                break;
            case State::comment:
                if (takeUntil('\n', text, piece)) state_ = State::lineStart;
                break;
            case State::section:
                // What follows the ']' is skipped like a comment. A name without one runs on into
                // the next lines.
                if (takeUntil(']', text, piece)) state_ = State::comment;
                section_ += piece;
                break;
            case State::key: {
                // Line ends belong to the key: a line without '=' continues in the next one.
                const bool complete = takeUntil('=', text, piece);
                key_ += piece;
                if (!complete) break;
                trimKey(key_);
                state_ = State::afterEquals;
                break;
            }
            case State::afterEquals:
                // The byte stays in the text for State::value. A line feed is a blank too, but
                // skipping it would make the next line the value of a key that has none.
                if (byte == '\n' || !isBlank(byte))
                    state_ = State::value;
                else
                    text.remove_prefix(1);
                break;
            case State::value: {
                const bool complete = takeUntil('\n', text, piece);
                // Carriage returns are dropped anywhere in the value; blanks at its end are kept.
                std::ranges::copy_if(piece, std::back_inserter(value_), [](char c) { return c != '\r'; });
                if (!complete) break;
                state_ = State::lineStart;
                return true;
            }
        }
    }
    return false;
}

std::string escapeIniStrings(std::string_view text) {
    std::string result;
    result.reserve(text.size());
    for (const char c : text) {
        // The cast keeps bytes above 127 from becoming negative indices where char is signed.
        const char escaped = escapedForms[static_cast<unsigned char>(c)];
        if (escaped) result += '\\';
        result += escaped ? escaped : c;
    }
    return result;
}

std::string unescapeIniStrings(std::string_view text) {
    std::string result;
    std::size_t done = 0;
    // Going on two bytes further keeps the second backslash of a pair from starting an escape of
    // its own. For "a\2b" the backslash is at 1: "a" and '=' are appended, and the rest starts at
    // 3.
    for (std::size_t backslash; (backslash = text.find('\\', done)) != text.npos; done = backslash + 2) {
        // A single backslash at the end counts as an unknown escape. What has been converted so
        // far is thrown away.
        if (backslash + 1 == text.size()) return std::string(text);
        const auto* escape = std::ranges::find(escapes, text[backslash + 1], &Escape::escaped);
        if (escape == std::end(escapes)) return std::string(text);
        result.append(text, done, backslash - done) += escape->plain;
    }
    return result.append(text, done);
}

std::string dropDamagedIniLines(std::string_view text) {
    std::string sound;
    bool isNameDamaged = false;
    for (const std::string& line : parseSeparatedString(skipByteOrderMark(text), '\n')) {
        const std::size_t start = line.find_first_not_of(" \t\r");
        if (start == line.npos) continue;
        const bool isName = line[start] == '[';
        // The search starts behind the first byte, since readLine() takes even a '=' there as part
        // of the key. Comments without a '=' are left out too, which changes nothing for the
        // parser.
        const bool isWhole =
            line.find(isName ? ']' : '=', start + 1) != line.npos && line.find('\0') == line.npos;
        // Without its name line, the keys of a damaged section would fall to the section before
        // it, so they are dropped until the next name.
        if (isName) isNameDamaged = !isWhole;
        if (isWhole && !isNameDamaged) sound += line + '\n';
    }
    return sound;
}
