#pragma once

#include <array>
#include <string>
#include <vector>

#include "gui/GUI.h"
#include "shell/system/MountPoint.h"

/// Asks in which places the large data shall be kept: on the very first start, and when that is known no
/// more.
class LocationDialog {
public:
    struct Choice {
        std::string logs, terrain, images, charts;
    };

    /// Offers the places, of which there is at least one. The first one is preselected.
    LocationDialog(irr::IrrlichtDevice& device, const IniFile& layout, const std::vector<MountPoint>& places);
    ~LocationDialog();

    /// False when the layout lacks an element. Then nothing else works.
    bool isComplete() const;

    /// In place of the welcome.
    void setQuestion(const std::wstring& question);
    /// Leaves the boxes without a selection: the user has to make one in each.
    void deselect();
    /// Selects those of the places that are offered.
    void select(const Choice& places);

    /// Call it for every event. True once the user is content with the choice.
    bool processEvent(const irr::SEvent& event);

    /// The first place stands in where nothing is selected.
    Choice getChoice() const;
    /// Selects what is selected in another dialog for the same places.
    void takeChoiceFrom(const LocationDialog& other);

private:
    struct Row {
        irr::gui::IGUIComboBox* box;
        irr::gui::IGUIElement* freeSpace;
    };

    Row findRow(const std::string& name) const;
    const MountPoint& getPlace(const Row& row) const;
    void showFreeSpace(const Row& row) const;

    irr::IrrlichtDevice& device_;
    const std::vector<MountPoint> places_;
    irr::gui::IGUIWindow* const window_;
    const GUI layout_;
    irr::gui::IGUIElement* const okButton_;
    const std::array<Row, 4> rows_;  // in the order of Choice
};
