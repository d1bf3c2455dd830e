/*
 * Shows a window to choose a file to open or a name to save under, over an organizer that knows
 * the folders. The constructor cuts the window into parts, and the presence of the name field
 * marks save mode from then on. Taps and typing climb up to OnEvent(): a place, a path button or a
 * folder in the table leads to cd(), which rebuilds path and table from the organizer. The OK
 * button goes through open() or save() to finish(), Cancel directly; that puts the organizer back
 * to its starting folder, tells the callback and removes the chooser.
 */
#include "gui/dialogs/ItemSelectElement.h"

#include "foundation/Counted.h"
#include "foundation/math/rects.h"
#include "foundation/text/ConstantLanguagePhrases.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "graphics/fonts/textLayout.h"
#include "graphics/screenRoot.h"
#include "graphics/skin/IItemSelectIconSource.h"
#include "gui/CMBox.h"
#include "gui/EditType.h"
#include "gui/dialogs/EditBoxDialog.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/BeautifulGUIButton.h"
#include "gui/toolkit/BeautifulGUIImage.h"
#include "gui/toolkit/BeautifulGUIText.h"
#include "gui/toolkit/EmptyGUIElement.h"

using namespace irr;
using namespace gui;
using core::recti;

static const ConstantLanguagePhrases defaultPhrases{
    {L"ItemSelectElement::NAME", L"Name:"},
    {L"ItemSelectElement::PLACES", L"Places:"},
    {L"ItemSelectElement::CANCEL", L"Cancel"},
    {L"ItemSelectElement::OPEN", L"Open"},
    {L"ItemSelectElement::SAVE", L"Save"},
    {L"ItemSelectElement::MKDIR_ERROR", L"Error while creating new directory."},
    {L"ItemSelectElement::MKDIR_DESC", L"Please enter the name of the new directory:"},
    {L"ItemSelectElement::OK", L"OK"},
    {L"ItemSelectElement::EMPTY_FILENAME", L"Error: No filename specified."},
    {L"ItemSelectElement::ASK_OVERWRITE", L"Do you want to overwrite the existing file?"},
    {L"ItemSelectElement::YES", L"Yes"},
    {L"ItemSelectElement::NO", L"No"},
    {L"ItemSelectElement::NO_SELECTION", L"Error: No file selected."},
    {L"ItemSelectElement::UNSUCCESSFUL_CD",
     L"Error: Unable to change directory.\nPlease check your permissions."},
};

// Keys are given without their common prefix: NAME stands for ItemSelectElement::NAME. The
// defaults go along as the fallback for a translation that lacks a phrase.
std::wstring ItemSelectElement::getPhrase(const wchar_t* name) const {
    return phrases_.getPhrase(std::wstring(L"ItemSelectElement::") + name, &defaultPhrases);
}

static core::dimension2di measure(const IGUIEnvironment& environment, const std::wstring& text) {
    return core::dimension2di(environment.getSkin()->getFont()->getDimension(text.c_str()));
}

/// Where things are in the window.
struct ItemSelectElement::Layout {
    Layout(const IGUIEnvironment& environment, const ItemSelectOptions& options, core::dimension2di label);

    core::dimension2di window;
    s32 margin, rowHeight;
    recti title;                 // empty without one
    recti nameLabel, nameField;  // in save mode
    recti places, navigation, table, bottomBar;
};

