/*
 * Connects the buttons of a layout, a LogbookTable and several dialogs with the LogbookManager.
 * Events come in through OnEvent, which passes clicks to handle, while a long tap on a cell
 * arrives at editCell. Whatever needs an answer opens a dialog and returns; the rest of the work
 * waits in a callback. Corrections, deletions, merges and imports change the manager first, then
 * save, and then bring the table up to date, because its rows find their entries by keys of their
 * own.
 */
#include "aircraft/windows/LogbookElement.h"

#include <utility>

#include "aircraft/windows/LogbookTable.h"
#include "foundation/text/LanguageManager.h"
#include "foundation/text/strings.h"
#include "foundation/text/utf8.h"
#include "graphics/fonts/textLayout.h"
#include "graphics/skin/Skin.h"
#include "graphics/skin/looks.h"
#include "gui/CMBox.h"
#include "gui/EditType.h"
#include "gui/dialogs/EditBoxDialog.h"
#include "gui/dialogs/createItemSelectElement.h"
#include "gui/guiUtilities.h"
#include "shell/Context.h"
#include "shell/EventReceiver.h"
#include "shell/system/SystemManager.h"

using namespace irr;
using namespace gui;
using enum LogbookManager::Column;

// Pairs a button's name in the layout with the method that a click on it calls.
struct LogbookElement::Button {
    const char* id;
    void (LogbookElement::*OnClick)();
};

// The constructor and handle both walk through this table, so a further button needs a line here
// and an element of that name in the layout.
const LogbookElement::Button LogbookElement::buttons[] = {
    {"bstart", &LogbookElement::startOrStop},
    {"bexport", &LogbookElement::chooseExportFile},
    {"bimport", &LogbookElement::chooseImportFile},
    {"badd", &LogbookElement::addEntry},
    {"bdelete", &LogbookElement::askToDelete},
    {"bmergeup", &LogbookElement::askToMergeUp},
    {"bmergedown", &LogbookElement::askToMergeDown},
    {"bdeleteall", &LogbookElement::askToDeleteAll},
    {"bclose", &LogbookElement::close},
};

constexpr wchar_t nothingSelected[] = L"No entry selected.";

// Rows count from 0 in the code but from 1 for the pilot: row 0 is "#1".
static std::wstring getNumber(int row) { return L"#" + std::to_wstring(row + 1); }

// The labels are made for the table's header, where they may have line breaks; within a sentence
// these become spaces.
static std::wstring getLabel(LogbookManager::Column column) {
    return replaceString(LogbookManager::labels[column], L"\n", L" ");
}

// `mode_` refers to an element of `layout_`, so `layout_` has to stay declared before it in the
// class.
LogbookElement::LogbookElement(Context& context, LogbookManager& logbook,
                               std::function<void(const std::string&)> showManualPage)
    : IGUIElement(EGUIET_ELEMENT, context.device->getGUIEnvironment(),
                  context.device->getGUIEnvironment()->getRootGUIElement(), -1,
                  {0, 0, context.getScreenWidth(), context.getScreenHeight()}),
      context_(context),
      logbook_(logbook),
      showManualPage_(std::move(showManualPage)),
      screenSize_(context.device->getVideoDriver()->getScreenSize()),
      layout_(context, "logbook"),
      mode_(layout_.get<IGUIComboBox>("cmode")) {
    drop();  // the parent has a reference
    // As a child of this element, the layout's window is removed together with it, and events that
    // the window doesn't use come up to OnEvent.
    addChild(&layout_.getWindow());
    for (const Button& button : buttons)
        breakGUIElementText(layout_.get<IGUIButton>(button.id), *Environment->getSkin()->getFont(), 0.05f,
                            false);
    // The order of these two has to be that of LogbookManager::Mode: the mode serves as index
    // here, and handle casts the index back.
    mode_.addItem(L"Auto");
    mode_.addItem(L"Manual");
    mode_.setSelected(logbook.getLogMode());
    IGUIButton& closeButton = layout_.get<IGUIButton>("bclose");
    closeButton.setID(looks::Cancellation);
    recalculateGUI();

    // With a damaged layout the element hides and takes neither the back button nor the focus.
    if (layout_.isDamaged()) {
        setVisible(false);
        return;
    }
    context.eventReceiver->setBackButton(&closeButton);
    Environment->setFocus(&layout_.getWindow());
}

