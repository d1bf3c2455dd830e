// Turns outline fonts into a page of distances to their outlines, from which all texts are drawn.
//   fonts OUT.fnt LINE UNDERSCORE FONT.ttf [FONT.ttf...]
// LINE is the height of a line and UNDERSCORE the width of that character, by which the program finds the
// size of its texts; both for letters of 32 pixels an em. The later fonts have the letters that the first one
// lacks. OUT.png comes beside OUT.fnt.

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <limits>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "foundation/Counted.h"

namespace {

constexpr int PixelsPerEm = 32;
constexpr int Spread = 4;  // pixels from the outline to where the distance ends
constexpr int Gap = 1;     // between two glyphs of the page
constexpr int Outline = 128;

/// Distances are measured in drawings so many times as large. Odd, so that a pixel of the page has its middle
/// in that of a drawn one.
constexpr int Magnification = 15;

struct Range {
    char32_t first, last;
};
constexpr std::array Characters = {
    Range{0x20, 0x7E},      // ASCII
    Range{0xA0, 0x17F},     // the Latin of Europe
    Range{0x18F, 0x18F},    // Azerbaijani
    Range{0x218, 0x21B},    // Romanian
    Range{0x259, 0x259},    // Azerbaijani
    Range{0x2BC, 0x2BC},    // apostrophe of transcribed names
    Range{0x386, 0x3CE},    // Greek
    Range{0x400, 0x45F},    // Cyrillic
    Range{0x490, 0x493},    // Ukrainian, Kazakh
    Range{0x49A, 0x49B},    // қ
    Range{0x4A2, 0x4A3},    // ң
    Range{0x4AE, 0x4B1},    // ү, ұ
    Range{0x4BA, 0x4BB},    // һ
    Range{0x4D8, 0x4D9},    // ә
    Range{0x4E8, 0x4E9},    // ө
    Range{0x1E9E, 0x1E9E},  // capital ß
    Range{0x2013, 0x2014},  // dashes
    Range{0x2018, 0x201E},  // quotation marks
    Range{0x2022, 0x2022},  // bullet
    Range{0x2026, 0x2026},  // ellipsis
    Range{0x2032, 0x2033},  // minutes and seconds
    Range{0x20AC, 0x20AC},  // euro
    Range{0x2116, 0x2116},  // №
};

struct Bitmap {
    int left = 0, top = 0;  // of the upper left pixel, from the pen on the base line; y down
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels{};  // row by row

    /// Nothing surrounds the bitmap.
    int at(int x, int y) const {
        x -= left;
        y -= top;
        return x < 0 || y < 0 || x >= width || y >= height ? 0
                                                           : pixels[static_cast<std::size_t>(y * width + x)];
    }
};

struct Glyph {
    char32_t character = 0;
    int advance = 0;
    Bitmap distances;
    int x = 0, y = 0;  // on the page
};

struct Page {
    int width = 128, height = 128;
};

void check(FT_Error error, const std::string& what) {
    if (error) throw std::runtime_error(what);
}

class Freetype {
public:
    Freetype() { check(FT_Init_FreeType(&library_), "FreeType does not start"); }
    ~Freetype() { FT_Done_FreeType(library_); }
    Freetype(const Freetype&) = delete;
    Freetype& operator=(const Freetype&) = delete;

    /// Lives as long as the library.
    FT_Face open(const char* path) {
        FT_Face face = nullptr;
        check(FT_New_Face(library_, path, 0, &face), std::string("cannot read the font ") + path);
        check(FT_Set_Pixel_Sizes(face, 0, PixelsPerEm * Magnification), std::string("cannot scale ") + path);
        return face;
    }

private:
    FT_Library library_ = nullptr;
};

/// From FreeType's 1/64 pixels of the large drawing to pixels of the page.
double pagePixels(FT_Pos length) { return double(length) / (64 * Magnification); }

/// The large drawing of the glyph in the face's slot: how much of each pixel it covers.
Bitmap drawLarge(FT_GlyphSlot slot) {
    check(FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL), "cannot draw a glyph");
    const FT_Bitmap& drawn = slot->bitmap;
    Bitmap bitmap{slot->bitmap_left, -slot->bitmap_top, static_cast<int>(drawn.width),
                  static_cast<int>(drawn.rows)};
    for (int row = 0; row < bitmap.height; ++row) {
        const std::uint8_t* const pixels = drawn.buffer + row * drawn.pitch;
        bitmap.pixels.insert(bitmap.pixels.end(), pixels, pixels + bitmap.width);
    }
    return bitmap;
}

struct Point {
    float x, y;
};