// Stacks the parts from the top, with `top` as the lower edge of what is placed so far. With a
// window of 800 x 500, a margin of 10, a row of 40 and save mode without a title, the name row
// takes 10 to 50, navigation 55 to 100, the table 105 to 445 and the bottom bar 450 to 490.
ItemSelectElement::Layout::Layout(const IGUIEnvironment& environment, const ItemSelectOptions& options,
                                  core::dimension2di label) {
    const core::dimension2df screen(environment.getVideoDriver()->getScreenSize());
    const double root = getScreenRoot(*environment.getVideoDriver());
    const recti available(0, 0, static_cast<s32>(screen.Width * options.width),
                          static_cast<s32>(screen.Height * options.height));
    const float ratio = screen.Width < screen.Height ? 1 / 1.6f : 1.6f;
    window = makeXic(available, ratio).getSize();
    margin = static_cast<s32>(0.015 * root);
    // Never lower than the label, whose text would not fit on a small screen otherwise.
    rowHeight = std::max(static_cast<s32>(buttonHeightPerRoot * root), label.Height);

    const s32 right = window.Width - margin, bottom = window.Height - 3 * margin / 2 - rowHeight;
    const s32 middle = window.Width / 4;
    s32 top = 0;
    if (!options.title.empty()) {
        title = {margin, margin / 2, right, margin / 2 + rowHeight};
        top += title.LowerRightCorner.Y;
    }
    if (options.save) {
        nameLabel = {margin, top + margin, margin + label.Width, top + margin + rowHeight};
        nameField = {3 * margin / 2 + label.Width, top + margin, right, top + margin + rowHeight};
        top += margin + rowHeight;
    }
    places = {margin, margin / 2 + top, middle - margin, bottom};
    navigation = {middle, margin / 2 + top, right, margin + rowHeight + top};
    table = {middle, 3 * margin / 2 + rowHeight + top, right, bottom};
    bottomBar = {margin, window.Height - margin - rowHeight, right, window.Height - margin};
}

static BeautifulGUIText* newText(IGUIEnvironment* environment, const std::wstring& text,
                                 const ElementOptions& options = {}) {
    return new BeautifulGUIText(environment, text.c_str(), {.centerH = true, .centerV = true}, options);
}

// The base gets the whole screen in modal mode and an empty rectangle otherwise. startingFolder_
// is read from the member, as the argument `organizer` is null after the move, and before the
// start path is entered, so that finish() can return there.
ItemSelectElement::ItemSelectElement(IrrlichtDevice& device, Drawer2D& drawer,
                                     const IItemSelectIconSource& icons,
                                     std::unique_ptr<IItemOrganizer> organizer,
                                     std::unique_ptr<IItemSelectCallback> callback,
                                     const ItemSelectOptions& options)
    : IGUIElement(EGUIET_ELEMENT, device.getGUIEnvironment(), device.getGUIEnvironment()->getRootGUIElement(),
                  -1, options.modal ? getScreenArea(*device.getGUIEnvironment()) : recti()),
      device_(device),
      organizer_(std::move(organizer)),
      callback_(std::move(callback)),
      phrases_(options.phrases ? *options.phrases : defaultPhrases),
      startingFolder_(organizer_->pwd()),
      ending_(options.ending) {
    organizer_->setLanguage(phrases_);
    const std::string folder = stripFile(options.startPath);
    if (!folder.empty()) organizer_->cd(folder);

    const Layout layout(*Environment, options, measure(*Environment, getPhrase(L"NAME")));
    const core::position2di middle(core::dimension2di(device.getVideoDriver()->getScreenSize()) / 2);
    const core::vector2di half(layout.window / 2);
    window_ = Environment->addWindow({middle - half, middle + half}, options.modal, L"", this);
    makeBare(*window_);
    // Without modal mode this element has no area, and its children would be clipped to nothing.
    window_->setNotClipped(true);

    if (!options.title.empty())
        newText(Environment, options.title, {.parent = window_, .rectangle = layout.title});
    // Goes before addBottomBar(), which reads nameField_ to choose between the captions for saving
    // and opening.
    if (options.save) addNameField(layout, stripDir(options.startPath));
    addPlaces(layout, options);
    addNavigation(layout, options, drawer, options.save ? icons.getMkdirIcon() : nullptr);
    addBottomBar(layout, options);
    // An ending takes precedence over the filter. The backslash escapes its first character, so
    // ".txt" becomes .*\.txt; the ending has to begin with its dot.
    const std::regex filter = ending_.empty() ? options.filter : std::regex(".*\\" + ending_);
    // The table reads the same organizer, which is why cd() changes that first and refreshes the
    // table after.
    table_ = new ItemTable(Environment, window_, layout.table, *organizer_, filter,
                           {drawer, icons, options.stripId, options.rowId, options.listId, layout.rowHeight});
    drop();  // the parent has a reference
}

// Parts of the window

