/*
 * Shows a text. Layout converts it from UTF-8, breaks it into lines that fit the width and fills a
 * mesh with its letters; render only draws that mesh, at the place and in the style of the last
 * layout. toHTML and print use the text as it was given, without these line ends.
 */
#include "gui/hypertext/TextElement.h"

#include <ostream>

#include "foundation/text/utf8.h"
#include "graphics/fonts/FontScope.h"

using namespace irr;

constexpr s32 FrameWidth = 3;

static bool isBlank(wchar_t character) { return character == L' ' || character == L'\t'; }

/// Makes line ends of blanks so that lines fit the width. A word that doesn't fit stays whole.
static void wrap(std::wstring& text, u32 maxWidth, const FlexibleFont& font) {
    std::wstring line;
    // The start of the current line, and the last blank in it that can still become a line end.
    std::size_t start = 0, blank = text.npos;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == L'\n') {
            start = i + 1;
            blank = text.npos;
        }
        if (isBlank(text[i])) blank = i;
        const wchar_t next = i + 1 < text.size() ? text[i + 1] : L'\n';
        // The line is measured at a blank and at the end of a word. In "aa bb" that is after the
        // blank and after the last b; if the whole is too wide then, the blank becomes the line
        // end and bb starts the next line.
        const bool insideWord = i != blank && !isBlank(next) && next != L'\n';
        if (blank == text.npos || insideWord) continue;  // measuring every letter would take much longer

        line.assign(text, start, i + 1 - start);
        if (font.getDimension(line.c_str()).Width <= maxWidth) continue;
        // One character replaces another, so the length and the index i stay valid.
        text[blank] = L'\n';
        start = blank + 1;
        blank = text.npos;
    }
}

TextElement::TextElement(video::IVideoDriver& driver, std::string text)
    : driver_(driver), text_(std::move(text)) {
    letters_.setHardwareMappingHint(scene::EHM_STATIC);
}

// The driver finds its copy of the mesh by the address of letters_, so the copy must go before the
// mesh does.
TextElement::~TextElement() { driver_.removeHardwareBuffer(&letters_); }

core::recti TextElement::calcRelativeViewPort(const Style& style, s32 width) {
    style_ = style;
    if (!style.font) return place_ = {0, 0, width, 0};

    const FlexibleFont& font = *style.font;
    const FontScope scale(*style.font, style.size);
    std::wstring text = convertUtf8ToWString(text_);
    // The width must not be negative: as u32 it would be huge, and no line would be broken.
    wrap(text, static_cast<u32>(width), font);

    // Layout can run again, and the letters of the last time must not stay.
    letters_.Vertices.set_used(0);
    letters_.Indices.set_used(0);
    font.fillMeshBuffer(letters_, text.c_str(), font.getDefaultTabSize(), style.centered, style.textColor);
    lettersSize_ = font.getDimensionWithTabs(text.c_str(), font.getDefaultTabSize(), {1, 1});

    const core::dimension2du size = font.getDimension(text.c_str());
    const s32 frame = style.framed ? 2 * FrameWidth : 0;
    const s32 usedWidth = std::min(limitLength(size.Width) + frame, width);
    // A text 100 wide in a width of 300 goes from 100 to 200.
    const s32 left = style.centered ? width / 2 - usedWidth / 2 : 0;
    return place_ = {left, 0, left + usedWidth, limitLength(size.Height) + frame};
}

void TextElement::render(core::position2di origin, const PageView& view) const {
    if (!style_.font) return;
    core::recti place = place_ + origin;
    if (style_.boxed) view.driver.draw2DRectangle(view.getBoxColor(style_, place), place, &view.clip);
    if (style_.framed) {
        view.drawFrame(style_, place);
        // The letters lie inside the frame, for which layout has added these pixels on both sides.
        place.UpperLeftCorner += core::position2di(FrameWidth, FrameWidth);
        place.LowerRightCorner -= core::position2di(FrameWidth, FrameWidth);
    }
    const FontScope scale(*style_.font, style_.size);
    style_.font->drawFontMeshBuffer(letters_, lettersSize_, place, style_.centered, false, &view.clip);
}

std::string TextElement::toHTML() const {
    if (text_.empty()) return "<br>";
    std::string html;
    for (const char character : text_) {
        // Bytes of longer UTF-8 characters pass unchanged, since none of them equals an ASCII
        // character.
        switch (character) {
            case '"':
                html += "&quot;";
                break;
            case '&':
                html += "&amp;";
                break;
            case '<':
                html += "&lt;";
                break;
            case '>':
                html += "&gt;";
                break;
            case '\n':
                html += "<br>";
                break;
            default:
                html += character;
        }
    }
    return html;
}

void TextElement::print(std::ostream& out, int depth) const {
    out << std::string(static_cast<std::size_t>(depth), '-') << "TEXT: " << text_ << '\n';
}