/// Where the outline passes between the middles of neighbouring pixels.
std::vector<Point> findOutline(const Bitmap& drawing) {
    constexpr int Half = 128;
    std::vector<Point> points;
    for (int y = drawing.top - 1; y < drawing.top + drawing.height; ++y) {
        for (int x = drawing.left - 1; x < drawing.left + drawing.width; ++x) {
            const int here = drawing.at(x, y), right = drawing.at(x + 1, y), below = drawing.at(x, y + 1);
            const auto part = [here](int there) { return float(Half - here) / float(there - here); };
            if ((here < Half) != (right < Half)) points.push_back({float(x) + part(right), float(y)});
            if ((here < Half) != (below < Half)) points.push_back({float(x), float(y) + part(below)});
        }
    }
    return points;
}

/// FreeType has a renderer for distances too, but it loses strokes that cross others and shapes within holes.
/// `thicker` moves the outline outwards, by pixels of the page.
Bitmap measureDistances(const Bitmap& drawing, double thicker) {
    const std::vector<Point> outline = findOutline(drawing);
    const auto pageFloor = [](int length) { return int(std::floor(double(length) / Magnification)); };
    Bitmap distances{pageFloor(drawing.left) - Spread, pageFloor(drawing.top) - Spread};
    distances.width = pageFloor(drawing.left + drawing.width - 1) + 1 + Spread - distances.left;
    distances.height = pageFloor(drawing.top + drawing.height - 1) + 1 + Spread - distances.top;
    for (int row = 0; row < distances.height; ++row) {
        for (int column = 0; column < distances.width; ++column) {
            const int x = (distances.left + column) * Magnification + Magnification / 2;
            const int y = (distances.top + row) * Magnification + Magnification / 2;
            float nearest = std::numeric_limits<float>::max();
            for (const Point& point : outline) {
                const float dx = point.x - float(x), dy = point.y - float(y);
                nearest = std::min(nearest, dx * dx + dy * dy);
            }
            const double inwards = std::sqrt(nearest) / Magnification * (drawing.at(x, y) < 128 ? -1 : 1);
            const double value = Outline + (inwards + thicker) * Outline / Spread;
            distances.pixels.push_back(static_cast<std::uint8_t>(std::lround(std::clamp(value, 0.0, 255.0))));
        }
    }
    return distances;
}

/// Width of an upright stroke, in pixels of the page.
double strokeWidth(FT_Face face) {
    check(FT_Load_Char(face, 'H', FT_LOAD_NO_HINTING), "cannot read the letter H");
    const Bitmap drawing = drawLarge(face->glyph);
    const int right = drawing.left + drawing.width;
    const auto isCovered = [&](int x) { return drawing.at(x, drawing.top + drawing.height / 4) >= 128; };
    int from = drawing.left;
    while (from < right && !isCovered(from)) ++from;
    int to = from;
    while (to < right && isCovered(to)) ++to;
    return double(to - from) / Magnification;
}

/// In pixels of the page.
double capitalHeight(FT_Face face) {
    check(FT_Load_Char(face, 'H', FT_LOAD_NO_HINTING), "cannot read the letter H");
    return pagePixels(face->glyph->metrics.horiBearingY);
}

std::optional<Glyph> draw(FT_Face face, char32_t character, double thicker) {
    // A hyphen is the minus of all numbers. As short as that of a word it would go unseen.
    constexpr char32_t minus = 0x2212;
    const FT_UInt index = FT_Get_Char_Index(face, character == U'-' ? minus : character);
    if (index == 0) return std::nullopt;
    check(FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING), "cannot read a glyph");
    const FT_GlyphSlot slot = face->glyph;

    Glyph glyph;
    glyph.character = character;
    glyph.advance = static_cast<int>(std::lround(pagePixels(slot->advance.x)));
    if (slot->outline.n_points == 0) return glyph;

    // Half of what rounding gives or takes goes to each side of the glyph.
    FT_Outline_Translate(&slot->outline, (glyph.advance * 64 * Magnification - slot->advance.x) / 2, 0);
    glyph.distances = measureDistances(drawLarge(slot), thicker);
    return glyph;
}

/// Letters of later fonts get strokes as thick as those of the first.
std::vector<Glyph> drawAll(const std::vector<FT_Face>& faces) {
    std::vector<double> thicker;
    for (FT_Face face : faces) thicker.push_back((strokeWidth(faces.front()) - strokeWidth(face)) / 2);

    std::vector<Glyph> glyphs;
    for (const auto [first, last] : Characters) {
        for (char32_t character = first; character <= last; ++character) {
            std::optional<Glyph> glyph;
            for (std::size_t i = 0; i < faces.size() && !glyph; ++i)
                glyph = draw(faces[i], character, thicker[i]);
            if (glyph) glyphs.push_back(std::move(*glyph));
        }
    }
    return glyphs;
}