BeautifulGUIButton* ItemSelectElement::newButton(const std::wstring& caption, float space) {
    return new BeautifulGUIButton(Environment, Strip::Row, {.space = space}, {newText(Environment, caption)});
}

void ItemSelectElement::addNameField(const Layout& layout, const std::string& name) {
    newText(Environment, getPhrase(L"NAME"), {.parent = window_, .rectangle = layout.nameLabel});
    const std::wstring text = name == "/" ? L"" : convertUtf8ToWString(name);  // "/" for a folder alone
    nameField_ = Environment->addEditBox(text.c_str(), layout.nameField, true, window_, STRING_EDIT);
    moveCursorToEnd(*nameField_);
}

void ItemSelectElement::addPlaces(const Layout& layout, const ItemSelectOptions& options) {
    const std::wstring title = getPhrase(L"PLACES");
    const s32 spacing = layout.margin / 2, titleHeight = measure(*Environment, title).Height;
    recti titleArea = layout.places, listArea = layout.places;
    titleArea.UpperLeftCorner.Y += spacing;
    titleArea.LowerRightCorner.Y = titleArea.UpperLeftCorner.Y + titleHeight + spacing;
    listArea.UpperLeftCorner.Y = titleArea.LowerRightCorner.Y + spacing;

    newText(Environment, title, {.parent = window_, .rectangle = titleArea});
    places_ = new AggregateGUIElement(Environment, Strip::ScrollingColumn,
                                      {.id = options.stripId, .parent = window_, .rectangle = listArea});
    // A share of the strip's height: a row of 40 in an area 390 high gives 60 / 390 = 0.154. That
    // area includes the title, so in the list below it, if that is 355 high, a place gets about 55
    // pixels.
    const float space =
        1.5f * static_cast<float>(layout.rowHeight) / static_cast<float>(layout.places.getHeight());
    // The rows keep the order of getPlaces(), because OnSelected() uses a row's number as the
    // index there.
    for (const IItemOrganizer::Place& place : organizer_->getPlaces()) {
        const std::wstring name = makeWordWrappedText(place.name, static_cast<u32>(listArea.getWidth()),
                                                      *Environment->getSkin()->getFont(), false, true);
        places_->addSubElement(new AggregateGUIElement(
            Environment, Strip::Row, {.space = space, .activable = true, .id = options.rowId},
            {newText(Environment, name)}));
    }
}

void ItemSelectElement::addNavigation(const Layout& layout, const ItemSelectOptions& options,
                                      Drawer2D& drawer, video::ITexture* newFolderIcon) {
    recti area = layout.navigation;
    const s32 height = area.getHeight();
    if (newFolderIcon) {
        recti place = area;
        // A square at the right end. For a height of 45 the path ends 67 pixels before that edge,
        // which leaves a gap of 22.
        place.UpperLeftCorner.X = area.LowerRightCorner.X - height;
        newFolderButton_ = new BeautifulGUIButton(
            Environment, Strip::Row, {.parent = window_, .rectangle = place},
            {new BeautifulGUIImage(Environment, drawer, newFolderIcon, {.maintainAspectRatio = true})});
        area.LowerRightCorner.X -= 3 * height / 2;
    }
    navigation_ = new AggregateGUIElement(Environment, Strip::ScrollingRow,
                                          {.id = options.stripId, .parent = window_, .rectangle = area});
    showPath();
}

void ItemSelectElement::addBottomBar(const Layout& layout, const ItemSelectOptions& options) {
    const std::wstring cancel = getPhrase(L"CANCEL"), ok = getPhrase(nameField_ ? L"SAVE" : L"OPEN");
    const s32 caption = std::max(measure(*Environment, cancel).Width, measure(*Environment, ok).Width);
    const auto width = static_cast<float>(layout.bottomBar.getWidth());
    // Both buttons get the width of the longer caption and a fifth more, at least 0.13 of the bar.
    // The spaces fill the rest up to 1: with 0.13 they are 0.7 and 0.04.
    const float space = std::max(0.13f, 1.2f * static_cast<float>(caption) / width);
    cancelButton_ = newButton(cancel, space);
    okButton_ = newButton(ok, space);
    new AggregateGUIElement(Environment, Strip::Row,
                            {.id = options.listId, .parent = window_, .rectangle = layout.bottomBar},
                            {new EmptyGUIElement(Environment, {.space = 0.96f - 2 * space}), cancelButton_,
                             new EmptyGUIElement(Environment, {.space = 0.04f}), okButton_});
}