// A second call does nothing, as the first one has cleared Parent. The removal may drop the last
// reference, so a caller that still needs the element afterwards has to hold it, as OnEvent does.
void LogbookElement::close() {
    if (!Parent) return;
    removeWithFocus(*Environment, *this);
}

// Makes a new table, since the rows of the old one keep the numbers and keys they were made with.
// The sideways scroll position is carried over; the selection is not.
void LogbookElement::recalculateGUI() {
    const float sideways = table_ ? table_->getScrollPosition() : 0;
    // `table_` is null before the removal begins, so that OnEvent turns away an event sent during
    // it.
    if (table_) removeWithFocus(*Environment, *std::exchange(table_, nullptr));
    table_ = new LogbookTable(Environment, &layout_.getWindow(), layout_.getSpecialRectangle("scontent"),
                              logbook_.getEntries(),
                              [this](int row, LogbookManager::Column column) { editCell(row, column); });
    table_->setScrollPosition(sideways, false);
    updateStartStopButton();
}

void LogbookElement::updateStartStopButton() {
    IGUIButton& button = layout_.get<IGUIButton>("bstart");
    button.setVisible(logbook_.getLogMode() == LogbookManager::MANUAL);
    button.setText(logbook_.isLogging() ? L"Stop" : L"Start");
}

// After a failure the pilot gets a message and the caller goes on as usual: the change stays in
// the manager.
void LogbookElement::save() {
    logbook_.save();
    if (!logbook_.isSaved()) tell(L"Error: The logbook couldn't be saved. Aurilon will try again.");
}

void LogbookElement::saveAndShow() {
    save();
    recalculateGUI();
}

// Events

void LogbookElement::OnPostRender(u32 timeMs) {
    IGUIElement::OnPostRender(timeMs);
    // Only takes note, and the next event closes the element. Closing it here would change the
    // parent's list of children while the parent is going through it.
    if (Environment->getVideoDriver()->getScreenSize() != screenSize_) screenChanged_ = true;
}

bool LogbookElement::OnEvent(const SEvent& event) {
    // Closing can drop the last other reference, but Parent is still read at the end.
    const auto self = hold(this);
    // Events can also arrive after the removal, or while there is no table.
    if (!Parent || !table_) return false;
    // After a change of the screen the event only closes the element. Otherwise a pending question
    // comes first, and handle gets what isn't its answer.
    if (screenChanged_)
        close();
    else if (!Question::takeAnswer(event) && event.EventType == EET_GUI_EVENT)
        handle(event.GUIEvent);
    // Without a parent the element has just been closed, and the event counts as used.
    return !Parent || Parent->OnEvent(event);
}

void LogbookElement::handle(const SEvent::SGUIEvent& event) {
    switch (event.EventType) {
        case EGET_BUTTON_CLICKED:
            // This button belongs to the table and not to the layout, so it isn't among `buttons`.
            if (event.Caller == table_->getHelpButton()) return showManualPage_("Logbook.hti");
            // Returns right after the call, because the method may have closed this element.
            for (const Button& button : buttons)
                if (event.Caller == &layout_.get<IGUIButton>(button.id)) return (this->*button.OnClick)();
            break;
        case EGET_COMBO_BOX_CHANGED:
            // A negative index means that nothing is selected, and it is no mode either.
            if (event.Caller != &mode_ || mode_.getSelected() < 0) break;
            logbook_.setLogMode(static_cast<LogbookManager::Mode>(mode_.getSelected()));
            updateStartStopButton();
            break;
        default:
            break;
    }
}

