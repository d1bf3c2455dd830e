#include "gui/settings/CommonIniEditor.h"

#include <numeric>
#include <utility>

#include "foundation/text/IniFile.h"
#include "foundation/text/LanguageManager.h"
#include "gui/CMBox.h"
#include "gui/guiUtilities.h"
#include "gui/settings/IIniEditorCustomization.h"
#include "gui/settings/SettingsRow.h"
#include "gui/settings/iniColors.h"
#include "gui/toolkit/AggregateGUIElement.h"
#include "gui/toolkit/EmptyGUIElement.h"
#include "gui/toolkit/ScrollBar.h"

using namespace irr;
using namespace gui;

constexpr s32 margin = 10, marginOnTheRight = 25;  // pixels

static IGUIWindow* addFullScreenWindow(IGUIEnvironment& gui) {
    IGUIWindow* window = gui.addWindow(getScreenArea(gui));
    makeBare(*window);
    window->setVisible(false);
    return window;
}

CommonIniEditor::CommonIniEditor(ICommonAppContext& context, std::string section,
                                 std::vector<IniEntry> entries,
                                 std::unique_ptr<IIniEditorCustomization> customization, std::string helpPage)
    : context_(context),
      gui_(*context.getIrrlichtDevice()->getGUIEnvironment()),
      customization_(std::move(customization)),
      helpPage_(std::move(helpPage)),
      entries_(std::move(entries)),
      section_(std::move(section)),
      window_(hold(addFullScreenWindow(gui_))) {
    const s32 width = window_->getAbsolutePosition().getWidth();
    cancel_ = addButton(3 * width / 14, L"Cancel", customization_->getCancelButtonId());
    if (!helpPage_.empty()) help_ = addButton(width / 2, L"Help", -1);
    ok_ = addButton(11 * width / 14, L"Ok", customization_->getOkButtonId());
}

CommonIniEditor::~CommonIniEditor() {
    window_->remove();  // first, since events of the focus would still reach a parent that is being destroyed
    cancelEdit();
}

IGUIButton* CommonIniEditor::addButton(s32 middle, const wchar_t* caption, int id) {
    const s32 halfWidth = context_.getRecommendedButtonWidth() / 2;
    const s32 bottom = window_->getAbsolutePosition().getHeight() - margin;
    const core::recti place(middle - halfWidth, bottom - context_.getRecommendedButtonHeight(),
                            middle + halfWidth, bottom);
    return gui_.addButton(place, window_.get(), id, caption);
}

void CommonIniEditor::translateButtons() {
    static const ConstantLanguagePhrases defaultPhrases{
        {L"CANCEL", L"Cancel"}, {L"HELP", L"Help"}, {L"OK", L"Ok"}};
    cancel_->setText(translate(L"CANCEL", defaultPhrases).c_str());
    if (help_) help_->setText(translate(L"HELP", defaultPhrases).c_str());
    ok_->setText(translate(L"OK", defaultPhrases).c_str());
}

void CommonIniEditor::edit(IniFile& file) {
    cancelEdit();
    file_ = &file;
    success_ = false;
    AggregateGUIElement& list = createForm();
    for (const auto& row : rows_) {
        const IniEntry& entry = row->getEntry();
        row->show(file.get(section_, entry.key, entry.byDefault));
    }
    window_->setVisible(true);
    gui_.setFocus(&list);  // which a knob then scrolls
}

/// The list of rows on the left and, if it is long, its scroll bar. Returns the list.
AggregateGUIElement& CommonIniEditor::createForm() {
    const core::dimension2di screen = window_->getAbsolutePosition().getSize();
    const core::recti area(margin, margin, screen.Width - marginOnTheRight,
                           screen.Height - context_.getRecommendedButtonHeight() - 2 * margin);
    constexpr float listSpace = 0.95f, besideList = (1 - listSpace) / 2;

    auto* list = new AggregateGUIElement(&gui_, Strip::ScrollingColumn,
                                         {.space = listSpace, .id = customization_->getAggregationID()});
    const bool scrolls = fillList(*list, {static_cast<int>(area.getWidth() * listSpace), area.getHeight()});
    IAggregatableGUIElement* right = nullptr;
    if (scrolls) {
        auto* bar = new ScrollBar(&gui_, Axis::Vertical,
                                  {.space = besideList, .id = customization_->getScrollBarID()});
        bar->linkToScrollable(list);
        right = bar;
    } else {
        right = addSpacer(besideList);
    }
    form_ = new AggregateGUIElement(
        &gui_, Strip::Row,
        {.id = customization_->getAggregationID(), .parent = window_.get(), .rectangle = area},
        {addSpacer(besideList), list, right});
    return *list;
}