void ItemSelectElement::showPath() {
    navigation_->clear();
    // The keys are addresses of the buttons just cleared away; a new button may get one of them
    // again.
    navigationPaths_.clear();
    const char delimeter = organizer_->getPathDelimeter();
    std::string path;
    for (std::string folder : parseSeparatedString(organizer_->pwd(), delimeter)) {
        // An empty part at the start is the root and becomes the delimiter itself; later ones, as
        // after a trailing delimiter, are skipped. From "", "home" and "a" come the paths "/",
        // "//home" and "//home/a", which FileSystemItemOrganizer::cd() makes canonical.
        if (folder.empty() && !path.empty()) continue;
        if (folder.empty()) folder = delimeter;
        if (!path.empty()) path += delimeter;
        path += folder;

        const std::wstring name = convertUtf8ToWString(folder);
        const auto nameWidth = static_cast<float>(measure(*Environment, name).Width);
        const auto width = static_cast<float>(navigation_->getAbsolutePosition().getWidth());
        BeautifulGUIButton* button = newButton(name, nameWidth / width + 0.1f);
        navigation_->addSubElement(button);
        navigationPaths_[button] = path;
    }
    navigation_->setScrollPosition(1, true);
}

// Changes of folder and selection

void ItemSelectElement::cd(const std::string& path, bool clearPlaceSelection) {
    const auto self = hold(this);  // the callback may remove the chooser
    const bool entered = organizer_->cd(path);
    IAggregatableGUIElement* place = nullptr;
    // A marked place would no longer match after a move by path or table, nor after a failure.
    // When the place itself led here, the mark stays.
    if ((clearPlaceSelection || !entered) && places_->getSingleSelected(&place) >= 0)
        place->setActive(false, false);
    if (entered) {
        showPath();
        table_->refresh();
    } else {
        // A folder that can't be entered must not stay selected, as getEnteredName() and open()
        // would take it for the choice.
        table_->clearSelection();
        tell(L"UNSUCCESSFUL_CD");
    }
}

void ItemSelectElement::OnSelected(const IGUIElement* strip) {
    if (strip == places_) {
        const int place = places_->getSingleSelected();
        if (place >= 0) cd(organizer_->getPlaces()[static_cast<std::size_t>(place)].path, false);
        return;
    }
    const IItemOrganizer::Item* item = table_->getSelected();
    if (!item) {
        report(IItemSelectCallback::SELECTION_CLEARED);
    } else if (item->isFolder) {
        // The path is a string of its own, so it outlasts the item, which the organizer discards
        // with the old listing.
        cd(organizer_->getAbsolutePath(item->name), true);
    } else {
        // In save mode a tapped file lends its name. Irrlicht's setText() sends no change event,
        // so this doesn't clear the selection.
        if (nameField_) nameField_->setText(item->fieldTexts[0].c_str());
        report(IItemSelectCallback::ITEM_SELECTED, item, organizer_->getAbsolutePath(item->name));
    }
}

// New folders

void ItemSelectElement::askNewFolder() {
    const auto onResult = [this](EditBoxDialog*, const wchar_t* name, bool ok) {
        if (ok) makeFolder(convertWStringToUtf8String(name));
    };
    // As a child of the chooser the dialog goes away with it, so onResult has a living chooser to
    // call. The events of the dialog also pass through OnEvent() here.
    addChild(new EditBoxDialog(
        onResult, device_,
        {.title = getPhrase(L"MKDIR_DESC"), .ok = getPhrase(L"OK"), .cancel = getPhrase(L"CANCEL")}));
}

void ItemSelectElement::makeFolder(const std::string& name) {
    if (name.empty()) return;
    // Creating a folder doesn't change the listing; entering the new one reads a fresh listing.
    if (organizer_->mkdir(name))
        cd(organizer_->getAbsolutePath(name), true);
    else
        tell(L"MKDIR_ERROR");
}

// The answer

