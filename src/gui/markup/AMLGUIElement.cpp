/*
 * Shows one page at a time, built by AMLParseCallback from the markup kept in code_. gotoFile,
 * goBack and goForward update the history and load through setCodeFromFile, which hands the text
 * to setCode. A new language or zoom builds the page again from the same code_. Each rebuild
 * destroys the old elements, so the pointers in elements_, links_ and scrollLinks_ last no longer
 * than the page. The focus is given up at the end of each change.
 */
#include "gui/markup/AMLGUIElement.h"

#include <algorithm>
#include <iostream>
#include <utility>

#include "foundation/Counted.h"
#include "foundation/files/assets.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "graphics/engine.h"
#include "graphics/fonts/textLayout.h"
#include "gui/ICommonAppContext.h"
#include "gui/guiUtilities.h"
#include "gui/markup/AMLParseCallback.h"
#include "gui/toolkit/AggregatableGUIElementAdapter.h"
#include "gui/toolkit/BeautifulGUIText.h"
#include "gui/toolkit/EmptyGUIElement.h"
#include "gui/toolkit/ScrollBar.h"

using namespace irr;
using namespace gui;

namespace {

// The order must match AMLNavButtons::buttons, because handleNavigation compares these values with
// positions in navigationButtons_.
enum NavigationButton { Back, Forward, NormalSize, Smaller, Larger };

constexpr float ZoomStep = 1.1f;

/// With the separator at its end.
std::string getFolderPath(const std::string& path) {
    const std::string folder = stripFile(path);
    return folder.empty() ? "./" : folder;
}

template <class Map>
typename Map::mapped_type findOrDefault(const Map& map, const typename Map::key_type& key) {
    // Looks up without inserting, unlike operator[]; a missing pointer comes back as null. The
    // result is a copy and outlives the map entry.
    const auto found = map.find(key);
    return found == map.end() ? typename Map::mapped_type() : found->second;
}

}  // namespace

const AMLNavButtons AMLGUIElement::defaultNavButtons = {
    {{{L"<", -1}, {L">", -1}, {L"1", -1}, {L"-", -1}, {L"+", -1}}}, 0.05f, -1};

AMLGUIElement::AMLGUIElement(ICommonAppContext& context, const ElementOptions& element,
                             const AMLOptions& options)
    : AggregateGUIElement(context.getIrrlichtDevice()->getGUIEnvironment(), Strip::Column, element),
      context_(context),
      options_(options),
      folder_(appendMissingPathDelimeter(options.folder)) {
    Name = "AMLGUIElement";
    if (options.navButtons) addNavigationBar(*options.navButtons);
    // Fills the place of the page until there is one, so that the navigation bar gets its share
    // and not more.
    setContent(new EmptyGUIElement(Environment, {.space = getPageSpace()}));
}

void AMLGUIElement::addNavigationBar(const AMLNavButtons& navButtons) {
    navigationBar_ = new AggregateGUIElement(
        Environment, Strip::Row,
        {.space = navButtons.space, .aspectRatio = 1, .id = navButtons.id == -1 ? ID : navButtons.id});
    for (std::size_t i = 0; i < navButtons.buttons.size(); ++i) {
        const auto& [caption, id] = navButtons.buttons[i];
        // The index still counts a button that is left out. Its slot stays null and the others
        // keep their meaning.
        if (!caption || !*caption) continue;
        if (navigationBar_->getSubElementCount() > 0)
            navigationBar_->addSubElement(new EmptyGUIElement(Environment, {.space = 0.25f}));
        navigationButtons_[i] = Environment->addButton({}, nullptr, id, caption);
        navigationBar_->addSubElement(
            new AggregatableGUIElementAdapter(Environment, navigationButtons_[i], {}));
    }
    addSubElement(navigationBar_);
    // Hidden until setCode has something to show.
    navigationBar_->setVisible(false);
}

video::SColor AMLGUIElement::getDefaultTextColor() const {
    return options_.textColor ? *options_.textColor : Environment->getSkin()->getColor(EGDC_BUTTON_TEXT);
}

// The page

