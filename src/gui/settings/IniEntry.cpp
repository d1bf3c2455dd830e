#include "gui/settings/IniEntry.h"

#include <algorithm>
#include <iterator>

#include "foundation/text/UnicodeCfgParser.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"

constexpr std::wstring_view valueTypeStr[] = {L"INT",          L"DOUBLE", L"STRING",    L"BOOLEAN",
                                              L"NOT_EDITABLE", L"ONE_OF", L"COLOR_RGB", L"COLOR_RGBA"};

static IniEntry::ValueType getValueType(const std::wstring& name) {
    const auto found = std::ranges::find(valueTypeStr, name);
    if (found == std::end(valueTypeStr)) return IniEntry::NOT_EDITABLE;
    return static_cast<IniEntry::ValueType>(found - std::begin(valueTypeStr));
}

std::vector<IniEntry> IniEntry::parse(std::wstring_view description) {
    UnicodeCfgParser parser(4);
    parser.parse(description);
    std::vector<IniEntry> entries;
    for (const UnicodeCfgParser::Line& line : parser.getResult())
        entries.push_back({convertWStringToUtf8String(line[0]), line[1], convertWStringToUtf8String(line[2]),
                           getValueType(line[3])});
    return entries;
}

bool IniEntry::isCorrectType(std::wstring_view text, ValueType type) {
    const std::string utf8 = convertWStringToUtf8String(text);
    switch (type) {
        case INT:
            return isAnInteger(utf8);
        case DOUBLE:
            return isADouble(utf8);
        default:
            return type == STRING;
    }
}
