/*
 * Opens settings editors from a textual description and finds their controls on the screen.
 * makeEditor parses the description and gives the editor a Customization, which takes its button
 * styles from the fixture's skin and reports help requests back into helpPages. findButton
 * searches the visible elements that findAll gathers from the GUI root.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/text/IniFile.h"
#include "gui/settings/CommonIniEditor.h"
#include "gui/settings/IIniEditorCustomization.h"
#include "gui/toolkit/AggregateGUIElement.h"
#include "support/AppWindow.h"

/// Helps to find and operate the elements of settings forms.
class SettingsWindow : public AppWindow {
protected:
    class Customization : public IIniEditorCustomization {
    public:
        explicit Customization(SettingsWindow& test) : test_(test) {}
        void OnHelpButtonPressed(const std::string& page) override { test_.helpPages.push_back(page); }
        int getCancelButtonId() const override { return test_.skin->getButtonStyle("cancellation"); }
        int getOkButtonId() const override { return test_.skin->getButtonStyle("confirmation"); }
        int getAggregationID() const override { return 4; }
        int getInvisibleAggregationID() const override { return 4; }
        int getAggregatableID() const override { return 0; }
        int getScrollBarID() const override { return 10; }
        irr::video::ITexture* getAlphaBackground() const override { return nullptr; }

    private:
        // A reference, so the fixture must outlive the editors that own a Customization.
        SettingsWindow& test_;
    };

    std::unique_ptr<CommonIniEditor> makeEditor(std::wstring_view description,
                                                const std::string& helpPage = {}) {
        return std::make_unique<CommonIniEditor>(*this, "S", IniEntry::parse(description),
                                                 std::make_unique<Customization>(*this), helpPage);
    }

    /// All elements of a class that the user can see, in the order in which they are drawn.
    template <class Element>
    static std::vector<Element*> findAll(const irr::gui::IGUIElement* root) {
        // Collects depth first, a parent before its descendants. The root itself is neither tested
        // nor returned.
        std::vector<Element*> found;
        for (irr::gui::IGUIElement* child : root->getChildren()) {
            // Skips the whole subtree, as the children of a hidden element aren't seen either.
            if (!child->isVisible()) continue;
            if (auto* element = dynamic_cast<Element*>(child)) found.push_back(element);
            for (Element* element : findAll<Element>(child)) found.push_back(element);
        }
        return found;
    }

    /// The button of the form with this caption, or that of the colours; null when the user sees none.
    irr::gui::IGUIButton* findButton(const wchar_t* caption, bool ofColors = false) {
        for (auto* button : findAll<irr::gui::IGUIButton>(window.gui.getRootGUIElement())) {
            // Tells the two kinds apart by the left edge of the button's parent: at X 0 it counts
            // as the form's, elsewhere as the colours'. With ofColors set, a parent at X 200 gives
            // false != true, a match.
            const bool inForm = button->getParent()->getAbsolutePosition().UpperLeftCorner.X == 0;
            if (std::wstring(button->getText()) == caption && inForm != ofColors) return button;
        }
        return nullptr;
    }

    std::vector<std::string> helpPages;
    IniFile file;
};