/// Puts the glyphs in rows, the highest first. False when the page is too small.
bool arrange(std::vector<Glyph>& glyphs, Page page) {
    std::vector<Glyph*> order;
    for (Glyph& glyph : glyphs) order.push_back(&glyph);
    std::stable_sort(order.begin(), order.end(), [](const Glyph* a, const Glyph* b) {
        return a->distances.height > b->distances.height;
    });
    int x = Gap, y = Gap, rowHeight = 0;
    for (Glyph* glyph : order) {
        const int width = glyph->distances.width, height = glyph->distances.height;
        if (x + width + Gap > page.width) {
            x = Gap;
            y += rowHeight + Gap;
            rowHeight = 0;
        }
        if (x + width + Gap > page.width || y + height + Gap > page.height) return false;
        glyph->x = x;
        glyph->y = y;
        x += width + Gap;
        rowHeight = std::max(rowHeight, height);
    }
    return true;
}

Page arrange(std::vector<Glyph>& glyphs) {
    Page page;
    while (!arrange(glyphs, page)) (page.width > page.height ? page.height : page.width) *= 2;
    return page;
}

bool savePage(const std::vector<Glyph>& glyphs, Page page, const std::filesystem::path& file) {
    std::vector<irr::u32> pixels(static_cast<std::size_t>(page.width * page.height), 0x00FFFFFF);
    for (const auto& [character, advance, distances, x, y] : glyphs) {
        for (int row = 0; row < distances.height; ++row) {
            irr::u32* const pixel = &pixels[static_cast<std::size_t>((y + row) * page.width + x)];
            for (int column = 0; column < distances.width; ++column)
                pixel[column] |= irr::u32(distances.at(distances.left + column, distances.top + row)) << 24;
        }
    }

    irr::SIrrlichtCreationParameters parameters;
    parameters.DriverType = irr::video::EDT_NULL;
    parameters.LoggingLevel = irr::ELL_ERROR;
    const Counted<irr::IrrlichtDevice> device(irr::createDeviceEx(parameters));
    irr::video::IVideoDriver& driver = *device->getVideoDriver();
    const irr::core::dimension2du size(static_cast<irr::u32>(page.width), static_cast<irr::u32>(page.height));
    const Counted<irr::video::IImage> image(
        driver.createImageFromData(irr::video::ECF_A8R8G8B8, size, pixels.data(), true, false));
    return driver.writeImageToFile(image.get(), file.c_str());
}

bool saveDescription(const std::vector<Glyph>& glyphs, Page page, int lineHeight, FT_Face face,
                     const std::filesystem::path& file, const std::filesystem::path& pageFile) {
    const int baseLine = static_cast<int>(std::lround((lineHeight + capitalHeight(face)) / 2));
    std::ofstream out(file, std::ios::binary);
    out << "info face=" << file.stem() << " size=" << PixelsPerEm << " unicode=1\n"
        << "common lineHeight=" << lineHeight << " base=" << lineHeight << " scaleW=" << page.width
        << " scaleH=" << page.height << " pages=1 packed=0\n"
        << "page id=0 file=" << pageFile.filename() << "\n"
        << "chars count=" << glyphs.size() << "\n";
    for (const Glyph& glyph : glyphs) {
        const Bitmap& distances = glyph.distances;
        out << "char id=" << static_cast<std::uint32_t>(glyph.character) << " x=" << glyph.x
            << " y=" << glyph.y << " width=" << distances.width << " height=" << distances.height
            << " xoffset=" << distances.left << " yoffset=" << baseLine + distances.top
            << " xadvance=" << glyph.advance << " page=0 chnl=15\n";
    }
    return bool(out.flush());
}

void make(const std::filesystem::path& description, int lineHeight, int underscoreWidth,
          const std::vector<const char*>& fonts) {
    Freetype freetype;
    std::vector<FT_Face> faces;
    for (const char* font : fonts) faces.push_back(freetype.open(font));

    std::vector<Glyph> glyphs = drawAll(faces);
    std::ranges::find(glyphs, U'_', &Glyph::character)->advance = underscoreWidth;
    const Page page = arrange(glyphs);
    const std::filesystem::path pageFile = std::filesystem::path(description).replace_extension(".png");
    if (!savePage(glyphs, page, pageFile) ||
        !saveDescription(glyphs, page, lineHeight, faces.front(), description, pageFile))
        throw std::runtime_error("cannot write " + description.string());
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 5) {
        std::fprintf(stderr, "fonts OUT.fnt LINE UNDERSCORE FONT.ttf [FONT.ttf...]\n");
        return 2;
    }
    try {
        make(arguments[1], std::atoi(arguments[2]), std::atoi(arguments[3]),
             {arguments + 4, arguments + count});
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "fonts: %s\n", error.what());
        return 1;
    }
}
