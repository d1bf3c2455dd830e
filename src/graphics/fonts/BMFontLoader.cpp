#include "graphics/fonts/BMFontLoader.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <string>
#include <string_view>

#include "graphics/fonts/FlexibleFontManager.h"

using namespace irr;

namespace {

constexpr long MaxFileSize = 64 << 20;

/// A word and its pairs, such as: char id=65 x=1 letter="A"
struct BMFontLine {
    std::string_view tag;
    std::map<std::string_view, std::string_view> values;

    std::string_view get(std::string_view key) const {
        const auto place = values.find(key);
        return place != values.end() ? place->second : std::string_view();
    }

    /// The number that the value begins with, or 0. Those too large become the largest there is.
    template <class Number>
    Number number(std::string_view key) const {
        std::string_view text = get(key);
        if (std::is_signed_v<Number> && text.starts_with('+')) text.remove_prefix(1);
        Number value = 0;
        if (std::from_chars(text.data(), text.data() + text.size(), value).ec !=
            std::errc::result_out_of_range)
            return value;
        return text.starts_with('-') ? std::numeric_limits<Number>::min()
                                     : std::numeric_limits<Number>::max();
    }
};

/// Splits a description, which ends with a line feed. What is open at the end is dropped.
class BMFontReader {
public:
    explicit BMFontReader(std::string_view text) : text_(text) {}

    /// False at the end.
    bool readLine(BMFontLine& line) {
        line = {};
        skip(" \t\r\n");
        if (!takeUntil(" \t\r", line.tag)) return false;
        for (skip(" \t\r"); !text_.empty() && text_.front() != '\n'; skip(" \t\r")) {
            std::string_view key, value;
            if (!takeUntil("=", key)) break;
            text_.remove_prefix(1);
            if (!takeUntil(" \t\r\n\"", value)) break;
            if (text_.front() == '"') {
                text_.remove_prefix(1);
                if (!takeUntil("\"", value)) break;
                text_.remove_prefix(1);
            }
            line.values.insert_or_assign(key, value);
        }
        return true;
    }

private:
    void skip(std::string_view characters) {
        text_.remove_prefix(std::min(text_.find_first_not_of(characters), text_.size()));
    }

    /// False, and the end of the text, when none of the characters comes.
    bool takeUntil(std::string_view characters, std::string_view& taken) {
        const std::size_t end = text_.find_first_of(characters);
        taken = text_.substr(0, end);
        text_.remove_prefix(taken.size());
        return end != text_.npos;
    }

    std::string_view text_;
};

/// With a line feed at its end. Empty for a folder, which reports a size beyond any file's.
std::string readAll(io::IReadFile& file) {
    const long size = file.getSize();
    if (size < 0 || size > MaxFileSize) return {};
    std::string text(static_cast<std::size_t>(size), '\0');
    const s32 count = file.read(text.data(), static_cast<u32>(size));
    text.resize(static_cast<std::size_t>(std::clamp<s32>(count, 0, static_cast<s32>(size))));
    text += '\n';
    return text;
}

IFontLoader::FontCharacter readCharacter(const BMFontLine& line) {
    IFontLoader::FontCharacter character;
    character.x = line.number<u32>("x");
    character.y = line.number<u32>("y");
    character.width = line.number<u32>("width");
    character.height = line.number<u32>("height");
    character.xOffset = line.number<s32>("xoffset");
    character.yOffset = line.number<s32>("yoffset");
    character.xAdvance = line.number<u32>("xadvance");
    return character;
}

void setTexCoords(IFontLoader::Font& font) {
    const core::dimension2df page(font.texture->getOriginalSize());
    for (auto& [code, character] : font.characters) {
        const f32 x = f32(character.x), y = f32(character.y);
        character.texCoords = {x / page.Width, y / page.Height, (x + f32(character.width)) / page.Width,
                               (y + f32(character.height)) / page.Height};
    }
}

}  // namespace

bool BMFontLoader::isALoadableFileExtension(const io::path& fileName) const {
    return core::hasFileExtension(fileName, "fnt");
}

Counted<FlexibleFont> BMFontLoader::loadFont(io::IReadFile& file) const {
    IrrlichtDevice& device = manager_.getDevice();
    const io::path folder =
        file.getFileName().subString(0, static_cast<u32>(file.getFileName().findLast('/') + 1));

    const std::string description = readAll(file);
    BMFontReader reader(description);
    Font font;
    for (BMFontLine line; reader.readLine(line);) {
        if (line.tag == "char") {
            font.characters.insert_or_assign(static_cast<wchar_t>(line.number<u32>("id")),
                                             readCharacter(line));
        } else if (line.tag == "common") {
            font.lineHeight = line.number<u32>("lineHeight");
            font.base = line.number<u32>("base");
        } else if (line.tag == "info") {
            font.size = line.number<u32>("size");
        } else if (line.tag == "kerning") {
            const auto first = static_cast<wchar_t>(line.number<u32>("first"));
            const auto second = static_cast<wchar_t>(line.number<u32>("second"));
            font.kernings.insert_or_assign({first, second}, line.number<s32>("amount"));
        } else if (line.tag == "page") {
            const std::string_view name = line.get("file");
            const io::path path = folder + io::path(name.data(), static_cast<u32>(name.size()));
            device.getLogger()->log((io::path("Loading tex for font: ") + path).c_str(), ELL_INFORMATION);
            font.texture = device.getVideoDriver()->getTexture(path);
        }
    }
    if (!font.texture) return nullptr;
    setTexCoords(font);
    return Counted<FlexibleFont>(new FlexibleFont(manager_, std::move(font)));
}