// The buttons

void LogbookElement::startOrStop() {
    if (logbook_.isLogging())
        logbook_.stopLogging(true);
    else
        logbook_.startLogging(true);
    // Logging can change the entries, and the caption of the start button has to change as well.
    recalculateGUI();
}

void LogbookElement::addEntry() {
    // Gets a new entry by starting the logging and stopping it at once. What is being logged
    // already has to be stopped before, or the two calls would concern that flight.
    logbook_.stopLogging(true);
    logbook_.startLogging(false);
    logbook_.stopLogging(false);
    recalculateGUI();
}

void LogbookElement::askToDelete() {
    // The row is settled when the question is asked, so selecting another one before the answer
    // has no effect.
    const int row = table_->getSelectedRow();
    if (row < 0) return tell(nothingSelected);
    ask(L"Do you really want to delete the selected entry " + getNumber(row) + L"?\nThis can not be undone.",
        [this, row] {
            logbook_.removeEntry(table_->getKey(row));
            saveAndShow();
        });
}

void LogbookElement::askToDeleteAll() {
    ask(L"Do you really want to delete the whole logbook?\n"
        L"This can not be undone. Perhaps create a backup first?",
        [this] {
            logbook_.removeAllEntries();
            saveAndShow();
        });
}

// `offset` is -1 for the row above and 1 for the one below. Of five rows, the last is row 4, and
// its lower neighbour 5 is refused with `withoutNeighbour`.
void LogbookElement::askToMerge(int offset, const wchar_t* withoutNeighbour) {
    const int row = table_->getSelectedRow(), neighbour = row + offset;
    // Has to be tested before the neighbour: without a selection, -1 + 1 would give row 0, which
    // exists.
    if (row < 0) return tell(nothingSelected);
    if (neighbour < 0 || neighbour >= table_->getRowCount()) return tell(withoutNeighbour);
    // Sorts the two rows, so that merging row 4 upwards and row 3 downwards both become merge(3,
    // 4).
    ask(L"Do you really want to merge entry " + getNumber(row) + L" with entry " + getNumber(neighbour) +
            L"?\nThis can not be undone.",
        [this, row, neighbour] { merge(std::min(row, neighbour), std::max(row, neighbour)); });
}

void LogbookElement::merge(int upper, int lower) {
    // Both keys are the table's own copies, so they stay valid even when the manager removes an
    // entry. The table is replaced only after the merge.
    if (logbook_.merge(table_->getKey(upper), table_->getKey(lower))) return saveAndShow();
    tell(L"Error while merging " + getNumber(upper) + L" with " + getNumber(lower) +
         L".\nThe following fields must be equal for a successful merge:\n" + getLabel(DATE) + L", " +
         getLabel(AIRCRAFT_MODEL) + L" and " + getLabel(REGISTRATION));
}

void LogbookElement::chooseExportFile() {
    chooseFile(true, [this](const std::string& path) {
        // Tested before the export, so nothing is written to such a path.
        if (context_.systemManager->isOwnSetting(path))
            return tell(L"Error: This folder is for the program's own files.");
        // An export leaves the logbook as it is, so there is nothing to save or to show anew.
        const bool saved = logbook_.exportCSVToFile(path);
        tell((saved ? L"Successfully saved to:\n\n" : L"Error while writing to:\n\n") +
             convertUtf8ToWString(path));
    });
}

void LogbookElement::chooseImportFile() {
    chooseFile(false, [this](const std::string& path) {
        std::wstring mistake;
        // `mistake` may stay empty after a failure; then the message ends with the path, without
        // blank lines.
        if (logbook_.importCSVFromFile(path, true, &mistake)) return saveAndShow();
        if (!mistake.empty()) mistake.insert(0, L"\n\n");
        tell(L"Error opening:\n\n" + convertUtf8ToWString(path) + mistake);
    });
}

// The cells

