#include "panels/PanelLayoutEditor.h"

#include <algorithm>
#include <utility>

#include "foundation/clock.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "graphics/skin/Skin.h"
#include "graphics/skin/looks.h"
#include "gui/guiUtilities.h"
#include "gui/toolkit/StaticText.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/modalLoop.h"

using namespace irr;
using namespace gui;

static PanelRows getRows(const Context& context) {
    const core::recti area = context.getPanelArea();
    return {area.UpperLeftCorner.Y, area.LowerRightCorner.Y, context.getScreenHeight()};
}

PanelLayoutEditor::PanelLayoutEditor(Context& context, const PanelLayout::Factories& factories,
                                     IniFile& configuration, IPanel::OptimizedSettings& preset)
    : context_(context),
      gui_(*context.device->getGUIEnvironment()),
      screen_(context.getScreenWidth(), context.getScreenHeight()),
      rows_(getRows(context)),
      factories_(factories),
      configuration_(configuration),
      preset_(preset),
      grip_(screen_) {
    addElements();
    for (std::size_t i = 0; i < factories.size(); ++i) {
        if (!factories[i]) continue;
        factoryIndices_.push_back(static_cast<int>(i));
        factoryList_->addItem(convertUtf8ToWString(factories[i]->getName()).c_str());
    }
    showPage(0);
    show();
}

PanelLayoutEditor::~PanelLayoutEditor() {
    context_.eventReceiver->setBackButton(nullptr);
    removeWithFocus(gui_, *window_);
}

bool PanelLayoutEditor::run() {
    runModalLoop(context_, {.isOpen = [this] { return open_; },
                            .processEvent = [this](const SEvent& event) { processEvent(event); },
                            .update =
                                [this] {
                                    keepHeight();
                                    movePanel();
                                    enableButtons();
                                },
                            .renderBehind = [this] { renderPage(); },
                            .background = context_.skin->getColor("bg")});
    return confirmed_;
}

// The window: factories on the left, the panels of the page on the right

void PanelLayoutEditor::addElements() {
    const s32 width = screen_.Width, height = screen_.Height, row = context_.getRecommendedButtonHeight();
    const s32 left = 5, leftEnd = 3 * width / 10 - 2;
    const s32 right = 3 + 3 * width / 10, rightMiddle = 45 * width / 100, rightEnd = 6 * width / 10 - 2;
    const s32 windowWidth = 3 + 6 * width / 10;
    window_ = hold(gui_.addWindow({0, 0, windowWidth, height - 1}));
    removeTitleBar(*window_);

    // Rows are counted from below. The first is that of the answers, and a gap lies over it.
    const auto getTop = [=](int rowNumber) { return height - (rowNumber + 1) * row - 5 * rowNumber; };
    const auto getPlace = [=](s32 start, s32 end, int rowNumber) {
        return core::recti(start, getTop(rowNumber), end, getTop(rowNumber) + row);
    };
    const auto addList = [&](const wchar_t* heading, s32 start, s32 end, int rowBelow) {
        addText(gui_, heading, {start, 10, end, 10 + row}, window_.get());
        IGUIListBox* list =
            gui_.addListBox({start, row + 15, end, getTop(rowBelow) - 5}, window_.get(), -1, true);
        list->setItemHeight(row);
        return list;
    };
    using Editor = PanelLayoutEditor;
    factoryList_ = addList(L"available Panels:", left, leftEnd, 4);
    add_ = addButton(getPlace(left, leftEnd, 4), L"Add", &Editor::addPanel);
    addButton(getPlace(left, width / 10, 3), L"<", &Editor::showPreviousPage);
    pageText_ = addText(gui_, L"", getPlace(width / 10, width / 5, 3), window_.get());
    pageText_->setTextAlignment(EGUIA_CENTER, EGUIA_CENTER);
    addButton(getPlace(width / 5, leftEnd, 3), L">", &Editor::showNextPage);

    panelList_ = addList(L"actual Panels:", right, rightEnd, 5);
    needPanel_ = {addButton(getPlace(right, rightMiddle, 5), L"PageDwn", &Editor::moveToPreviousPage),
                  addButton(getPlace(rightMiddle, rightEnd, 5), L"PageUp", &Editor::moveToNextPage),
                  addButton(getPlace(right, rightEnd, 4), L"Move to Top", &Editor::raiseSelected),
                  addButton(getPlace(right, rightEnd, 3), L"Remove", &Editor::removeSelected)};
    edit_ = addButton(getPlace(right, rightEnd, 2), L"Edit", &Editor::editPanel);

    const auto getAnswerPlace = [=](int seventh) {
        const s32 margin = windowWidth / 28, bottom = height - 10;
        return core::recti(seventh * windowWidth / 7 - margin, bottom - row,
                           (seventh + 1) * windowWidth / 7 + margin, bottom);
    };
    cancel_ = addButton(getAnswerPlace(1), L"Cancel", &Editor::cancel, looks::Cancellation);
    addButton(getAnswerPlace(3), L"Help", &Editor::showHelp);
    addButton(getAnswerPlace(5), L"Ok", &Editor::confirm, looks::Confirmation);
}

