#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace irr::io {
class IFileSystem;
}

/// Reads small tables: tokens end with ',' and lines with ';'. Line breaks and blanks before a token don't
/// count. A backslash takes the next character as it is, but "\n" is a line feed.
class UnicodeCfgParser {
public:
    /// Always `tokenCount` long: missing tokens are empty, surplus ones dropped with a message.
    using Line = std::vector<std::wstring>;

    explicit UnicodeCfgParser(unsigned tokenCount) : tokenCount_(tokenCount) {}

    void parse(std::wstring_view text);
    /// False, with the former result, when the file can't be read.
    bool parseFromUTF8File(irr::io::IFileSystem* fileSystem, const std::string& path);

    const std::vector<Line>& getResult() const { return lines_; }

private:
    unsigned tokenCount_;
    std::vector<Line> lines_;
};