void LogbookElement::editCell(int row, LogbookManager::Column column) {
    // The row may have outlived its entry's key. Then there is nothing to edit, and a new table
    // puts the rows right.
    const auto entry = logbook_.getEntries().find(table_->getKey(row));
    if (entry == logbook_.getEntries().end()) return recalculateGUI();  // its time has been corrected
    // The dialog answers later, so the callback keeps copies of row and column. Spaces around the
    // text are removed before it is checked.
    auto* const dialog = new EditBoxDialog(
        [this, row, column](EditBoxDialog*, const wchar_t* text, bool ok) {
            if (ok) changeCell(row, column, stripSpaces(convertWStringToUtf8String(text)));
        },
        *context_.device,
        {.title = L"Please enter the " + getLabel(column) + L" for logbook entry " + getNumber(row),
         .text = convertUtf8ToWString(entry->second[column])});
    addChild(dialog);

    // The dialog is set up for the column's format, but changeCell still checks the text that
    // comes back.
    const LogbookManager::Format format = LogbookManager::types[column];
    if (format == LogbookManager::INTEGER) dialog->getEditBox()->setID(INT_EDIT);
    if (format == LogbookManager::DECIMAL) dialog->getEditBox()->setID(DOUBLE_EDIT);
    if (format == LogbookManager::MULTILINE_TEXT) dialog->enableMultLineEditing(2);
}

// Checks the format, then lets the manager store the text, and saves last. A text refused by
// either step leads to a message, and nothing is saved.
void LogbookElement::changeCell(int row, LogbookManager::Column column, const std::string& text) {
    const LogbookManager::Format format = LogbookManager::types[column];
    if (!LogbookManager::isWellFormed(text, format))
        return tell(std::wstring(L"Error: Value does not match the required format:\n") +
                    LogbookManager::dauPattern[format]);
    if (!logbook_.setText(table_->getKey(row), column, text))
        return tell(L"Error: There is another entry with this date and departure time.");

    save();
    // A new date or departure time changes what identifies the entry, so the rows need new keys.
    // For columns not named here, one row and the sums are enough, and the table keeps its
    // selection.
    if (column == DATE || column == DEPARTURE_TIME || column == ARRIVAL_TIME)
        recalculateGUI();
    else
        table_->refreshRow(row);
}

// Dialogs

void LogbookElement::chooseFile(bool save, std::function<void(const std::string&)> onChosen) {
    // The dialog outlives this call, so it gets `onChosen` within its own callback. Actions other
    // than the two confirmations, such as cancelling, do nothing.
    const auto answer = [onChosen = std::move(onChosen)](IItemSelectCallback::Action action, const auto*,
                                                         const std::string& path, auto*, auto*) {
        if (action == IItemSelectCallback::SAVE_CONFIRMED || action == IItemSelectCallback::OPEN_CONFIRMED)
            onChosen(path);
    };
    static const ConstantLanguagePhrases defaultPhrases{{L"Logbook::SAVE_TITLE", L"Save your logbook as"},
                                                        {L"Logbook::LOAD_TITLE", L"Load a logbook"}};
    const wchar_t* const title = save ? L"Logbook::SAVE_TITLE" : L"Logbook::LOAD_TITLE";
    // As a child of this element, the dialog disappears with it when the screen changes.
    addChild(createItemSelectElement(*context_.device, *context_.drawer,
                                     context_.skin->getItemSelectIconSource(), answer,
                                     {.title = translate(title, defaultPhrases),
                                      .save = save,
                                      .startPath = context_.getPath("Logs/logbook.csv"),
                                      .ending = ".csv",
                                      .phrases = lmgr->getPhrases()}));
}

void LogbookElement::ask(const std::wstring& question, std::function<void()> onYes) {
    addChild(question_.ask(*context_.device, {question}, std::move(onYes)));
}

void LogbookElement::tell(const std::wstring& message) {
    addChild(new CMBox(*context_.device, message, 0.75f, 0.75f, L"OK"));
}
