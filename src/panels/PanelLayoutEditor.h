#pragma once

#include "foundation/Counted.h"
#include "foundation/text/IniFile.h"
#include "panels/PanelGrip.h"
#include "panels/PanelLayout.h"

/// The screen on which the user builds the pages of panels for the screen's present orientation. The
/// window beside the page can be dragged out of the way.
class PanelLayoutEditor {
public:
    PanelLayoutEditor(Context& context, const PanelLayout::Factories& factories, IniFile& configuration,
                      IPanel::OptimizedSettings& preset);
    ~PanelLayoutEditor();
    PanelLayoutEditor(const PanelLayoutEditor&) = delete;
    PanelLayoutEditor& operator=(const PanelLayoutEditor&) = delete;

    /// Waits for the user, who changes the configuration. False when the changes shall not count. The preset,
    /// which goes before the configuration, ends once the user has chosen something else.
    bool run();

private:
    struct Button {
        const irr::gui::IGUIElement* element;
        void (PanelLayoutEditor::*action)();
    };

    void addElements();
    irr::gui::IGUIButton* addButton(const irr::core::recti& place, const wchar_t* caption,
                                    void (PanelLayoutEditor::*action)(), int style = -1);
    void enableButtons() const;
    void show();

    // What the buttons do

    void cancel() { open_ = false; }
    void confirm();
    void showHelp();
    void addPanel();
    void editPanel();
    void removeSelected();
    void raiseSelected();
    void moveToPreviousPage();
    void moveToNextPage();
    void showPreviousPage();
    void showNextPage();

    /// Shows the page as it is now, with one of its panels selected or none.
    void showPage(int page, int selectedPanel = -1);
    int getSelectedPanel() const;
    /// Null for a number that nobody registered.
    IPanelFactory* getFactory(int panel) const;
    bool setUp(IPanelFactory& factory, int panel);

    void processEvent(const irr::SEvent& event);
    bool isFingerOnPage() const;
    void keepHeight();
    void movePanel();
    void renderPage() const;

    Context& context_;
    irr::gui::IGUIEnvironment& gui_;
    const irr::core::dimension2di screen_;
    const PanelRows rows_;
    const PanelLayout::Factories& factories_;
    std::vector<int> factoryIndices_;  // of the rows of the list

    IniFile& configuration_;
    IPanel::OptimizedSettings& preset_;
    int page_ = 0;
    std::vector<int> panels_;         // of the page
    std::vector<ScreenPart> places_;  // theirs
    PanelGrip grip_;

    Counted<irr::gui::IGUIWindow> window_;  // owns all other elements
    irr::gui::IGUIListBox* factoryList_;
    irr::gui::IGUIListBox* panelList_;
    irr::gui::IGUIStaticText* pageText_;
    irr::gui::IGUIButton* add_;
    irr::gui::IGUIButton* edit_;
    irr::gui::IGUIButton* cancel_;
    std::vector<irr::gui::IGUIButton*> needPanel_;  // a selected one
    std::vector<Button> buttons_;
    bool open_ = true;
    bool confirmed_ = false;
};