IGUIButton* PanelLayoutEditor::addButton(const core::recti& place, const wchar_t* caption,
                                         void (PanelLayoutEditor::*action)(), int style) {
    IGUIButton* button = gui_.addButton(place, window_.get(), style, caption);
    buttons_.push_back({button, action});
    return button;
}

void PanelLayoutEditor::enableButtons() const {
    add_->setEnabled(factoryList_->getSelected() >= 0);
    const int panel = getSelectedPanel();
    for (IGUIButton* button : needPanel_) button->setEnabled(panel >= 0);
    const IPanelFactory* factory = panel >= 0 ? getFactory(panel) : nullptr;
    edit_->setEnabled(factory && factory->hasSettings());
}

void PanelLayoutEditor::show() {
    window_->setVisible(true);
    context_.eventReceiver->setBackButton(cancel_);
    gui_.setFocus(window_.get());
}

void PanelLayoutEditor::processEvent(const SEvent& event) {
    if (event.EventType == EET_MOUSE_INPUT_EVENT) grip_.processEvent(event.MouseInput, getMilliSecs());
    if (!getClickedButton(event)) return;
    const auto button = std::ranges::find(buttons_, event.GUIEvent.Caller, &Button::element);
    if (button != buttons_.end()) (this->*button->action)();
}

// What the buttons do

void PanelLayoutEditor::confirm() {
    confirmed_ = true;
    open_ = false;
}

void PanelLayoutEditor::showHelp() {
    context_.showHelpPage("PanelSetup.hti");
    show();
}

void PanelLayoutEditor::showPage(int page, int selectedPanel) {
    page_ = page;
    pageText_->setText((L"Page:" + std::to_wstring(page)).c_str());
    panels_ = settings_readCurrentPagePanels(configuration_, page, context_.isPortrait());
    places_ = settings_readCurrentRectangles(configuration_, panels_, rows_);
    panelList_->clear();
    for (const int panel : panels_) {
        const std::string& name = configuration_.get(getPanelSection(panel), "FactoryName");
        const u32 row = panelList_->addItem(convertUtf8ToWString(name).c_str());
        if (panel == selectedPanel) panelList_->setSelected(static_cast<s32>(row));
    }
}

void PanelLayoutEditor::showPreviousPage() {
    showPage((page_ > 0 ? page_ : calcPageCountFromIni(configuration_)) - 1);
}

void PanelLayoutEditor::showNextPage() { showPage((page_ + 1) % calcPageCountFromIni(configuration_)); }

int PanelLayoutEditor::getSelectedPanel() const {
    const s32 row = panelList_->getSelected();
    return row < 0 ? -1 : panels_[row];
}

IPanelFactory* PanelLayoutEditor::getFactory(int panel) const {
    return findPanelFactory(factories_, configuration_, panel);
}

