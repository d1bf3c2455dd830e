#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/text/XMLParser.h"
#include "gui/toolkit/ElementOptions.h"

class AggregateGUIElement;
class AMLGUIElement;
class IAggregatableGUIElement;

/// Makes the elements of a page while its markup is being read. The markup:
///
///   aggregate            a column of what it holds, or a row with align="horizontal". It scrolls unless
///                        scrollable="no". With space="child" it is as long as its elements need.
///   link                 the same as a button; href is a page or web address, action is for the program
///   text                 with scale, color="red, green, blue, alpha", italic, hcenter="yes", vcenter="yes"
///   img                  src is a picture in the folder of the page; color tints it
///   empty                free room
///   scrollbar            moves the aggregate with the same scrollId
///   translation          alternatives: lang label="de" for one language, defaultLang at the end for others
///   set, execute, span   sets variables; calls a function of the program; nothing but what it holds
///
/// The page is a column, too. Elements in a scrolling strip take `space` of its visible length, in others
/// they share the whole; a text without it takes what it needs. An element may have an id, and is left out
/// with all that it holds when the function that enable-if names says no. Mind the blank: <empty />, not
/// <empty/>.
class AMLParseCallback : public IParsingCallback {
public:
    /// The root is empty and has its size, from which those of texts follow.
    AMLParseCallback(AMLGUIElement& page, AggregateGUIElement& root);

    struct Mistake {
        std::string message;
        int line;
    };
    /// Stops at the first mistake and then leaves half a page.
    std::optional<Mistake> build(std::string_view code);

    void OnOpenTag(XMLParser* parser) override;
    void OnCloseTag(XMLParser* parser) override;

private:
    /// An open strip. Lengths are pixels, as estimated before the layout.
    struct Frame {
        AggregateGUIElement* container;
        irr::core::dimension2df room;  // for its elements
        const XMLTag* tag = nullptr;   // null for the page
        bool autoSize = false;
        float alongSum = 0;   // what its elements take along the strip
        float acrossMax = 0;  // and across

        bool isRow() const;
        float length() const { return isRow() ? room.Width : room.Height; }
        /// How much of the strip these pixels are.
        float toSpace(float pixels) const;
        void count(float along, float across);
    };

    void fail(const std::string& message) { message_ = message; }

    bool isWanted(const XMLTag& tag);
    bool call(const std::string& function, const XMLTag& tag);
    void open(const XMLTag& tag);
    void close(const XMLTag& tag);
    void openContainer(const XMLTag& tag);
    void closeContainer();
    void addImage(const XMLTag& tag);
    void addScrollBar(const XMLTag& tag);
    void addLeaf(const XMLTag& tag, IAggregatableGUIElement* element);
    void addText(const XMLTag& tag);
    void addElementIdIfAvail(IAggregatableGUIElement* element, const XMLTag& tag);

    AMLGUIElement& page_;
    std::vector<Frame> frames_;  // innermost last
    std::string_view read_;      // of the code, so far
    std::optional<std::string> message_;

    int skipDepth_ = 0;  // inside an element that is left out
    bool languageActive_ = true;
    bool languageMatched_ = false;
};
