/*
 * Splits a configuration text into a table in a single pass over its characters. For a file, the
 * bytes first lose their byte order mark and become wide characters. A token is stored only when
 * its ',' or ';' arrives, so text behind the last separator doesn't get into the result. Each
 * parse() replaces the former result.
 */
#include "foundation/text/UnicodeCfgParser.h"

#include <iostream>

#include "foundation/files/assets.h"
#include "foundation/text/byteOrderMark.h"
#include "foundation/text/utf8.h"

// Prints the tokens that the line has kept; the surplus one isn't among them.
static void reportSurplusToken(const UnicodeCfgParser::Line& line) {
    std::wstring tokens;
    for (const std::wstring& token : line) {
        if (&token != &line.front()) tokens += L',';
        tokens += token;
    }
    std::cerr << "Parser Error: Too many tokens in line: " << convertWStringToUtf8String(tokens) << std::endl;
}

void UnicodeCfgParser::parse(std::wstring_view text) {
    const Line emptyLine(tokenCount_);
    lines_.assign(1, emptyLine);
    std::wstring token;
    std::size_t index = 0;
    bool escaped = false;
    bool atStart = true;
    for (const wchar_t c : text) {
        if (escaped) {
            token += c == L'n' ? L'\n' : c;
            escaped = false;
        } else if (c == L',' || c == L';') {
            if (index < tokenCount_)
                lines_.back()[index] = token;
            else
                reportSurplusToken(lines_.back());
            token.clear();
            atStart = true;
            ++index;
            if (c == L';') {
                lines_.push_back(emptyLine);
                index = 0;
            }
        } else if (c == L'\\') {
            escaped = true;
            // An escaped blank thus counts even at the start of a token, where a plain one is
            // skipped.
            atStart = false;
        } else if (c != L'\n' && c != L'\r' && !(atStart && (c == L' ' || c == L'\t'))) {
            token += c;
            atStart = false;
        }
    }
    if (index == 0) lines_.pop_back();  // opened by the last ';'
}

bool UnicodeCfgParser::parseFromUTF8File(irr::io::IFileSystem* fileSystem, const std::string& path) {
    const auto bytes = loadFileWithAssetSupport(*fileSystem, path);
    if (bytes) parse(convertUtf8ToWString(skipByteOrderMark(*bytes)));
    return bytes.has_value();
}