/// The panel's own dialog takes the place of the window. It begins with what is in force.
bool PanelLayoutEditor::setUp(IPanelFactory& factory, int panel) {
    const std::string section = getPanelSection(panel);
    const IniFile before = configuration_;
    const IniFile::Section preset = factory.getPreset(preset_);
    for (const auto& [key, value] : preset) configuration_.set(section, key, value);

    window_->setVisible(false);
    const bool confirmed = factory.setup(configuration_, section);
    show();
    const auto isKept = [&](const auto& entry) {
        return configuration_.get(section, entry.first) == entry.second;
    };
    if (!confirmed) {
        configuration_ = before;
    } else if (std::ranges::all_of(preset, isKept)) {
        for (const auto& [key, value] : before.getSection(section))
            if (preset.contains(key)) configuration_.set(section, key, value);
    } else {
        const IniFile::Section chosen = configuration_.getSection(section);
        writePreset(configuration_, factories_, std::exchange(preset_, IPanel::Default));
        configuration_.setSection(section, chosen);
    }
    return confirmed;
}

void PanelLayoutEditor::addPanel() {
    const s32 row = factoryList_->getSelected();
    if (row < 0) return;
    const int index = factoryIndices_[row], panel = std::max(getPanelCount(configuration_), 0);
    if (!setUp(*factories_[index], panel)) return;
    appendPanel(configuration_, factories_[index]->getName(), index, context_.isPortrait());
    showPage(0, panel);
}

void PanelLayoutEditor::editPanel() {
    const int panel = getSelectedPanel();
    if (panel < 0) return;
    if (IPanelFactory* factory = getFactory(panel)) setUp(*factory, panel);
}

void PanelLayoutEditor::removeSelected() {
    const int panel = getSelectedPanel();
    if (panel < 0) return;
    removePanel(configuration_, panel);
    cleanPage(configuration_, page_);
    showPage(page_ % calcPageCountFromIni(configuration_));
}

void PanelLayoutEditor::raiseSelected() {
    const int panel = getSelectedPanel();
    if (panel < 0) return;
    raisePanel(configuration_, panel);
    showPage(page_, getPanelCount(configuration_) - 1);
}

void PanelLayoutEditor::moveToPreviousPage() {
    const int panel = getSelectedPanel();
    if (panel >= 0) showPage(movePanelToPreviousPage(configuration_, panel), panel);
}

void PanelLayoutEditor::moveToNextPage() {
    const int panel = getSelectedPanel();
    if (panel >= 0) showPage(movePanelToNextPage(configuration_, panel), panel);
}

// The page

/// False also while the finger still drags something of the window.
bool PanelLayoutEditor::isFingerOnPage() const {
    return !window_->getAbsolutePosition().isPointInside(grip_.getPosition()) &&
           !findGUIElement(window_.get(), gui_.getFocus());
}

/// The window goes aside for the panels below it. Further up or down, its answers would leave the screen.
void PanelLayoutEditor::keepHeight() {
    window_->move({0, -window_->getRelativePosition().UpperLeftCorner.Y});
}

void PanelLayoutEditor::movePanel() {
    const s32 row = panelList_->getSelected();
    if (row >= 0 && isFingerOnPage() && grip_.apply(places_[row]))
        writePanelRectangle(configuration_, panels_[row], places_[row], rows_);
    grip_.forgetTaps();
}

void PanelLayoutEditor::renderPage() const {
    for (std::size_t i = 0; i < panels_.size(); ++i) {
        IPanelFactory* factory = getFactory(panels_[i]);
        if (!factory) continue;
        factory->loadSetupFromIni(configuration_, getPanelSection(panels_[i]));
        factory->renderPreview(PanelHandles(places_[i], screen_).outline);
    }
    const s32 row = panelList_->getSelected();
    if (row < 0) return;
    const auto grey = static_cast<u32>(blink() * 255);
    PanelHandles(places_[row], screen_).draw(*context_.device->getVideoDriver(), {255, grey, grey, grey});
}
