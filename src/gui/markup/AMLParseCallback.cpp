#include "gui/markup/AMLParseCallback.h"

#include <algorithm>
#include <iostream>
#include <optional>

#include "foundation/text/utf8.h"
#include "graphics/fonts/FontScope.h"
#include "graphics/fonts/textLayout.h"
#include "gui/ICommonAppContext.h"
#include "gui/markup/AMLGUIElement.h"
#include "gui/markup/attributes.h"
#include "gui/toolkit/BeautifulGUIButton.h"
#include "gui/toolkit/BeautifulGUIImage.h"
#include "gui/toolkit/BeautifulGUIText.h"
#include "gui/toolkit/EmptyGUIElement.h"
#include "gui/toolkit/ScrollBar.h"

using namespace irr;
using namespace gui;

namespace {

/// Each strip inside another costs stack whenever the page is drawn.
constexpr std::size_t MaxDepth = 50;

std::string_view get(const XMLTag& tag, const char* attribute) {
    const auto found = tag.attributes.find(attribute);
    return found == tag.attributes.end() ? std::string_view() : found->second;
}

bool isHorizontal(const XMLTag& tag) { return get(tag, "align") == "horizontal"; }

/// Whatever a page asks for, it can be told in pixels.
float limitSpace(float space) { return std::clamp(space, 0.0f, 1000.0f); }

float getSpace(const XMLTag& tag, float defaultSpace) {
    return limitSpace(getF32Value(get(tag, "space"), defaultSpace));
}

/// Of a strip or spacer, whose aspect ratio is free unless the page tells it.
ElementOptions getOptions(const XMLTag& tag, int id) {
    const std::string_view ratio = get(tag, "aspectRatio");
    return {.space = getSpace(tag, 1),
            .aspectRatio = std::clamp(getF32Value(ratio, 1), 0.001f, 1000.0f),
            .activeSpace = 1.0f,
            .activeAspectRatio = 1.0f,
            .maintainAspectRatio = !ratio.empty(),
            .id = id};
}

/// Strips leave the last pixel of either side to their neighbours. Letters would be cut without it.
constexpr float StripEdge = 1;

core::dimension2df getRoom(const core::dimension2df& size) {
    return {std::max(size.Width - StripEdge, 0.0f), std::max(size.Height - StripEdge, 0.0f)};
}

/// A slash right behind its name takes the name away from an element.
bool isNameless(const XMLTag& tag, std::string_view codeUpToTag) {
    return tag.attributes.empty() && codeUpToTag.ends_with(tag.name + "/>");
}

/// The font of the skin in another size, for as long as this object lives.
class ScaledFont {
public:
    ScaledFont(IGUIFont& font, float scale) : font_(font) {
        if (auto* scalable = dynamic_cast<FlexibleFont*>(&font)) scope_.emplace(*scalable).setScale(scale);
    }

    std::wstring wrap(const std::wstring& text, float width) const {
        return makeWordWrappedText(text, static_cast<u32>(std::max(width, 0.0f)), font_, true, true);
    }
    core::dimension2df measure(const std::wstring& text) const {
        return core::dimension2df(font_.getDimension(text.c_str()));
    }

private:
    const IGUIFont& font_;
    std::optional<FontScope> scope_;
};

}  // namespace

// Frames

bool AMLParseCallback::Frame::isRow() const { return container->getAxis() == Axis::Horizontal; }

float AMLParseCallback::Frame::toSpace(float pixels) const {
    return length() > 0 ? limitSpace(pixels / length()) : 0;
}

void AMLParseCallback::Frame::count(float along, float across) {
    alongSum += along;
    acrossMax = std::max(acrossMax, across);
}

// Reading

AMLParseCallback::AMLParseCallback(AMLGUIElement& page, AggregateGUIElement& root) : page_(page) {
    const core::dimension2di size = root.getAbsolutePosition().getSize();
    frames_.push_back({&root, getRoom(core::dimension2df(size))});
}

std::optional<AMLParseCallback::Mistake> AMLParseCallback::build(std::string_view code) {
    XMLParser parser(this);
    // Something has to be open, or a closing tag too many would go unnoticed.
    for (const char ch : std::string_view("<page>")) parser.parse(ch);

    int line = 1;
    for (std::size_t i = 0; i < code.size(); ++i) {
        if (code[i] == '\n') ++line;
        read_ = code.substr(0, i + 1);
        parser.parse(code[i]);
        if (message_) return Mistake{*message_, line};
    }
    return std::nullopt;
}

