#include "graphics/fonts/textLayout.h"

#include <algorithm>

using namespace irr;

std::wstring makeWordWrappedText(std::wstring_view text, u32 maxWidth, const gui::IGUIFont& font,
                                 bool hyphenate, bool removeTrailingLineFeeds) {
    std::wstring wrapped;
    std::wstring line;  // what the current line holds so far
    std::size_t blank = line.npos;
    const auto startLine = [&](std::wstring_view rest) {
        line = std::wstring(rest);
        blank = line.npos;
    };

    for (const wchar_t character : text) {
        line += character;
        if (character == L'\n') {
            wrapped += line;
            startLine({});
            continue;
        }
        if (character == L' ' || character == L'\t') blank = line.size() - 1;
        if (font.getDimension(line.c_str()).Width <= maxWidth) continue;

        if (blank != line.npos) {
            wrapped.append(line, 0, blank) += L'\n';
            startLine(std::wstring_view(line).substr(blank + 1));
        } else if (line.size() >= 3) {  // the last letter that fitted makes room for the hyphen
            wrapped.append(line, 0, line.size() - 2) += hyphenate ? L"-\n" : L"\n";
            startLine(std::wstring_view(line).substr(line.size() - 2));
        } else {
            wrapped += line;
            startLine({});
        }
    }
    wrapped += line;
    if (removeTrailingLineFeeds) wrapped.erase(wrapped.find_last_not_of(L'\n') + 1);
    return wrapped;
}

void breakGUIElementText(gui::IGUIElement& element, const gui::IGUIFont& font, f32 margin, bool hyphenate,
                         bool removeTrailingLineFeeds) {
    const f32 width = f32(element.getRelativePosition().getWidth());
    const auto maxWidth = static_cast<u32>(std::max(width - 2 * margin * width, 0.0f));
    element.setText(
        makeWordWrappedText(element.getText(), maxWidth, font, hyphenate, removeTrailingLineFeeds).c_str());
}

std::wstring leaveOutMiddle(const std::wstring& text, const gui::IGUIFont& font, s32 width) {
    std::wstring shown = text;
    for (std::size_t half = text.size() / 2; half > 0; --half) {
        if (static_cast<s32>(font.getDimension(shown.c_str()).Width) <= width) break;
        shown = text.substr(0, half) + L"..." + text.substr(text.size() - half);
    }
    return shown;
}

std::wstring calculateUnderlineDashes(const gui::IGUIFont& font, const wchar_t* text) {
    const u32 dash = std::max(font.getDimension(L"-").Width, 1u);
    return std::wstring(font.getDimension(text).Width / dash + 1, L'-');
}
