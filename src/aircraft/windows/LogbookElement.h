#pragma once

#include <functional>
#include <string>

#include "aircraft/LogbookManager.h"
#include "gui/Question.h"
#include "shell/LayoutWindow.h"

class LogbookTable;

/// The logbook on the whole screen, where the pilot corrects, adds, deletes and merges flights. Each change
/// is saved at once. Make it with new: it belongs to the user interface, and leaves that with its Close
/// button or when the screen changes. It must not outlive context and logbook.
class LogbookElement : public irr::gui::IGUIElement {
public:
    /// `showManualPage` has to return at once.
    LogbookElement(Context& context, LogbookManager& logbook,
                   std::function<void(const std::string& page)> showManualPage);

    /// Takes its questions and dialogs along.
    void close();

    bool OnEvent(const irr::SEvent& event) override;
    void OnPostRender(irr::u32 timeMs) override;

private:
    struct Button;
    static const Button buttons[];

    void recalculateGUI();
    void updateStartStopButton();
    void save();
    void saveAndShow();
    void handle(const irr::SEvent::SGUIEvent& event);

    // What the buttons do. Rows count from 0.

    void startOrStop();
    void addEntry();
    void askToDelete();
    void askToDeleteAll();
    void askToMergeUp() { askToMerge(-1, L"No entry above the selected."); }
    void askToMergeDown() { askToMerge(1, L"No entry below the selected."); }
    void askToMerge(int offset, const wchar_t* withoutNeighbour);
    void merge(int upper, int lower);
    void chooseExportFile();
    void chooseImportFile();

    void editCell(int row, LogbookManager::Column column);
    void changeCell(int row, LogbookManager::Column column, const std::string& text);

    // These return at once.

    void chooseFile(bool save, std::function<void(const std::string& path)> onChosen);
    void ask(const std::wstring& question, std::function<void()> onYes);
    void tell(const std::wstring& message);

    Context& context_;
    LogbookManager& logbook_;
    const std::function<void(const std::string&)> showManualPage_;
    const irr::core::dimension2du screenSize_;  // when it was made
    bool screenChanged_ = false;

    LayoutWindow layout_;
    irr::gui::IGUIComboBox& mode_;
    LogbookTable* table_ = nullptr;

    Question question_;
};
