/*
 * Turns the text of a page into a tree of elements. First compact takes out comments, quotation
 * marks and loose blanks. Then a PageReader consumes the commands from the front: readCommand
 * picks a parser by the letter behind the backslash, and that parser calls readCommand again for
 * its children. A null is handed up through all of them, so one broken command fails the page.
 * makeHTIText goes the other way and makes a command of a plain text.
 */
#include "gui/hypertext/hti.h"

#include <optional>
#include <vector>

#include "foundation/text/strings.h"
#include "gui/hypertext/DivideElement.h"
#include "gui/hypertext/Document.h"
#include "gui/hypertext/FigureElement.h"
#include "gui/hypertext/HeadElement.h"
#include "gui/hypertext/LinkElement.h"
#include "gui/hypertext/StyleElement.h"
#include "gui/hypertext/TextElement.h"

namespace {

/// Of commands inside each other. A page of many `\H` must not use up the stack.
constexpr int MaxDepth = 256;

using Element = std::unique_ptr<IDocElement>;

/// The commands of a page. Reading takes them off the front.
class PageReader {
public:
    PageReader(std::string_view commands, Document& document) : document(document), rest_(commands) {}

    /// Null when there is no complete one here: then the whole page is broken.
    Element readCommand();

    /// The characters up to the next `\`, which is taken too.
    std::optional<std::string> readField();

    // On failure the backslash may be gone already; callers give up the page then, so nothing is
    // put back.
    bool readEnd() { return skip('\\') && skip('n'); }

    bool empty() const { return rest_.empty(); }
    char take();
    bool skip(char expected);

    Document& document;

private:
    // Only a view: the string behind it must outlive the reader.
    std::string_view rest_;
    // Commands that are open now, counted by readCommand.
    int depth_ = 0;
};

/// Reads the rest of one kind of command, behind its letter.
class ISubParser {
public:
    virtual ~ISubParser() = default;
    virtual Element parse(PageReader& page) const = 0;
};

class TextParser final : public ISubParser {
    Element parse(PageReader& page) const override {
        std::string text;
        while (!page.empty()) {
            char character = page.take();
            // Behind a backslash, n ends the text and another character is added without the
            // backslash, so a double one gives a single one. If the page ends first, the text is
            // incomplete and the result null.
            if (character == '\\' && (character = page.take()) == 'n')
                return std::make_unique<TextElement>(*page.document.getDevice().getVideoDriver(),
                                                     StripQuotationMarks(text));
            text += character;
        }
        return nullptr;
    }
};

class HeadParser final : public ISubParser {
    Element parse(PageReader& page) const override {
        Element child = page.readCommand();
        return child && page.readEnd() ? std::make_unique<HeadElement>(std::move(child)) : nullptr;
    }
};

class LinkParser final : public ISubParser {
    Element parse(PageReader& page) const override {
        auto target = page.readField();
        if (!target) return nullptr;
        Element child = page.readCommand();
        if (!child || !page.readEnd()) return nullptr;
        return std::make_unique<LinkElement>(page.document, std::move(*target), std::move(child));
    }
};

class FigureParser final : public ISubParser {
    Element parse(PageReader& page) const override {
        auto file = page.readField();
        const auto hspace = page.readField(), vspace = page.readField();
        // A field is missing only when no backslash is left, and then those after it are missing
        // too. So vspace speaks for all three. Its readField has taken the backslash of the end,
        // which leaves just the n.
        if (!vspace || !page.skip('n')) return nullptr;
        Document& document = page.document;
        return std::make_unique<FigureElement>(
            *document.getDevice().getVideoDriver(), document.getWorkingDir(), std::move(*file),
            convertStringTo<float>(*hspace), convertStringTo<float>(*vspace));
    }
};

class StyleParser final : public ISubParser {
    Element parse(PageReader& page) const override {
        int values[5];  // size step, red, green, blue, centred
        for (int& value : values) {
            const auto field = page.readField();
            if (!field) return nullptr;
            value = convertStringTo<int>(*field);
        }
        Element child = page.readCommand();
        if (!child || !page.readEnd()) return nullptr;
        const auto [step, red, green, blue, centered] = values;
        // Keeps the lowest 8 bits: 256 becomes 0, and -1 becomes 255.
        const auto channel = [](int value) { return static_cast<irr::u32>(value) & 0xff; };
        return std::make_unique<StyleElement>(
            std::move(child), step, irr::video::SColor(255, channel(red), channel(green), channel(blue)),
            centered != 0);
    }
};

class DivideParser final : public ISubParser {
public:
    explicit DivideParser(bool rows) : rows_(rows) {}

private:
    Element parse(PageReader& page) const override {
        std::vector<Element> children;
        // There is at least one child, and a backslash follows each. An n behind that ends the
        // command; otherwise the next child must begin there, with a backslash of its own.
        do {
            children.push_back(page.readCommand());
            if (!children.back() || !page.skip('\\')) return nullptr;
        } while (!page.skip('n'));
        return std::make_unique<DivideElement>(std::move(children), rows_);
    }

