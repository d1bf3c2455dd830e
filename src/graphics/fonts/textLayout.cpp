/*
 * Measures texts with the font at its current scale and derives line breaks or a smaller share of
 * that scale from the result. makeFittingText() tries shares from 1 downwards and has
 * makeWordWrappedText() break the lines anew for each. getLeastShare() is the common lower limit,
 * so what is computed here holds only while the font's scale stays the same.
 */
#include "graphics/fonts/textLayout.h"

#include <algorithm>

using namespace irr;

f32 getLeastShare(const gui::IGUIFont& font) {
    constexpr f32 leastLineHeight = 9;
    return std::min(leastLineHeight / f32(font.getDimension(L"O").Height), 1.0f);
}

/// Left free beside a text that has to get smaller anyway. What fits by itself may fill its place.
static f32 getSideMargin(const gui::IGUIFont& font) { return 0.3f * f32(font.getDimension(L"O").Height); }

f32 getFittingShare(const gui::IGUIFont& font, core::dimension2du text, core::dimension2di place) {
    constexpr s32 rounding = 1;  // of places that were worked out from the text
    const core::dimension2di size(text);
    f32 share = 1;
    if (size.Width > place.Width + rounding)
        share = (f32(place.Width) - getSideMargin(font)) / f32(size.Width);
    // Of a single line in a low place hardly more than blank rows are cut.
    if (text.Height > font.getDimension(L"O").Height && size.Height > place.Height + rounding)
        share = std::min(share, f32(place.Height) / f32(size.Height));
    // A place narrower than the margin makes the share negative; the least one replaces it.
    return share < 1 ? std::max(share, getLeastShare(font)) : 1;
}

static u32 getWidestWord(std::wstring_view text, const gui::IGUIFont& font) {
    // Starts at 1 because makeFittingText() divides by the result.
    u32 widest = 1;
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find_first_of(L" \t\n", start), text.size());
        widest =
            std::max(widest, font.getDimension(std::wstring(text.substr(start, end - start)).c_str()).Width);
        start = end + 1;
    }
    return widest;
}

std::wstring makeFittingText(std::wstring_view text, core::dimension2di place, const gui::IGUIFont& font,
                             bool hyphenate) {
    constexpr f32 step = 0.95f;
    const f32 least = getLeastShare(font), widestWord = f32(getWidestWord(text, font));
    f32 width = f32(std::max(place.Width, 0));
    for (f32 share = 1;; share = std::max(share, least)) {
        // Text drawn at a share takes up that part of its measured width, so a place of 200 at
        // share 0.8 holds lines measuring 250.
        std::wstring lines = makeWordWrappedText(text, u32(width / share), font, hyphenate, true);
        const f32 height = f32(font.getDimension(lines.c_str()).Height) * share;
        const bool fits = height <= f32(place.Height) || lines.find(L'\n') == lines.npos;
        // The comparison with `least` is exact, since std::max() returns that very value; this
        // ends the loop even if nothing fits.
        if (share == least || (fits && widestWord * share <= width)) return lines;

        // Only the first pass has share 1, so the margin is taken off once.
        if (share == 1) width = std::max(width - getSideMargin(font), 0.0f);
        // Goes down by 5 %, or at once to where the widest word fits if that is smaller.
        share = std::min(share * step, width / widestWord);
    }
}

std::wstring makeWordWrappedText(std::wstring_view text, u32 maxWidth, const gui::IGUIFont& font,
                                 bool hyphenate, bool removeTrailingLineFeeds) {
    std::wstring wrapped;
    std::wstring line;  // what the current line holds so far
    std::size_t blank = line.npos;
    const auto startLine = [&](std::wstring_view rest) {
        // Copied before the assignment, because `rest` may point into `line` itself.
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
            // The line feed takes the place of the blank, and what follows it begins the next
            // line.
            wrapped.append(line, 0, blank) += L'\n';
            startLine(std::wstring_view(line).substr(blank + 1));
        } else if (line.size() >= 3) {  // the last letter that fitted makes room for the hyphen
            // If "abcdef" becomes too wide with the f, "abcd-" is finished and "ef" carried over.
            wrapped.append(line, 0, line.size() - 2) += hyphenate ? L"-\n" : L"\n";
            startLine(std::wstring_view(line).substr(line.size() - 2));
        } else {
            wrapped += line;
            startLine({});
        }
    }
    wrapped += line;
    // If nothing but line feeds is left, npos + 1 wraps to 0 and the whole text is erased.
    if (removeTrailingLineFeeds) wrapped.erase(wrapped.find_last_not_of(L'\n') + 1);
    return wrapped;
}

void breakGUIElementText(gui::IGUIElement& element, const gui::IGUIFont& font, f32 margin, bool hyphenate) {
    core::dimension2di place = element.getRelativePosition().getSize();
    place.Width = static_cast<s32>(f32(place.Width) * (1 - 2 * margin));
    // Breaks become part of the element's text and are kept by a later call, even if the element
    // has grown.
    element.setText(makeFittingText(element.getText(), place, font, hyphenate).c_str());
}

std::wstring leaveOutMiddle(const std::wstring& text, const gui::IGUIFont& font, s32 width) {
    // Measured at the current scale: a place of 100 with a least share of 0.25 allows 400.
    const f32 widest = f32(width) / getLeastShare(font);
    std::wstring shown = text;
    for (std::size_t half = text.size() / 2; half > 0; --half) {
        if (f32(font.getDimension(shown.c_str()).Width) <= widest) break;
        // Shortens both ends by one letter per pass; the last form, one letter on each side, is
        // returned even if too wide.
        shown = text.substr(0, half) + L"..." + text.substr(text.size() - half);
    }
    return shown;
}

std::wstring calculateUnderlineDashes(const gui::IGUIFont& font, const wchar_t* text) {
    // At least 1, to keep the division valid for a font without a dash. A text of 100 with dashes
    // of 8 gets 12 + 1 = 13.
    const u32 dash = std::max(font.getDimension(L"-").Width, 1u);
    return std::wstring(font.getDimension(text).Width / dash + 1, L'-');
}
