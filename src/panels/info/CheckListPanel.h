#pragma once

#include <array>
#include <vector>

#include "gui/Question.h"
#include "panels/NoSetupGUIPanelFactory.h"

class Aircraft;

/// The checklists of an aircraft at the left, the items of one of them at the right. The pilot keeps his
/// place by tapping an item, and makes, edits and removes lists here.
class CheckListPanel final : public IPanel {
public:
    explicit CheckListPanel(Context& context);
    ~CheckListPanel() override;

    std::string getName() const override { return "CheckListPanel"; }
    void render(const irr::core::recti& area) override;
    bool processEvent(const irr::SEvent& event) override;
    void OnPageChange() override { setVisible(false); }
    void OnHideGUI() override { setVisible(false); }

private:
    std::array<irr::gui::IGUIElement*, 9> getWidgets() const;
    void setVisible(bool visible);
    void layOut();
    /// Nothing can be changed while the setup window has the aircraft. Lists can be read until it changes
    /// them.
    void enableChanges();

    /// Null when none is chosen.
    Aircraft* getAircraft() const;
    /// -1 when none is chosen.
    int getSelectedCheckList() const;
    void fillCheckListBox(int selected = 0);
    void fillCheckListViewBox();
    void addWrapped(irr::gui::IGUIListBox& list, const std::string& text);

    void handle(const irr::SEvent::SGUIEvent& event);
    void OnButtonClicked(const irr::gui::IGUIElement* button);
    void createCheckList();
    void editCheckList();
    void removeCheckList();
    void save();

    Context& context_;
    irr::gui::IGUIEnvironment& gui_;

    // Children of the user interface's root
    irr::gui::IGUIStaticText* const checkListLabel_;
    irr::gui::IGUIStaticText* const aircraftLabel_;
    irr::gui::IGUIComboBox* const aircraftBox_;
    irr::gui::IGUIButton* const helpButton_;
    irr::gui::IGUIListBox* const checkListList_;
    irr::gui::IGUIButton* const newButton_;
    irr::gui::IGUIButton* const editButton_;
    irr::gui::IGUIButton* const removeButton_;
    irr::gui::IGUIListBox* const itemList_;
    irr::gui::IGUIStaticText* const emptyHint_;  // on the item list

    std::string shownAircraft_;        // whose lists these are
    std::vector<int> checkListOfRow_;  // a long name takes several rows
    irr::core::recti panelRect_;       // where it was drawn last
    Question removal_;
};

class CheckListPanelFactory final : public NoSetupGUIPanelFactory {
public:
    explicit CheckListPanelFactory(Context& context)
        : NoSetupGUIPanelFactory(context, "media/checkPreview.png", "CheckListPanel") {}

    bool setup(IniFile& ini, const std::string& section) override;

private:
    std::unique_ptr<IPanel> createPanel() override { return std::make_unique<CheckListPanel>(context_); }
};