float AMLGUIElement::getPageSpace() const { return options_.navButtons ? 1 - options_.navButtons->space : 1; }

// Does not remove what was there before: call clear() first if there is content.
void AMLGUIElement::setContent(IAggregatableGUIElement* content) {
    content_ = content;
    addSubElement(content);
}

// The maps go first since they point into the content. content_ becomes null, so a second call, as
// when setCodeFromFile leads to parseAndCreateGUI, does no harm.
void AMLGUIElement::clear() {
    elements_.clear();
    links_.clear();
    scrollLinks_.clear();
    if (IAggregatableGUIElement* content = std::exchange(content_, nullptr)) content->remove();
}

void AMLGUIElement::parseAndCreateGUI() {
    clear();
    auto* page = new AggregateGUIElement(Environment, Strip::Column,
                                         {.space = getPageSpace(), .id = options_.aggregateId});
    setContent(page);
    // The page needs its real size before it is filled, and the width serves to wrap an error
    // message. The second update below places the elements that were added.
    updateAbsolutePosition();
    const s32 width = page->getAbsolutePosition().getWidth();

    if (const auto mistake = AMLParseCallback(*this, *page).build(code_)) {
        const std::string message = mistake->message + "\nIn line: " + std::to_string(mistake->line);
        std::cerr << "Error: " << message << std::endl;
        // showMessage clears the page, which also discards what was built up to the mistake. The
        // width is kept from going negative because it is converted to an unsigned number.
        showMessage(makeWordWrappedText(convertUtf8ToWString(message), static_cast<u32>(std::max(width, 0)),
                                        *Environment->getSkin()->getFont(), true, true));
    } else {
        // Linked after the whole page is read, so it does not matter whether the content or its
        // bar comes first. One without the other stays unlinked.
        for (const auto& [name, link] : scrollLinks_)
            if (link.content && link.bar) link.bar->linkToScrollable(link.content);
    }
    updateAbsolutePosition();
}

void AMLGUIElement::showMessage(const std::wstring& message) {
    clear();
    setContent(new BeautifulGUIText(Environment, message.c_str(),
                                    {.color = getDefaultTextColor(), .centerH = true, .centerV = true},
                                    {.space = getPageSpace()}));
}

/// The last thing to do after a change: the dialog that holds the page learns of it, and may close.
void AMLGUIElement::releaseKeyboard() { Environment->setFocus(nullptr); }

// Leaves folder_, currentFile_ and the history as they are, so code set directly is no page that
// goBack could return to.
void AMLGUIElement::setCode(const std::string& code) {
    code_ = code;
    hasContent_ = true;
    if (navigationBar_) navigationBar_->setVisible(true);
    parseAndCreateGUI();
    releaseKeyboard();
}

void AMLGUIElement::setCodeFromFile(const std::string& path, bool takeFolder) {
    // The old page goes before its textures, as its pictures still use them.
    clear();
    removeTextures();
    const auto code = loadFileWithAssetSupport(*context_.getIrrlichtDevice()->getFileSystem(), path);
    if (!code) {
        showMessage(L"File could not be opened: " + convertUtf8ToWString(path));
        releaseKeyboard();
        return;
    }
    // Set before the page is built, because getTexture puts this folder in front of the names of
    // pictures.
    if (takeFolder) folder_ = getFolderPath(path);
    // The text ends at the first null character; without one, find gives npos and substr takes
    // everything.
    setCode(code->substr(0, code->find('\0')));
}

void AMLGUIElement::setLanguage(const std::string& language) {
    options_.language = language;
    // Unlike changeZoom, this does not carry scroll positions over to the new page.
    parseAndCreateGUI();
    releaseKeyboard();
}

void AMLGUIElement::changeZoom(float zoom) {
    zoom_ = zoom;
    // Kept by name, since the bars themselves are destroyed with the old page. After the rebuild
    // the same name finds the new bar, or null if there is none.
    std::map<std::string, float> positions;
    for (const auto& [name, link] : scrollLinks_)
        if (link.bar) positions[name] = link.bar->getPos();
    parseAndCreateGUI();
    for (const auto& [name, position] : positions)
        if (ScrollBar* bar = findOrDefault(scrollLinks_, name).bar) bar->setPos(position, true);
    releaseKeyboard();
}

