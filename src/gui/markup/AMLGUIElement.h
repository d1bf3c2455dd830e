#pragma once

#include <array>
#include <functional>
#include <map>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "graphics/skin/looks.h"
#include "gui/toolkit/AggregateGUIElement.h"

class ICommonAppContext;
struct XMLTag;

class IAMLActionCallback {
public:
    virtual ~IAMLActionCallback() = default;

    /// A link was tapped that has this action. The call may close the page.
    virtual void OnAction(const std::string& action) = 0;
};

/// The buttons above a page. One without a caption is left out.
struct AMLNavButtons {
    struct Button {
        const wchar_t* caption;
        int id;  // the number of a button style
    };
    std::array<Button, 5> buttons;  // back, forward, normal size, smaller, larger
    float space;                    // of the element's length
    int id;                         // of the bar; -1 for that of the element
};

/// How pages look, and which of their languages they speak.
struct AMLOptions {
    // Skin ids of what pages consist of
    int aggregateId = looks::Clear;
    int scrollBarId = looks::ScrollBar;
    int linkId = -1;

    std::string language = {};  // as the pages label it; none: what they hold for all others
    std::string folder = ".";   // of links and pictures, until a file is shown
    std::optional<irr::video::SColor> textColor = std::nullopt;  // else the skin's
    std::optional<AMLNavButtons> navButtons = std::nullopt;
};

/// Shows pages of text, pictures and links, each a file in the markup that AMLParseCallback.h explains, and
/// goes from one to the other as a browser does. In place of a page with a mistake stands what is wrong.
///
/// What a page consists of is made anew whenever the page, its language or the size of its texts changes.
class AMLGUIElement : public AggregateGUIElement {
public:
    static const AMLNavButtons defaultNavButtons;

    AMLGUIElement(ICommonAppContext& context, const ElementOptions& element, const AMLOptions& options);

    // Pages

    void setCode(const std::string& code);
    /// `takeFolder`: links and pictures of the page are in its own folder.
    void setCodeFromFile(const std::string& path, bool takeFolder);
    bool hasContent() const { return hasContent_; }

    /// Shows a file and remembers the one before.
    void gotoFile(const std::string& path);
    void goBack();
    void goForward();

    void setLanguage(const std::string& language);
    /// Size of the texts; 1 is that of all others in the program.
    void changeZoom(float zoom);

    // What pages and the program know of each other

    /// The element that the page gave this id; null when there is none. Good until the page changes.
    IAggregatableGUIElement* getElementById(const std::string& id) const;

    /// Pages set variables, too. They outlive the page. Empty when never set.
    void setVariable(const std::string& name, const std::string& value) { variables_[name] = value; }
    std::string getVariable(const std::string& name) const;

    /// Called while the page is made, so it must not change or close it. Gets the element of the page that
    /// names the function.
    using Function = std::function<bool(AMLGUIElement*, const XMLTag&)>;
    void addFunction(const std::string& name, Function function) { functions_[name] = std::move(function); }

    /// The callback stays the caller's; null for none.
    void setActionCallback(IAMLActionCallback* callback) { actionCallback_ = callback; }

    irr::video::SColor getDefaultTextColor() const;

    bool OnEvent(const irr::SEvent& event) override;

private:
    friend class AMLParseCallback;  // makes the page

    struct ButtonParams {
        std::string href;
        std::string action;
    };
    struct ScrollLink {
        IScrollable* content = nullptr;
        ScrollBar* bar = nullptr;
    };

    void addNavigationBar(const AMLNavButtons& navButtons);
    float getPageSpace() const;
    void setContent(IAggregatableGUIElement* content);
    void clear();
    void parseAndCreateGUI();
    void showMessage(const std::wstring& message);
    void releaseKeyboard();

    irr::video::ITexture* getTexture(const std::string& name);
    void removeTextures();

    void travel(std::vector<std::string>& from, std::vector<std::string>& to);
    bool followLink(const irr::gui::IGUIElement* button);
    void handleNavigation(const irr::gui::IGUIElement* button);

    ICommonAppContext& context_;
    AMLOptions options_;

    std::string code_ = "<empty />";
    std::string folder_;  // ends with a separator
    std::string currentFile_;
    std::vector<std::string> back_, forward_;  // the latest last
    float zoom_ = 1;
    bool hasContent_ = false;

    IAMLActionCallback* actionCallback_ = nullptr;
    std::unordered_map<std::string, Function> functions_;
    std::unordered_map<std::string, std::string> variables_;

    AggregateGUIElement* navigationBar_ = nullptr;
    std::array<irr::gui::IGUIButton*, 5> navigationButtons_{};
    IAggregatableGUIElement* content_ = nullptr;

    // Of the present page
    std::unordered_map<std::string, IAggregatableGUIElement*> elements_;  // by id
    std::map<const irr::gui::IGUIElement*, ButtonParams> links_;
    std::map<std::string, ScrollLink> scrollLinks_;
    std::set<irr::video::ITexture*> textures_;  // which nobody had loaded before
};