/// True when the list has to scroll.
bool CommonIniEditor::fillList(AggregateGUIElement& list, core::dimension2di size) {
    const int rowHeight = context_.getRecommendedButtonHeight();
    const float gap = 0.5f * rowHeight / size.Height;
    float length = 0;
    for (const IniEntry& entry : entries_) {
        rows_.push_back(SettingsRow::create(entry, {gui_, *customization_, size, rowHeight}));
        IAggregatableGUIElement* row = rows_.back()->getElement();
        list.addSubElement(addSpacer(gap));
        list.addSubElement(row);
        length += gap + row->getRecommendedSpace();
    }
    // The keyboard covers the lower half: what reaches into it can be scrolled up, even the last row.
    const bool scrolls = length > 0.5f * (1 - gap);
    list.addSubElement(addSpacer(scrolls ? 0.6f : gap));
    return scrolls;
}

IAggregatableGUIElement* CommonIniEditor::addSpacer(float space) {
    return new EmptyGUIElement(&gui_, {.space = space, .id = customization_->getAggregatableID()});
}

void CommonIniEditor::cancelEdit() {
    IGUIElement* const form = std::exchange(form_, nullptr);
    if (!form) return;
    const bool hasFocus = findGUIElement(window_.get(), gui_.getFocus());
    window_->setVisible(false);
    colorRow_ = nullptr;
    colorSelector_.reset();
    rows_.clear();
    form->remove();
    // Else the keyboard would stay, or a hidden button's focus would make the panels ignore touches. Last,
    // since whoever hears of it may do anything with this form.
    if (hasFocus) gui_.setFocus(nullptr);
}

void CommonIniEditor::processEvent(const SEvent& event) {
    if (!form_) return;
    if (colorRow_) return OnColorEvent(event);
    if (event.EventType != EET_GUI_EVENT) return;

    // Events wait in a queue, so the caller may have been deleted since.
    const IGUIElement* caller = event.GUIEvent.Caller;
    switch (event.GUIEvent.EventType) {
        case EGET_EDITBOX_CHANGED:
            for (const auto& row : rows_)
                if (row->getControl() == caller) row->checkText();
            break;
        case EGET_BUTTON_CLICKED:
            OnButtonClicked(caller);
            break;
        default:
            break;
    }
}

void CommonIniEditor::OnButtonClicked(const IGUIElement* button) {
    for (const auto& row : rows_) {
        const ValueType type = row->getEntry().type;
        if (row->getControl() == button && (type == COLOR_RGB || type == COLOR_RGBA)) return pickColor(*row);
    }
    if (button == ok_) {
        if (store()) cancelEdit();
    } else if (button == cancel_) {
        cancelEdit();
    } else if (button && button == help_) {
        customization_->OnHelpButtonPressed(helpPage_);
    }
}

/// False when the user has to correct something.
bool CommonIniEditor::store() {
    IniFile wanted = *file_;
    for (const auto& row : rows_) row->store(wanted, section_);
    if (const std::wstring fault = check_ ? check_(wanted) : L""; !fault.empty()) {
        showMessageBox(*context_.getIrrlichtDevice(), fault);
        return false;
    }
    *file_ = std::move(wanted);
    return success_ = true;
}

// Colours

void CommonIniEditor::pickColor(const SettingsRow& row) {
    const IniEntry& entry = row.getEntry();
    colorSelector_.emplace(context_, customization_->getAlphaBackground(), readColor(*file_, section_, entry),
                           window_.get());
    colorSelector_->select(entry.type == COLOR_RGBA);
    colorRow_ = &row;
    setControlsEnabled(false);
}

void CommonIniEditor::OnColorEvent(const SEvent& event) {
    colorSelector_->processEvent(event);
    if (colorSelector_->isVisible()) return;
    if (colorSelector_->lastSuccess())
        writeColor(*file_, section_, colorRow_->getEntry(), colorSelector_->getColor());
    colorRow_ = nullptr;
    setControlsEnabled(true);
}

void CommonIniEditor::setControlsEnabled(bool enabled) {
    for (const auto& row : rows_) row->getControl()->setEnabled(enabled);
}

void CommonIniEditor::render() {
    if (colorSelector_) colorSelector_->render();
}