void AMLParseCallback::OnOpenTag(XMLParser* parser) {
    const XMLTag& tag = *parser->getCurrentDOM();
    if (!tag.parent) return;
    if (skipDepth_ > 0) {
        ++skipDepth_;
    } else if (languageActive_) {
        if (isWanted(tag))
            open(tag);
        else
            skipDepth_ = 1;
    }
}

bool AMLParseCallback::isWanted(const XMLTag& tag) {
    return !tag.attributes.contains("enable-if") || call(std::string(get(tag, "enable-if")), tag);
}

bool AMLParseCallback::call(const std::string& name, const XMLTag& tag) {
    const auto found = page_.functions_.find(name);
    if (found == page_.functions_.end()) {
        std::cerr << "Error: Function " << name << " not found." << std::endl;
        return true;
    }
    const AMLGUIElement::Function function = found->second;  // which may replace itself
    return function(&page_, tag);
}

void AMLParseCallback::open(const XMLTag& tag) {
    const std::string name = isNameless(tag, read_) ? "" : tag.name;
    if (name == "aggregate" || name == "link") {
        openContainer(tag);
    } else if (name == "img") {
        addImage(tag);
    } else if (name == "empty") {
        addLeaf(tag, new EmptyGUIElement(page_.Environment, getOptions(tag, -1)));
    } else if (name == "scrollbar") {
        addScrollBar(tag);
    } else if (name == "lang") {
        languageActive_ = get(tag, "label") == page_.options_.language;
        languageMatched_ = languageMatched_ || languageActive_;
    } else if (name == "translation") {
        languageMatched_ = false;
    } else if (name == "defaultLang") {
        languageActive_ = !languageMatched_;
    } else if (name == "set") {
        for (const auto& [variable, value] : tag.attributes) page_.setVariable(variable, value);
    } else if (name == "execute") {
        call(std::string(get(tag, "function")), tag);
    } else if (name != "text" && name != "span") {
        fail("Unknown opening tag: " + name);
    }
}

void AMLParseCallback::OnCloseTag(XMLParser* parser) {
    const XMLTag& tag = *parser->getCurrentDOM();
    if (message_) return;  // told when the tag was opened
    if (!tag.parent) return fail("Closing tag without an opening tag.");
    if (skipDepth_ > 0) {
        --skipDepth_;
    } else if (!languageActive_) {
        languageActive_ = tag.name == "lang" || tag.name == "defaultLang";
    } else {
        close(tag);
    }
}

void AMLParseCallback::close(const XMLTag& tag) {
    if (&tag == frames_.back().tag) {
        closeContainer();
    } else if (tag.name == "text") {
        addText(tag);
    } else if (tag.name == "translation") {
        languageMatched_ = false;
    } else {
        // What began inside a hidden alternative may end outside of it.
        constexpr std::string_view others[] = {"img",         "empty", "scrollbar", "lang",
                                               "defaultLang", "set",   "execute",   "span"};
        if (std::ranges::find(others, tag.name) == std::end(others))
            fail("Unknown/invalid closing tag: " + tag.name);
    }
}

// Elements

void AMLParseCallback::openContainer(const XMLTag& tag) {
    const Frame& outer = frames_.back();
    const bool isLink = tag.name == "link", isRow = isHorizontal(tag);
    const bool autoSize = get(tag, "space") == "child";
    if (autoSize && isRow == outer.isRow())
        return fail(
            "Previous aggregation has same alignment as current aggregation.\nThis is not possible in "
            "combination with automatically using the children's size for the current aggregation size.");
    if (frames_.size() > MaxDepth) return fail("Too many aggregations inside each other.");

    ElementOptions options = getOptions(tag, isLink ? page_.options_.linkId : page_.options_.aggregateId);
    if (autoSize) options.space = 1;  // until all its elements are known
    const bool scrolls = getBooleanValue(get(tag, "scrollable"), !isLink);
    const Strip strip = isRow ? (scrolls ? Strip::ScrollingRow : Strip::Row)
                              : (scrolls ? Strip::ScrollingColumn : Strip::Column);
    AggregateGUIElement* container;
    if (isLink) {
        container = new BeautifulGUIButton(page_.Environment, strip, options);
        page_.links_[container] = {std::string(get(tag, "href")), std::string(get(tag, "action"))};
    } else {
        container = new AggregateGUIElement(page_.Environment, strip, options);
    }
    addElementIdIfAvail(container, tag);
    if (const std::string name(get(tag, "scrollId")); !name.empty())
        page_.scrollLinks_[name].content = container;

    core::dimension2df size = outer.room;
    (outer.isRow() ? size.Width : size.Height) *= options.space;
    outer.container->addSubElement(container);
    frames_.push_back({container, getRoom(size), &tag, autoSize});
}