// Textures

video::ITexture* AMLGUIElement::getTexture(const std::string& name) {
    video::IVideoDriver& driver = *Environment->getVideoDriver();
    const u32 count = driver.getTextureCount();
    video::ITexture* texture = driver.getTexture((folder_ + name).c_str());
    // The count grows only if this call loaded the texture. One that was loaded before is not
    // noted, so removeTextures leaves it to its other users; a failed load is not noted either.
    if (driver.getTextureCount() > count) textures_.insert(texture);
    return texture;
}

void AMLGUIElement::removeTextures() {
    for (video::ITexture* texture : textures_) engine::removeTexture(*Environment->getVideoDriver(), texture);
    textures_.clear();
}

// From page to page

void AMLGUIElement::gotoFile(const std::string& path) {
    // The first file has no predecessor. Going to a new file drops the way forward, as in a
    // browser.
    if (!currentFile_.empty()) back_.push_back(currentFile_);
    forward_.clear();
    currentFile_ = path;
    setCodeFromFile(currentFile_, true);
}

void AMLGUIElement::goBack() { travel(back_, forward_); }

void AMLGUIElement::goForward() { travel(forward_, back_); }

// Going back and forward differ only in which stack gives and which takes. After A, B and C, two
// steps back leave A as the current file and C, B in forward_, so the next step forward takes B
// from the end.
void AMLGUIElement::travel(std::vector<std::string>& from, std::vector<std::string>& to) {
    if (from.empty()) return;
    if (!currentFile_.empty()) to.push_back(currentFile_);
    currentFile_ = std::move(from.back());
    from.pop_back();
    setCodeFromFile(currentFile_, true);
}

bool AMLGUIElement::OnEvent(const SEvent& event) {
    // An action or a lost focus can make the owner remove this element while it is still handling
    // the event.
    const auto self = hold(this);
    if (getClickedButton(event)) {
        // The clicked button went away with the old page, so the event is not passed on.
        if (followLink(event.GUIEvent.Caller)) return true;
        handleNavigation(event.GUIEvent.Caller);
    }
    return AggregateGUIElement::OnEvent(event);
}

/// True when it led to another page.
bool AMLGUIElement::followLink(const IGUIElement* button) {
    const auto [href, action] = findOrDefault(links_, button);  // copied, since the page may go away
    // The action comes before the change of page. A button that is no link has both strings empty
    // and falls through to handleNavigation.
    if (!action.empty() && actionCallback_) actionCallback_->OnAction(action);
    if (href.empty()) return false;
    if (href.starts_with("http:") || href.starts_with("https:")) {
        context_.gotoURL(href);
        // The page stays, so the event continues on its normal way.
        return false;
    }
    // With folder_ "help/", the link "a.xml" leads to "help/a.xml". gotoFile then takes the folder
    // of the new file for the links there.
    gotoFile(href.starts_with('/') ? href : folder_ + href);
    return true;
}

void AMLGUIElement::handleNavigation(const IGUIElement* button) {
    const auto found = std::find(navigationButtons_.begin(), navigationButtons_.end(), button);
    // Without the null check, a null button would match the slot of one that was left out.
    if (!button || found == navigationButtons_.end()) return;
    switch (found - navigationButtons_.begin()) {
        case Back:
            return goBack();
        case Forward:
            return goForward();
        case NormalSize:
            return changeZoom(1);
        case Smaller:
            // Steps multiply: 1, 1.1, 1.21. One step down undoes one step up, apart from rounding.
            return changeZoom(zoom_ / ZoomStep);
        case Larger:
            return changeZoom(zoom_ * ZoomStep);
    }
}

// What pages and the program know of each other

IAggregatableGUIElement* AMLGUIElement::getElementById(const std::string& id) const {
    return findOrDefault(elements_, id);
}

std::string AMLGUIElement::getVariable(const std::string& name) const {
    // Asking for a variable that was never set does not create it.
    return findOrDefault(variables_, name);
}
