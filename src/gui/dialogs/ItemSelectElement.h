#pragma once

#include <map>
#include <memory>
#include <regex>
#include <string>

#include "graphics/skin/looks.h"
#include "gui/Question.h"
#include "gui/dialogs/IItemSelectCallback.h"
#include "gui/dialogs/ItemTable.h"

class BeautifulGUIButton;
class ILanguagePhrases;

struct ItemSelectOptions {
    std::wstring title = {};
    bool save = false;           // asks for a name, else for one of the items
    std::string startPath = {};  // its folder is entered first, its name is the first one to save under
    std::string ending = {};     // ".csv" shows only such files, and completes a name to save under
    std::regex filter{".*"};     // without an ending: matches the whole names of the files to show
    const ILanguagePhrases* phrases = nullptr;  // have to live as long as the chooser; null for English
    int stripId = looks::ActivePane, rowId = looks::ActiveClear, listId = looks::Clear;
    float width = 0.95f, height = 0.95f;  // at most these parts of the screen's
    bool modal = true;
};

/// The file chooser: folders to begin with, the path of the current folder, what that holds, and in save mode
/// a name and a button for new folders. It belongs to the user interface and goes away with its final answer;
/// its owner may remove it before.
class ItemSelectElement : public irr::gui::IGUIElement {
public:
    ItemSelectElement(irr::IrrlichtDevice& device, Drawer2D& drawer, const IItemSelectIconSource& icons,
                      std::unique_ptr<IItemOrganizer> organizer,
                      std::unique_ptr<IItemSelectCallback> callback, const ItemSelectOptions& options);

    /// Goes to another folder, or tells the user that it can't be entered.
    void cd(const std::string& path, bool clearPlaceSelection);
    void clearSelection() { table_->clearSelection(); }

    bool OnEvent(const irr::SEvent& event) override;

private:
    struct Layout;

    std::wstring getPhrase(const wchar_t* name) const;

    void addNameField(const Layout& layout, const std::string& name);
    void addPlaces(const Layout& layout, const ItemSelectOptions& options);
    void addNavigation(const Layout& layout, const ItemSelectOptions& options, Drawer2D& drawer,
                       irr::video::ITexture* newFolderIcon);
    void addBottomBar(const Layout& layout, const ItemSelectOptions& options);
    BeautifulGUIButton* newButton(const std::wstring& caption, float space);
    void showPath();

    bool handle(const irr::SEvent::SGUIEvent& event);
    bool OnButtonClicked(const irr::gui::IGUIElement* button);
    void OnSelected(const irr::gui::IGUIElement* strip);

    std::string getEnteredName() const;
    void askNewFolder();
    void makeFolder(const std::string& name);
    void open();
    void save();
    void confirmSave();

    void tell(const wchar_t* phrase);
    void report(IItemSelectCallback::Action action, const IItemOrganizer::Item* item = nullptr,
                const std::string& path = {});
    void finish(IItemSelectCallback::Action action, const IItemOrganizer::Item* item = nullptr,
                const std::string& path = {});

    irr::IrrlichtDevice& device_;
    const std::unique_ptr<IItemOrganizer> organizer_;
    const std::unique_ptr<IItemSelectCallback> callback_;
    const ILanguagePhrases& phrases_;
    const std::string startingFolder_, ending_;

    // Owned by the user interface, like the chooser
    irr::gui::IGUIWindow* window_ = nullptr;
    irr::gui::IGUIEditBox* nameField_ = nullptr;  // null unless in save mode
    AggregateGUIElement* places_ = nullptr;
    AggregateGUIElement* navigation_ = nullptr;
    BeautifulGUIButton* newFolderButton_ = nullptr;  // likewise
    ItemTable* table_ = nullptr;
    BeautifulGUIButton* cancelButton_ = nullptr;
    BeautifulGUIButton* okButton_ = nullptr;

    std::map<const irr::gui::IGUIElement*, std::string> navigationPaths_;  // by the buttons
    Question overwriting_;
};