    const bool rows_;
};

const ISubParser* findParser(char letter) {
    // The parsers keep nothing of a page, so one of each serves all calls, also those inside each
    // other.
    static const TextParser text;
    static const HeadParser head;
    static const LinkParser link;
    static const FigureParser figure;
    static const StyleParser style;
    static const DivideParser rows(true), columns(false);
    switch (letter) {
        case 'T':
            return &text;
        case 'H':
            return &head;
        case 'L':
            return &link;
        case 'F':
            return &figure;
        case 'S':
            return &style;
        case 'R':
            return &rows;
        case 'C':
            return &columns;
        default:
            return nullptr;
    }
}

Element PageReader::readCommand() {
    // With 256 commands open, one more is refused, which fails the page.
    if (depth_ == MaxDepth || !skip('\\') || empty()) return nullptr;
    const ISubParser* parser = findParser(take());
    if (!parser) return nullptr;
    ++depth_;
    // The parser reads its children through this same reader, so depth_ grows with each level and
    // falls again on the way back, also after a failure.
    Element element = parser->parse(*this);
    --depth_;
    return element;
}

std::optional<std::string> PageReader::readField() {
    // Unlike in a text, a backslash can't be part of a field: the first one ends it.
    const std::size_t end = rest_.find('\\');
    if (end == rest_.npos) return std::nullopt;
    const std::string_view field = rest_.substr(0, end);
    rest_.remove_prefix(end + 1);
    return StripQuotationMarks(field);
}

char PageReader::take() {
    // A 0 lets TextParser take the character behind a last backslash without asking whether there
    // is one.
    if (empty()) return 0;
    const char character = rest_.front();
    rest_.remove_prefix(1);
    return character;
}

bool PageReader::skip(char expected) {
    if (!rest_.starts_with(expected)) return false;
    rest_.remove_prefix(1);
    return true;
}

/// The commands without comments, quotation marks, and blanks outside of these.
std::string compact(std::string_view text) {
    constexpr std::string_view blanks = " \t\n\r";
    std::string commands;
    bool quoted = false;
    for (std::size_t i = 0; i < text.size(); ++i) {
        // The start of the page counts as the start of a line, so a comment can stand there. A
        // comment moves i to its line end, which is dropped with it but still seen as the previous
        // character, so the next line can be a comment too. Without a line end i moves to the end
        // of the text and the loop stops.
        const char previous = i > 0 ? text[i - 1] : '\n';
        if (text[i] == '#' && previous == '\n')
            i = std::min(text.find('\n', i), text.size());
        else if (text[i] == '"' && previous != '\\')
            quoted = !quoted;
        else if (quoted || blanks.find(text[i]) == blanks.npos)
            commands += text[i];
    }
    return commands;
}

}  // namespace

std::unique_ptr<IDocElement> parseHTI(std::string_view text, Document& document) {
    // Has to live until the reading is done. The elements get strings of their own and don't need
    // it later.
    const std::string commands = compact(text);
    return PageReader(commands, document).readCommand();
}

std::string makeHTIText(std::string_view text) {
    // The quotation marks keep compact from dropping the blanks and line ends of the text.
    std::string command = "\\T\"";
    char previous = 0;
    for (const char character : text) {
        if (character == '#' && previous == '\n') command += ' ';  // else it would begin a comment
        // A backslash left as it is could end the command early: C:\new would stop at the n, but
        // C:/new is shown whole.
        command += character == '"' ? '\'' : character == '\\' ? '/' : character;
        previous = character;
    }
    return command + "\"\\n";
}

std::string StripQuotationMarks(std::string_view text) {
    if (text.size() <= 1) return std::string(text);
    // Each end is looked at by itself, so a mark at only one end goes too, and a pair with nothing
    // between leaves an empty string.
    if (text.starts_with('"')) text.remove_prefix(1);
    if (text.ends_with('"')) text.remove_suffix(1);
    return std::string(text);
}