void AMLParseCallback::closeContainer() {
    const Frame inner = frames_.back();
    frames_.pop_back();
    Frame& outer = frames_.back();
    const float across = inner.acrossMax + StripEdge;
    if (inner.autoSize) {
        const float space = outer.toSpace(across);
        inner.container->setRecommendedSpace(space);
        inner.container->setRecommendedActiveSpace(space);
    }
    outer.count(across, inner.alongSum + StripEdge);  // as a rule it lies across
}

void AMLParseCallback::addImage(const XMLTag& tag) {
    video::ITexture* texture = page_.getTexture(std::string(get(tag, "src")));
    if (!texture) return fail("Image could not be loaded, please check the src attribute.");
    addLeaf(tag, new BeautifulGUIImage(page_.Environment, *page_.context_.getDrawer(), texture,
                                       {.space = getSpace(tag, 1), .maintainAspectRatio = true},
                                       getColorValue(get(tag, "color"), 0xFFFFFFFF)));
}

void AMLParseCallback::addScrollBar(const XMLTag& tag) {
    auto* bar = new ScrollBar(page_.Environment, isHorizontal(tag) ? Axis::Horizontal : Axis::Vertical,
                              {.space = getSpace(tag, 0.1f), .id = page_.options_.scrollBarId});
    addLeaf(tag, bar);
    if (const std::string name(get(tag, "scrollId")); !name.empty()) page_.scrollLinks_[name].bar = bar;
}

void AMLParseCallback::addLeaf(const XMLTag& tag, IAggregatableGUIElement* element) {
    Frame& strip = frames_.back();
    strip.count(element->getThisSpace(strip.length()),
                element->getOtherSpaceForAspectRatio(strip.container->getAxis(), strip.length(), 0));
    strip.container->addSubElement(element);
    addElementIdIfAvail(element, tag);
}

void AMLParseCallback::addText(const XMLTag& tag) {
    Frame& strip = frames_.back();
    const bool isRow = strip.isRow();
    const std::string_view givenSpace = get(tag, "space");
    const bool fitsText = givenSpace.empty() || givenSpace == "auto";
    float space = getSpace(tag, 0);

    // Wrapping takes for ever when millions of letters fit on a line.
    const float scale = std::clamp(page_.zoom_ * getF32Value(get(tag, "scale"), 1), 0.05f, 100.0f);
    const ScaledFont font(*page_.Environment->getSkin()->getFont(), scale);
    std::wstring text = convertUtf8ToWString(tag.text);
    if (!isRow)
        text = font.wrap(text, strip.room.Width);
    else if (!fitsText)
        text = font.wrap(text, space * strip.room.Width);
    const core::dimension2df size = font.measure(text);
    if (fitsText) space = strip.toSpace(isRow ? size.Width : size.Height);

    auto* element =
        new BeautifulGUIText(page_.Environment, text.c_str(),
                             {.color = getColorValue(get(tag, "color"), page_.getDefaultTextColor()),
                              .centerH = getBooleanValue(get(tag, "hcenter"), false),
                              .centerV = getBooleanValue(get(tag, "vcenter"), false),
                              .scale = scale,
                              .italicGradient = getF32Value(get(tag, "italic"), 0)},
                             {.space = space});
    const float columnWidth = strip.room.Width > 0 ? strip.room.Width : size.Width;
    strip.count(space * strip.length(), isRow ? size.Height : columnWidth);
    strip.container->addSubElement(element);
    addElementIdIfAvail(element, tag);
}

void AMLParseCallback::addElementIdIfAvail(IAggregatableGUIElement* element, const XMLTag& tag) {
    const auto id = tag.attributes.find("id");
    if (id != tag.attributes.end() && !page_.elements_.emplace(id->second, element).second)
        std::cerr << "Error: Duplicate id: " << id->second << std::endl;
}
