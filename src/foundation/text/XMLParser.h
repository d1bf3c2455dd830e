#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

/// An element while it is open.
struct XMLTag {
    /// Names from this element outwards, as in c->b->a.
    std::string getInheritance() const;

    XMLTag* parent = nullptr;  // null at the top
    std::string name;
    std::map<std::string, std::string> attributes;
    std::string text;   // without that of the elements inside, and without line ends
    std::string cdata;  // what its CDATA sections hold, each up to its first ']'
};

class XMLParser;

class IParsingCallback {
public:
    virtual ~IParsingCallback() = default;

    /// getCurrentDOM() has its name and attributes.
    virtual void OnOpenTag(XMLParser* parser) = 0;

    /// getCurrentDOM() has all its text, and is deleted after the call.
    virtual void OnCloseTag(XMLParser* parser) = 0;
};

/// Reads simple markup character by character. It never fails: whatever is wrong is read in some way. Values
/// of attributes need double quotation marks, a closing tag closes the innermost element whatever its name,
/// and entities such as &lt; stay as written. Comments and declarations are skipped.
class XMLParser {
public:
    /// The callback stays the caller's.
    explicit XMLParser(IParsingCallback* callback) : callback_(callback) {}

    void parse(char ch);

    /// The innermost open element; null when none is open.
    XMLTag* getCurrentDOM() const { return open_.empty() ? nullptr : open_.back().get(); }

    /// Closes the innermost element without telling the callback.
    void domBack();

private:
    enum class State {
        text,
        afterOpen,  // behind "<"
        tagName,
        inTag,
        attributeName,
        beforeValue,
        value,
        afterSlash,
        closingStart,  // behind "</"
        closingName,
        afterBang,  // behind "<!"
        afterBangDash,
        cdataStart,
        cdata,
        cdataEnd,
        skipping,  // a comment or declaration, up to the next "->" or "?>"
        skipEnd
    };

    State advance(char ch);  // gives the next state
    void openTag();
    void closeTag();
    void warnOfClosingTag();

    IParsingCallback* callback_;
    State state_ = State::text;
    std::vector<std::unique_ptr<XMLTag>> open_;  // outermost first
    std::unique_ptr<XMLTag> tag_;                // its name and attributes are being read
    std::string token_;
    std::string attributeName_;
    int line_ = 1;
    int warnings_ = 0;
};