void ItemSelectElement::open() {
    const IItemOrganizer::Item* selected = table_->getSelected();
    if (!selected) {
        tell(L"NO_SELECTION");
        return;
    }
    const IItemOrganizer::Item item = *selected;  // outlives the listing
    finish(IItemSelectCallback::OPEN_CONFIRMED, &item, organizer_->getAbsolutePath(item.name));
}

/// A selected item may have a name that the field can't show as it is.
std::string ItemSelectElement::getEnteredName() const {
    // Typing clears the selection, so a selected item means that the user hasn't edited the field
    // since.
    if (const IItemOrganizer::Item* const item = table_->getSelected()) return item->name;
    const std::string name = convertWStringToUtf8String(nameField_->getText());
    // With the ending .txt, "map" becomes "map.txt" and "map.txt" stays. An empty name gets no
    // ending, so that save() can reject it.
    return name.empty() || name.ends_with(ending_) ? name : name + ending_;
}

void ItemSelectElement::save() {
    const std::string name = getEnteredName();
    if (name.empty())
        tell(L"EMPTY_FILENAME");
    else if (organizer_->doesExist(name))
        addChild(overwriting_.ask(device_, {getPhrase(L"ASK_OVERWRITE"), getPhrase(L"YES"), getPhrase(L"NO")},
                                  [this] { confirmSave(); }));
    else
        confirmSave();
}

void ItemSelectElement::confirmSave() {
    // Works the name out anew, since it may run long after save() has returned. The item is null
    // even if one is selected.
    finish(IItemSelectCallback::SAVE_CONFIRMED, nullptr, organizer_->getAbsolutePath(getEnteredName()));
}

void ItemSelectElement::report(IItemSelectCallback::Action action, const IItemOrganizer::Item* item,
                               const std::string& path) {
    callback_->OnItemSelect(action, item, path, this, organizer_.get());
}

void ItemSelectElement::finish(IItemSelectCallback::Action action, const IItemOrganizer::Item* item,
                               const std::string& path) {
    setVisible(false);  // answered
    // Done before the report, so the callback finds the organizer in the folder where the chooser
    // began. It discards the listing, so the item and the path must be made beforehand, as open()
    // and confirmSave() do.
    organizer_->cd(startingFolder_);
    report(action, item, path);
    // The callback may already have removed the chooser; the reference taken in OnEvent() keeps it
    // valid up to here.
    removeWithFocus(*Environment, *this);
}

// Events

void ItemSelectElement::tell(const wchar_t* phrase) {
    addChild(new CMBox(device_, getPhrase(phrase), 0.75f, 0.75f, L"OK"));
}

bool ItemSelectElement::OnButtonClicked(const IGUIElement* button) {
    // Clicks from the dialogs opened here arrive as well. False for a button that isn't the
    // chooser's own lets EditBoxDialog, which asks its parents first, handle it.
    const auto folder = navigationPaths_.find(button);
    // A copy, because showPath() empties the map within this call.
    if (folder != navigationPaths_.end())
        cd(std::string(folder->second), true);
    else if (button == newFolderButton_)
        askNewFolder();
    else if (button == cancelButton_)
        finish(IItemSelectCallback::CANCELLED);
    else if (button == okButton_)
        nameField_ ? save() : open();
    else
        return false;
    return true;
}

bool ItemSelectElement::handle(const SEvent::SGUIEvent& event) {
    switch (event.EventType) {
        case EGET_BUTTON_CLICKED:
            return OnButtonClicked(event.Caller);
        case EGET_LISTBOX_CHANGED:
            OnSelected(event.Caller);
            return true;
        case EGET_EDITBOX_CHANGED:
            // The field for a new folder's name is below this element too, and its changes must
            // not clear the selection.
            if (event.Caller != nameField_) return false;
            table_->clearSelection();
            return true;
        default:
            return false;
    }
}

bool ItemSelectElement::OnEvent(const SEvent& event) {
    const auto self = hold(this);
    // The order counts: an answer to a question goes first, then the chooser's own controls, and
    // the rest passes to the parent.
    return Question::takeAnswer(event) || (event.EventType == EET_GUI_EVENT && handle(event.GUIEvent)) ||
           IGUIElement::OnEvent(event);
}
