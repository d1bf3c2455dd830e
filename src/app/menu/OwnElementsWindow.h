#pragma once

#include "app/menu/PopUpMenu.h"
#include "gui/Question.h"
#include "shell/LayoutWindow.h"

class IChart;
class IChartElementFactory;

/// The list of the user's own chart elements, from which they are made, changed and deleted.
class OwnElementsWindow {
public:
    OwnElementsWindow(Context& context, IChart& chart);

    /// Returns when the user closes the window, or the screen changes.
    void run();

private:
    void show();
    /// Row 0 is the id -1, and so on.
    void fillList(int selectedRow);
    int getSelectedId() const { return -1 - list_.getSelected(); }

    void processEvent(const irr::SEvent& event);
    void OnButtonClicked(const irr::gui::IGUIElement* button);
    void chooseKind();
    void changeSelected();
    void edit(const IChartElementFactory& factory, bool isNew, int id);
    void askToDelete();
    void deleteSelected();

    Context& context_;
    IChart& chart_;
    const LayoutWindow layout_;
    irr::gui::IGUIListBox& list_;
    irr::gui::IGUIButton& new_;
    irr::gui::IGUIButton& change_;
    irr::gui::IGUIButton& delete_;
    irr::gui::IGUIButton& close_;
    irr::gui::IGUIStaticText& hint_;  // in place of an empty list
    PopUpMenu popUp_;
    Question deletion_;
    bool isOpen_ = true;
};
