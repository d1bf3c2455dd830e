#include "charts/elements/remarksEncoding.h"

#include <algorithm>
#include <optional>
#include <utility>

constexpr char extensionMark = '\x02';

static void readPairs(std::string_view pairs, RemarksExtension& extension) {
    std::optional<std::string> key;  // once its '=' has been read
    std::string collected;
    bool escaped = false;
    for (const char byte : pairs) {
        if (std::exchange(escaped, false)) {
            collected += byte;
        } else if (byte == '\\') {
            escaped = true;
        } else if (byte == '=' && !key) {
            key = std::exchange(collected, {});
        } else if (byte == ';' && key) {
            extension.emplace(*key, std::exchange(collected, {}));
            key.reset();
        } else {
            collected += byte;
        }
    }
    if (key && !escaped) extension.emplace(*key, collected);
}

static void appendEscaped(std::string& remark, std::string_view text, char terminator) {
    for (const char byte : text) {
        if (byte == terminator || byte == '\\') remark += '\\';
        remark += byte;
    }
}

int findEndOfRealRemarks(std::string_view remark) {
    return static_cast<int>(std::min(remark.rfind(extensionMark), remark.size()));
}

void parseRemarksExtension(std::string_view remark, std::string* text, RemarksExtension* extension) {
    const auto end = static_cast<std::size_t>(findEndOfRealRemarks(remark));
    if (extension && end < remark.size()) readPairs(remark.substr(end + 1), *extension);
    if (text) *text = remark.substr(0, end);
}

std::string addExtensionsToRemark(std::string_view text, const RemarksExtension& extension) {
    if (extension.empty()) return std::string(text);
    std::string remark(text.substr(0, text.find(extensionMark)));
    char separator = extensionMark;
    for (const auto& [key, value] : extension) {
        remark += std::exchange(separator, ';');
        appendEscaped(remark, key, '=');
        remark += '=';
        appendEscaped(remark, value, ';');
    }
    return remark;
}

std::string mergeRemarksWithExtensions(std::string_view first, std::string_view separator,
                                       std::string_view second) {
    if (first.empty()) return std::string(second);
    if (second.empty()) return std::string(first);
    std::string firstText, secondText;
    RemarksExtension extension;
    parseRemarksExtension(second, &secondText, &extension);  // before the other, so that its values stay
    parseRemarksExtension(first, &firstText, &extension);
    return addExtensionsToRemark(firstText.append(separator).append(secondText), extension);
}
